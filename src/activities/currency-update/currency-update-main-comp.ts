/*
 * Explains the coins' new name and hands out the gift through one button. `offer` sets the
 * button's state from what `CurrencyUpdateModule` knows: already claimed, still counting down, or
 * ready. `claim` then buys the gift and closes the popup. The same class also serves as a page of
 * the activity centre, which stays open after the claim.
 */
import { formatMoney } from '../../framework/core/texts'
import { countSeconds } from '../../framework/ui/count-seconds'
import { mvc } from '../../net/core/mvc'
import { UiButton } from '../../platform/ui/button'
import { UiText } from '../../platform/ui/text'
import { AppEvent } from '../../shell/common/app-event'
import { Trace } from '../../shell/report/trace'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import { rewardsClosed } from '../shared/rewards-closed'
import { CurrencyUpdateModule } from './currency-update-module'

const UNDERSTOOD = '我已知晓'

/**
 * The notice about the coins' new name. Its only button claims the gift and closes the popup, even if the claim fails.
 */
export class CurrencyUpdateMainComp extends ActivityWindow {
  static readonly PACKS = activityPacks('actCurrencyUpdate')
  static readonly MAIN_PACK = 'actCurrencyUpdate'
  static override readonly MAIN_NAME = 'CurrencyUpdateComp'

  private readonly ui = this.parts({ txt_tips: UiText, btn_ok: UiButton })

  protected override onUiLoad(): void {
    Trace.logPopupCurrencyAdjustDialog(this.fromScene || '登录大厅')
    this.ui.txt_tips.setVars({ currency: '银蛋', count: formatMoney(CurrencyUpdateModule.getGoldCount()) })
    this.ui.btn_ok.onClick(this.claim, this)
    this.offer()
  }

  /**
   * `isClaimed` is null while the answer isn't known. The button is then disabled and `offer` runs
   * again when the mall's data arrives, which matters for the page, since a popup closes at once.
   */
  private offer(): void {
    const isClaimed = CurrencyUpdateModule.isClaimed()
    const seconds = CurrencyUpdateModule.getCdTime()
    const open = () => this.setButton(UNDERSTOOD, true)
    if (isClaimed === null) mvc.once(AppEvent.MallDynDataReady, this.offer, this)
    if (isClaimed !== false) {
      this.setButton(isClaimed ? '已领取' : UNDERSTOOD)
      // Closes the popup. If the notice is a page of the activity centre, `closeWin` does nothing.
      this.scheduleOnce(0, this.closeWin)
    } else if (seconds > 0) countSeconds(this, seconds, (left) => this.setButton(`${UNDERSTOOD}(${left})`), open)
    else open()
  }

  /**
   * A click beside the notice does nothing, so it can't be used to get past the countdown.
   */
  protected override onMaskClick(): void {}

  protected override onDispose(): void {
    // `CurrencyUpdateActivity.show` refuses to open a second popup while this flag is set. A page
    // isn't opened through `show`, so it must not clear the flag of a popup.
    if (!this.createData.isPage) CurrencyUpdateModule.isShowing = false
  }

  private setButton(title: string, enabled = false): void {
    Object.assign(this.ui.btn_ok, { title, enabled })
  }

  private async claim(): Promise<void> {
    Trace.logClickCurrencyAdjustButton(UNDERSTOOD)
    // Disables the button during the purchase, so that a second click can't start another one.
    this.setButton(UNDERSTOOD)
    const bought = await CurrencyUpdateModule.buy()
    if (!this.isAlive) return
    this.rewarded = !!bought
    // After a failure the button works again, so a player on the page can retry.
    this.setButton(bought ? '已领取' : UNDERSTOOD, !bought)
    if (this.createData.isPage) return
    // Hides the notice but keeps it open until `rewardsClosed` resolves, and only then closes it.
    this.visible = false
    if (bought?.rewards.length) await rewardsClosed(this)
    this.closeWin()
  }
}
