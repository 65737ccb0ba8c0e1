/*
 * Shows the week card's reward for the day and lets the player claim it. The window keeps no copy
 * of the card: it reads `card` from the module each time, so the module must be up to date before
 * `fill` runs. A granted claim ends with the window closed, while any other ending queries the
 * card again and redraws it.
 */
import { formatMoney } from '../../framework/core/texts'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { tellFailure, toast, withWaiting } from '../../framework/ui/tell'
import { UiButton } from '../../platform/ui/button'
import { UiText } from '../../platform/ui/text'
import { Trace } from '../../shell/report/trace'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import { NEW_DAY } from '../shared/days'
import { rewardsClosed } from '../shared/rewards-closed'
import { NewFirstRechargeWeekCardModule as weekCard } from './week-card-module'

/**
 * An answer without a card means that the player has none to claim; without an answer nothing is
 * known about the card.
 */
export const whyNoCard = (isAnswered: boolean): string => (isAnswered ? '暂无可领取周卡奖励' : '获取周卡信息失败')

export class NewFirstRechargeWeekCardMainComp extends ActivityWindow {
  static readonly PACKS = activityPacks('actNewFirstRechargeWeekCard')
  static readonly MAIN_PACK = 'actNewFirstRechargeWeekCard'

  private readonly ui = this.parts({
    btn_reward: UiButton,
    txt_totalnum_1: UiText,
    txt_totalnum_2: UiText,
    txt_day: UiText,
  })
  /**
   * Blocks a second click while a claim is under way, because the card counts as claimed only
   * after the server has granted it.
   */
  private isClaiming = false

  protected override registEvents(): void {
    this.ui.btn_reward.onClick(() => this.claim())
    // The module works out the card from the current server time at each read, so a refill without
    // a query is enough: a card claimed on day 1 shows day 2 as open after midnight.
    this.listen(NEW_DAY, this.fill)
  }

  protected override async onUiAttached(): Promise<void> {
    Trace.logPopupFirstRechargeToWeeklycardDialog(this.fromScene)
    // A known card saves the query. An earlier answer without a card also counts as an answer, so
    // the window then closes without asking the server again.
    const isAnswered = !!weekCard.card || (await withWaiting(weekCard.requestMonthCardList()))
    // The window may have been closed during the wait.
    if (this.isDisposed) return
    if (weekCard.card) return this.fill()
    toast(whyNoCard(isAnswered))
    this.closeWin()
  }

  private fill(): void {
    const { card } = weekCard
    if (!card || this.isDisposed) return
    const { btn_reward, txt_totalnum_1, txt_totalnum_2, txt_day } = this.ui
    txt_totalnum_1.text = formatMoney(card.dailyCount)
    txt_totalnum_2.text = `${formatMoney(card.dailyCount)}金币`
    txt_day.text = `第${card.day}天`
    btn_reward.enabled = !card.isClaimed
    btn_reward.title = card.isClaimed ? '已领取' : '领取'
  }

  private async claim(): Promise<void> {
    const { card } = weekCard
    if (!card || card.isClaimed || this.isClaiming) return
    this.isClaiming = true
    const ending = await withWaiting(weekCard.requestMonthCardReward(card.id))
    this.isClaiming = false
    if (this.isDisposed) return
    if (ending.end !== 'granted') {
      tellFailure(ending, '领取失败，请稍后重试')
      // Forced, since the answer kept for this player would otherwise stay as it is and the redraw
      // would show the same state as before the claim.
      await weekCard.requestMonthCardList(true)
      return this.fill()
    }
    // `card` was read before the claim, so this logs the day that the player saw on the button's
    // card, not one worked out from the updated record.
    Trace.logReceiveFirstRechargeToWeeklycardReward(card.day, card.id)
    const { data: rewards } = ending
    // The window hides behind the reward display and closes after it. With no rewards, or if the
    // display returns false, it closes at once.
    if (rewards.length > 0 && AppEmbedModule.instance.showReciveRewardsComp(rewards, { fromScene: '周卡' })) {
      this.visible = false
      await rewardsClosed(this)
    }
    this.closeWin()
  }
}
