import { define } from '../../framework/core/define'
import { getService } from '../../framework/core/service-center'
import { createRedTip } from '../../shell/common/red-tip'
import { questOrder } from '../shared/quest-rules'
import { isClaimable, type ListedQuest, questsOf } from '../shared/quests'

export const TASK_CATEGORIES = [
  { name: '每日任务', categoryName: 'daily', isAristocrat: false },
  { name: '会员任务', categoryName: 'vip', isAristocrat: true },
] as const

export type TaskCategory = (typeof TASK_CATEGORIES)[number]

/** The ids of a category's quests. A quest whose record names no category (`taxonomy`) belongs to every category. */
function getTaskQuestIds({ categoryName }: TaskCategory): number[] {
  const lists = getService('AppContentService')?.getAllQuests() ?? {}
  const records = [0, define.GameId].flatMap((gameId) => lists[gameId] ?? [])
  const own = records.filter(({ taxonomy }) => taxonomy?.includes(categoryName) ?? true)
  return [...new Set(own.map((record) => record.quest_id))]
}

const rankOf = ({ quest }: ListedQuest) => (quest.rewardable ? -1000 : questOrder(quest))

export const TaskModule = {
  redTip: createRedTip(),

  /** The player's quests of a category. Those that he can claim come first. */
  getTasks: (category: TaskCategory): ListedQuest[] =>
    questsOf(getTaskQuestIds(category)).sort((a, b) => rankOf(a) - rankOf(b)),

  refreshRedTip(): void {
    const ids = new Set(TASK_CATEGORIES.flatMap(getTaskQuestIds))
    const count = questsOf([...ids]).filter(isClaimable).length
    if (count > 0) this.redTip.showNumTip(count)
    else this.redTip.clear()
  },
}
