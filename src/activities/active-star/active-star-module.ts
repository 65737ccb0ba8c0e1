import { serverNow } from '../../framework/core/server-time'
import { configMgr } from '../../framework/managers/config-mgr'
import { mySelf } from '../../framework/managers/my-self'
import type { RewardRecord } from '../../framework/ui/app-embed-module'
import { mallService } from '../../hall/common/purchase'
import { coinsReward } from '../../shell/common/rewards'
import { questOrder } from '../shared/quest-rules'
import { type ListedQuest, questRewards, questsOf } from '../shared/quests'
import { liveSetAt, type SetName } from './star-rules'

interface Config {
  /**
   * The first day of the quest set "even", in seconds since 1970. From then on the sets "even" and "odd" take turns
   * every day.
   */
  beginTime: number
  /** How many coins the player gets for a mark. Marks are items that he earns by quests. */
  changeToBean: number
  ruleContent: string
  /** The ids of the items ("marks") that the player earns by quests. Each set of quests gives another item. */
  itemId: Record<SetName, number>
  /** The mall items that turn yesterday's marks (items from quests) into coins, one for each set of quests. */
  mallId: Record<SetName, number>
  task: { taskType: SetName; taskId: number[] }[]
}

const config = () => configMgr.getConfig<Config>('activeStar.activeStarContent')

const liveSet = (): SetName => liveSetAt((config()?.beginTime ?? 0) * 1000, serverNow())

const isMark = ({ itemId }: RewardRecord) => Object.values(config()?.itemId ?? {}).includes(itemId)

export const ActiveStarModule = {
  getRuleContent: (): string => config()?.ruleContent ?? '',

  /** The quests that are active today, in the operator's order. */
  getQuests(): ListedQuest[] {
    const ids = config()?.task.flatMap(({ taskType, taskId }) => (taskType === liveSet() ? taskId : []))
    return questsOf(ids ?? []).sort((a, b) => a.quest.sort - b.quest.sort || a.id - b.id)
  },

  checkActiveStarQuests(questId: number): boolean {
    return this.getQuests().some(({ id }) => id === questId)
  },

  /** The first quest whose reward the player hasn't claimed yet. If he has claimed all rewards, the first quest. */
  getFirstActiveStarQuest(): ListedQuest | undefined {
    const order = ({ quest: a }: ListedQuest, { quest: b }: ListedQuest) =>
      questOrder(a) - questOrder(b) || a.reqEventCount - b.reqEventCount
    return this.getQuests().sort(order)[0]
  },

  coinsFor: (marks: number): RewardRecord => coinsReward(marks * (config()?.changeToBean ?? 0)),

  todayRewards: (quest: ListedQuest): RewardRecord[] => questRewards(quest).filter((reward) => !isMark(reward)),

  /** The coins that the player gets tomorrow for the items ("marks") that the quest gives him today. */
  tomorrowRewards(quest: ListedQuest): RewardRecord[] {
    return questRewards(quest).flatMap((reward) => (isMark(reward) ? this.coinsFor(reward.itemNum) : []))
  },

  /**
   * Yesterday's marks, which are items that the player earned by quests. `held` is how many marks he still has, and
   * `exchanged` how many he has turned into coins today. He exchanges marks by buying the mall item `mallId`.
   */
  getYesterday(): { mallId: number; held: number; exchanged: number } {
    const set = liveSet() === 'odd' ? 'even' : 'odd'
    const [itemId = 0, mallId = 0] = [config()?.itemId[set], config()?.mallId[set]]
    const [, held = 0] = mySelf.getItem(itemId)?.isHold() ?? []
    const [, left = 0, limit = 0] = mallService()?.getPurchasableTimes(mallId) ?? []
    return { mallId, held, exchanged: Math.max(0, limit - left) }
  },
}
