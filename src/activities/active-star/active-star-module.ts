import { serverNow } from '../../framework/core/server-time'
import { configMgr } from '../../framework/managers/config-mgr'
import { mySelf } from '../../framework/managers/my-self'
import type { Quest } from '../../framework/managers/quest'
import type { RewardRecord } from '../../framework/ui/app-embed-module'
import { mallService } from '../../hall/common/purchase'
import { coinsReward } from '../../shell/common/rewards'
import { openFirst } from '../shared/quest-rules'
import { type ListedQuest, questRewards, questsOf } from '../shared/quests'
import { liveSetAt, type SetName } from './star-rules'

interface Config {
  /** Seconds. */
  beginTime: number
  /** The coins that one mark is worth. */
  changeToBean: number
  ruleContent: string
  /** The mark that a set's quests give, and the mall item that takes it back on the next day. */
  itemId: Record<SetName, number>
  mallId: Record<SetName, number>
  task: { taskType: SetName; taskId: number[] }[]
}

const config = () => configMgr.getConfig<Config>('activeStar.activeStarContent')

const liveSet = (): SetName => liveSetAt((config()?.beginTime ?? 0) * 1000, serverNow())

const isMark = ({ itemId }: RewardRecord) => Object.values(config()?.itemId ?? {}).includes(itemId)

export const ActiveStarModule = {
  getRuleContent: (): string => config()?.ruleContent ?? '',

  /** Today's, in their order. */
  getQuests(): ListedQuest[] {
    const ids = config()?.task.flatMap(({ taskType, taskId }) => (taskType === liveSet() ? taskId : []))
    return questsOf(ids ?? []).sort((a, b) => a.quest.sort - b.quest.sort || a.id - b.id)
  },

  checkActiveStarQuests(questId: number): boolean {
    return this.getQuests().some(({ id }) => id === questId)
  },

  /** The one that the player works on. */
  getFirstActiveStarQuest(): Quest | undefined {
    const quests = this.getQuests().map(({ quest }) => quest)
    return quests.sort((a, b) => openFirst(a) - openFirst(b) || a.reqEventCount - b.reqEventCount)[0]
  },

  coinsFor: (marks: number): RewardRecord => coinsReward(marks * (config()?.changeToBean ?? 0)),

  todayRewards: (quest: ListedQuest): RewardRecord[] => questRewards(quest).filter((reward) => !isMark(reward)),

  /** Its marks, as the coins that they will be. */
  tomorrowRewards(quest: ListedQuest): RewardRecord[] {
    return questRewards(quest).flatMap((reward) => (isMark(reward) ? this.coinsFor(reward.itemNum) : []))
  },

  /** Yesterday's marks: how many the player still holds, and how many he has exchanged today. */
  getYesterday(): { mallId: number; held: number; exchanged: number } {
    const set = liveSet() === 'odd' ? 'even' : 'odd'
    const [itemId = 0, mallId = 0] = [config()?.itemId[set], config()?.mallId[set]]
    const [, held = 0] = mySelf.getItem(itemId)?.isHold() ?? []
    const [, left = 0, limit = 0] = mallService()?.getPurchasableTimes(mallId) ?? []
    return { mallId, held, exchanged: Math.max(0, limit - left) }
  },
}
