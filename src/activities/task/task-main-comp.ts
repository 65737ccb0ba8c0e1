/*
 * Shows the player's quests, one category at a time. Choosing a tab or news about a quest leads to
 * `fill`, which reads the quests anew from `TaskModule`, so the window keeps no list that could go
 * stale. The buttons of a row claim the reward or follow the quest's link, but in a category for
 * members they first check the membership.
 */
import { define } from '../../framework/core/define'
import { EVT } from '../../framework/core/evt'
import { logic } from '../../framework/states/logic'
import { askThen, toast } from '../../framework/ui/tell'
import { AristocratModule } from '../../hall/services/vip/aristocrat-module'
import { theObjectMgr } from '../../net/lobby/model/object-mgr'
import type { UiComponent } from '../../platform/ui/component'
import { UiList } from '../../platform/ui/list'
import type { UiProgress } from '../../platform/ui/progress'
import { EnterAction, EnterScene, makeEnterType, Trace } from '../../shell/report/trace'
import { UrlJumper } from '../../shell/start/url-jumper'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import {
  claimQuest,
  isClaimable,
  type ListedQuest,
  leadsIntoGame,
  questRewards,
  showQuestState,
} from '../shared/quests'
import { cellIcon } from '../shared/reward-cell'
import { TASK_CATEGORIES, type TaskCategory, TaskModule } from './task-module'

/**
 * Missing information, a frozen membership and a level below 1 all count as no membership.
 */
function isMember(): boolean {
  const info = AristocratModule.instance.getMyAristocratInfo()
  return !!info && !info.isFrozen && info.level >= 1
}

function offerMembership(): void {
  askThen('激活贵族后可领取任务，是否前往查看？', () => UrlJumper.jump('qzgame://goto_aristocrat?fromScene=会员任务'))
}

/**
 * Logs only links with the command `goto_game`. The id may be spelled `gameId` or `gameid`; if it
 * is missing, 0 or not a number, `define.GameId` is logged instead.
 */
function logGameEntry(link: string): void {
  const { command, params } = UrlJumper.parseUrl(link) ?? {}
  if (command !== 'goto_game') return
  const gameId = Number.parseInt(params?.gameId ?? params?.gameid ?? '', 10) || define.GameId
  const name = theObjectMgr.getGameTreeNodeByGameId(gameId)?.getName() ?? ''
  Trace.logEnterGame(makeEnterType(EnterScene.DailyTask, EnterAction.JumpGame), gameId, name)
}

export class TaskMainComp extends ActivityWindow {
  static readonly PACKS = activityPacks('actTask')
  static readonly MAIN_PACK = 'actTask'

  private readonly ui = this.parts({ list_switch: UiList, list_task: UiList })
  private category: TaskCategory = TASK_CATEGORIES[0]

  protected override onUiLoad(): void {
    const { list_switch, list_task } = this.ui
    for (const category of TASK_CATEGORIES) {
      const tab = list_switch.addItem()
      tab.title = category.name
      tab.onClick(() => {
        // Has to be set before `fill`, which reads it. The list then scrolls up, because its
        // position belonged to the previous category.
        this.category = category
        this.fill()
        list_task.scrollToTop()
      })
    }
    // Must match the initial value of `category`, or the marked tab and the list would disagree.
    list_switch.selectedIndex = 0
    for (const news of [EVT.QuestCreated, EVT.QuestUpdated] as const) this.listen(news, this.fill)
    this.fill()
  }

  private fill(): void {
    const { list_switch, list_task } = this.ui
    const tasks = TaskModule.getTasks(this.category)
    list_task.fill(tasks, (row, each) => this.fillRow(row, each))
    this.setPage('c_empty', Number(tasks.length === 0))
    // Goes through all categories and not just the chosen one, because news may concern a quest
    // behind another tab. The tabs must be in the order of `TASK_CATEGORIES`.
    for (const [index, category] of TASK_CATEGORIES.entries())
      list_switch.items[index]!.getChild('n3')!.visible = TaskModule.getTasks(category).some(isClaimable)
  }

  private fillRow(row: UiComponent, task: ListedQuest): void {
    const { title, eventCount, reqEventCount, doQuestUrl, rewarded } = task.quest
    // The row has room for the first reward only; after a claim, `claimQuest` shows all of them.
    const [reward] = questRewards(task)
    const cell = row.getChild<UiComponent>('cell')!
    const progress = row.getChild<UiProgress>('progress')!
    // The membership is checked at the moment of the press, so one that began after the row was
    // filled already counts.
    const onPress = (button: string, act: () => void) =>
      row.getChild(button)!.setClick(() => (this.category.isAristocrat && !isMember() ? offerMembership() : act()))
    showQuestState(row, task)
    row.setText('txt_title', title)
    cell.getChild('item_icon')!.icon = cellIcon(reward?.icon)
    cell.setText('txt_count', String(reward?.itemNum ?? ''))
    cell.setPage('c_received', Number(rewarded))
    progress.max = reqEventCount
    progress.value = eventCount
    // A second press while a claim is still running has no effect, because `claimQuests` then
    // returns an empty list.
    onPress('btn_recive', () => claimQuest(task, '任务'))
    onPress('btn_go', () => this.goTo(doQuestUrl))
  }

  private goTo(link: string): void {
    if (!link) return
    // During a game, a link to a game or room is refused and the window stays open; other links
    // still work.
    if (logic.gameRunning && leadsIntoGame(link)) {
      toast('已在游戏中')
      return
    }
    // Comes after the check above, so that a refused link isn't logged as entering a game.
    logGameEntry(link)
    this.closeSilently()
    UrlJumper.jump(link)
  }
}
