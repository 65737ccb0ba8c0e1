/*
 * Shows the welfare of a new or returning player in tabs for the daily check-in, the quests and
 * the packs. On load it adds the tab buttons, opens the first tab with something to claim, starts
 * a countdown and reports today's visit. The tabs' contents are components of their own, which use
 * bus events to close the window or change the tab. `GetReward` goes both ways: the window sends
 * it after the check-in and the check-in tab after a claim, and both update what they show.
 */
import { EVT } from '../../framework/core/evt'
import { tellFailure, withWaiting } from '../../framework/ui/tell'
import { mvc } from '../../net/core/mvc'
import { UiList } from '../../platform/ui/list'
import { Trace } from '../../shell/report/trace'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import { NOT_ASKED } from '../shared/cumulative-signin'
import { NEW_DAY } from '../shared/days'
import { type ComerTab, ComerWelfareEvent } from './comer-welfare-event'
import { ComerWelfareGiftComp } from './comer-welfare-gift-comp'
import { ComerWelfareModule, ComerWelfareType } from './comer-welfare-module'
import { ComerWelfareSignInComp } from './comer-welfare-sign-in-comp'
import { ComerWelfareTaskComp } from './comer-welfare-task-comp'

const GAP = 4

/**
 * Decides both which tab buttons carry a mark and which tab opens first. The packs have nothing to
 * claim, so their tab opens first only if no other tab has a reward.
 */
const hasReward: Record<ComerTab, () => boolean> = {
  signin: () => ComerWelfareModule.canReciveSignInReward(),
  task: () => ComerWelfareModule.canReciveTaskReward(),
  gift: () => false,
}

export class ComerWelfareComp extends ActivityWindow {
  static readonly PACKS = activityPacks('actComerWelfare')
  static readonly MAIN_PACK = 'actComerWelfare'
  static override readonly MAIN_NAME = 'ComerWelfareComp'
  static get COMP_LINKS() {
    return {
      'ui://actComerWelfare/SignInComp': ComerWelfareSignInComp,
      'ui://actComerWelfare/TaskComp': ComerWelfareTaskComp,
      'ui://actComerWelfare/GiftListComp': ComerWelfareGiftComp,
    }
  }

  private readonly ui = this.parts({ list: UiList, item_gift: ComerWelfareGiftComp })
  /**
   * The buttons must be added in this order, because `showWithTab` and `showTips` find a button by
   * its index here.
   */
  private readonly tabs: ComerTab[] = ComerWelfareModule.hasAllTasks() ? ['signin', 'task', 'gift'] : ['signin', 'gift']

  protected override registEvents(): void {
    this.listen(ComerWelfareEvent.Close, this.closeWin)
    this.listen(ComerWelfareEvent.CloseSilent, this.closeSilently)
    this.listen(ComerWelfareEvent.ChangeTab, this.showWithTab)
    this.listen(ComerWelfareEvent.GetReward, this.showTips)
    this.listen(EVT.QuestUpdated, this.showTips)
    this.listen(NEW_DAY, this.signIn)
  }

  protected override onUiLoad(): void {
    const { fromScene, tabs } = this
    const { name, type } = ComerWelfareModule
    const isReturning = type === ComerWelfareType.RECALL
    ComerWelfareModule.fromScene = fromScene
    this.setPage('active_type', name)
    this.addTabs({ signin: '登录好礼', task: '专属任务', gift: isReturning ? '回归礼包' : '新人礼包' })
    this.showWithTab(tabs.find((tab) => hasReward[tab]()) ?? 'gift')
    this.showTips()
    this.ui.item_gift.buy = (mallId) => this.buyPack({ mallId, label: name, roomId: 0, rewardScene: `${name}购买礼包` })

    this.showTime()
    this.schedule(1000, this.showTime)
    this.signIn()
    if (isReturning) Trace.logPopupReturnBenefitsDialog(fromScene)
    else Trace.logPopupNewBenefitsDialog(fromScene)
  }

  /**
   * Lets the next popups open even if the player has bought something in this window. If `rewarded` stayed true, the
   * operator's settings could keep all of them from opening.
   */
  override closeWin(): void {
    this.rewarded = false
    super.closeWin()
  }

  showWithTab(tab: ComerTab): void {
    // The index of `gift` is 2 with the task tab and 1 without it. The page is chosen by name, so
    // it doesn't depend on that.
    this.ui.list.selectedIndex = this.tabs.indexOf(tab)
    this.setPage('tab', tab)
  }

  private addTabs(titles: Record<ComerTab, string>): void {
    const { tabs } = this
    const { list } = this.ui
    for (const tab of tabs) {
      const button = list.addItem()
      button.name = `btn_${tab}`
      button.title = titles[tab]
      // Buttons and gaps together fill the list: if it is 596 wide and has three tabs, each button
      // is 600 / 3 - 4 = 196 wide, and 3 * 196 + 2 * 4 = 596.
      button.width = (list.width + GAP) / tabs.length - GAP
      button.onClick(() => this.showWithTab(tab))
    }
    list.refreshLayout()
  }

  private showTime(): void {
    // The type is only read here. Once `refreshType` has set it to `NULL`, the next tick closes
    // the window.
    if (ComerWelfareModule.type === ComerWelfareType.NULL) this.closeWin()
    else this.setText('txt_left_time', ComerWelfareModule.formatLeftTime2Str())
  }

  private showTips(): void {
    for (const [index, tab] of this.tabs.entries())
      this.ui.list.items[index]!.getChild('loader_tip')!.visible = hasReward[tab]()
  }

  private async signIn(): Promise<void> {
    const { signin } = ComerWelfareModule
    if (!signin) return
    const visit = async () => {
      if (!(await signin.load())) return NOT_ASKED
      // This is asked after `load`, because the answer depends on the loaded check-in. Null means
      // that there was nothing to report, which isn't a failure.
      return ComerWelfareModule.isSignInDue() ? signin.sign() : null
    }
    const ending = await withWaiting(visit())
    // A failed report isn't treated as missed if today's visit turns out to be recorded anyway.
    const isMissed = ending && ending.end !== 'granted' && !signin.isSignedToday
    if (isMissed && this.isAlive) tellFailure(ending, '签到失败，请稍后重试')
    // This is sent after a failure too, because `load` alone can change what the check-in tab and
    // the marks have to show.
    mvc.send(ComerWelfareEvent.GetReward)
  }
}
