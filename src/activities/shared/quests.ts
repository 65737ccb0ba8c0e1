import { mySelf } from '../../framework/managers/my-self'
import type { Quest } from '../../framework/managers/quest'
import { isTooEarly, questMgr } from '../../framework/managers/quest-mgr'
import { AppEmbedModule, type RewardRecord } from '../../framework/ui/app-embed-module'
import { tellFailure, withWaiting } from '../../framework/ui/tell'
import type { UiComponent } from '../../platform/ui/component'
import { questGiveItemToRewards } from '../../shell/common/rewards'

export interface ListedQuest {
  id: number
  quest: Quest
}

/** Those quests of the player whose ids are in `ids`. While the app reconnects to the lobby, the list is empty. */
export const questsOf = (ids: readonly number[]): ListedQuest[] =>
  ids
    .filter((id) => questMgr.has(id))
    .map((id) => ({ id, quest: questMgr.getQuest(id) }))
    .filter(({ quest }) => quest.valid)

export const isClaimable = ({ quest }: ListedQuest): boolean => quest.rewardable

export const questRewards = ({ quest }: ListedQuest): RewardRecord[] => questGiveItemToRewards(quest.givePkgItems)

/** The state of the controller "c_state", which sets the look of a quest's row or of a day's card. */
export const claimState = (isDue: boolean, isClaimed: boolean) => (isClaimed ? 'claimed' : isDue ? 'claimable' : 'open')

export const showQuestState = (row: UiComponent, { quest }: ListedQuest): void =>
  row.setPage('c_state', claimState(quest.rewardable, quest.rewarded))

export const leadsIntoGame = (link: string): boolean => /qzgame:\/\/goto_(game|room)/.test(link)

/** The id of the player whose quests are being claimed; 0 for none. */
let claimant = 0

/**
 * Claims the rewards of quests one after the other, and tells the player of each failure. Returns the quests whose
 * reward was claimed. The list is empty if an earlier call is still running, or if another player has logged in
 * meanwhile.
 */
export async function claimQuests(quests: readonly ListedQuest[]): Promise<ListedQuest[]> {
  const player = mySelf.UID
  if (claimant === player) return []
  claimant = player
  const claimed: ListedQuest[] = []
  const claimAll = async () => {
    for (const each of quests) if (player === mySelf.UID && (await claim(each))) claimed.push(each)
  }
  await withWaiting(claimAll())
  if (claimant === player) claimant = 0
  return player === mySelf.UID ? claimed : []
}

async function claim({ id, quest }: ListedQuest): Promise<boolean> {
  const player = mySelf.UID
  const ending = await questMgr.requestReward(id)
  if (player !== mySelf.UID) return false
  if (ending.end === 'granted') return true
  const reason = ending.end === 'refused' && ending.msg ? `：${ending.msg}` : ''
  // If the quest isn't complete, `questMgr` has already told the player.
  if (!isTooEarly(ending)) tellFailure(ending, `“${quest.title}”领取失败${reason}`)
  return false
}

export async function claimQuest(quest: ListedQuest, fromScene: string): Promise<void> {
  const rewards = (await claimQuests([quest])).flatMap(questRewards)
  if (rewards.length > 0) AppEmbedModule.instance.showReciveRewardsComp(rewards, { isFreeRewards: true, fromScene })
}
