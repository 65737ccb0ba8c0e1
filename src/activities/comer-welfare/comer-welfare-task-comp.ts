/*
 * Shows the quests of the welfare week in two lists, one for playing and one for buying. Both are
 * filled by `fillGroup` and differ only in where the "go" button leads: out of the window to the
 * quest's URL, or to the window's tab with the packs. Every `QuestUpdated` refills both lists,
 * which brings progress and claimed rewards up to date.
 */
import { EVT } from '../../framework/core/evt'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { FuiComp } from '../../framework/ui/fui-comp'
import { mvc } from '../../net/core/mvc'
import { UiButton } from '../../platform/ui/button'
import type { UiComponent } from '../../platform/ui/component'
import { UiList } from '../../platform/ui/list'
import { Trace } from '../../shell/report/trace'
import { UrlJumper } from '../../shell/start/url-jumper'
import { claimQuest, type ListedQuest, leadsIntoGame, questRewards, questsOf, showQuestState } from '../shared/quests'
import { fillReward } from '../shared/reward-cell'
import { ComerWelfareEvent } from './comer-welfare-event'
import { ComerWelfareModule } from './comer-welfare-module'

/**
 * Asks the window to close before jumping. `Close` runs the window's `closeWin`, while quests that
 * lead into a game use `CloseSilent`. A quest without a URL leaves the window open.
 */
function goPlaying({ quest: { doQuestUrl } }: ListedQuest): void {
  if (!doQuestUrl) return
  mvc.send(leadsIntoGame(doQuestUrl) ? ComerWelfareEvent.CloseSilent : ComerWelfareEvent.Close)
  UrlJumper.jump(doQuestUrl)
}

const goBuying = () => mvc.send(ComerWelfareEvent.ChangeTab, 'gift')

function claim(listed: ListedQuest): void {
  const { name, fromScene } = ComerWelfareModule
  claimQuest(listed, `${name}任务奖励`)
  Trace.logReceiveTaskReward(fromScene, `${name}-专属任务`, String(listed.id))
}

/**
 * Fills one list with the quests that `questsOf` finds for `ids`. A row has room for one reward,
 * so only the quest's first is shown, and its progress reads like "2/5".
 */
function fillGroup(list: UiList, ids: number[], go: (quest: ListedQuest) => void): void {
  const quests = questsOf(ids)
  list.fill(quests, (row, listed) => {
    const { title, eventCount, reqEventCount, rewarded } = listed.quest
    const cell = row.getChild<UiComponent>('cell')!
    showQuestState(row, listed)
    row.setText('txt_name', title)
    fillReward(cell, 'loader_icon', 'txt_count', questRewards(listed)[0])
    cell.setPage('c_received', Number(rewarded))
    row.setText('task_progress', `${eventCount}/${reqEventCount}`)
    row.getChild('btn_recive')!.setClick(() => claim(listed))
    row.getChild('btn_go')!.setClick(() => go(listed))
  })
}

export class ComerWelfareTaskComp extends FuiComp {
  private readonly ui = this.parts({ list1: UiList, list2: UiList, btn_explain: UiButton })

  protected override onUiLoad(): void {
    this.ui.btn_explain.onClick(() => AppEmbedModule.instance.showRules(ComerWelfareModule.getTaskRuleContent()))
    this.listen(EVT.QuestUpdated, this.initUI)
    this.initUI()
  }

  private initUI(): void {
    // The position in the settings decides the meaning: the first list is for playing, the second
    // for buying. A missing list leaves its part of the tab empty.
    const [playing = [], buying = []] = ComerWelfareModule.getTasks()
    fillGroup(this.ui.list1, playing, goPlaying)
    fillGroup(this.ui.list2, buying, goBuying)
  }
}
