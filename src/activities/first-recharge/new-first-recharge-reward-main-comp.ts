import { poll } from '../../framework/core/in-time'
import { toast, withWaiting } from '../../framework/ui/tell'
import { UiButton } from '../../platform/ui/button'
import { UiObject } from '../../platform/ui/object'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import { openWindow } from '../shared/window-activity'
import { NewFirstRechargeWeekCardMainComp, whyNoCard } from './week-card-main-comp'
import { NewFirstRechargeWeekCardModule as weekCard } from './week-card-module'

const CARD_READY_MAX_RETRY = 8
const CARD_READY_INTERVAL_MS = 600

/**
 * Shows the week card that the player gets with the last reward of the first-recharge pack. The window of the pack is
 * hidden meanwhile. A button leads to the window of the week card.
 */
export class NewFirstRechargeRewardMainComp extends ActivityWindow<{ offer?: ActivityWindow }> {
  static readonly PACKS = activityPacks('actNewFirstRecharge')
  static readonly MAIN_PACK = 'actNewFirstRecharge'
  static override readonly MAIN_NAME = 'MainRewardComp'

  private readonly ui = this.parts({ btn_reward: UiButton, img_tips: UiObject })

  protected override registEvents(): void {
    this.ui.btn_reward.onClick(() => this.goOn())
  }

  protected override async onUiLoad(): Promise<void> {
    let isAnswered = false
    const hasArrived = async () => {
      if (this.isDisposed) return true
      isAnswered = await weekCard.requestMonthCardList(true)
      return weekCard.card !== null
    }
    const arrival = poll(hasArrived, CARD_READY_MAX_RETRY, CARD_READY_INTERVAL_MS)
    await withWaiting(arrival, () => this.closeWin())
    if (this.isDisposed) return
    if (!weekCard.card) {
      toast(whyNoCard(isAnswered))
      return this.closeWin()
    }
    const { btn_reward, img_tips } = this.ui
    btn_reward.visible = true
    btn_reward.enabled = img_tips.visible = !weekCard.card.isClaimed
  }

  protected override onUiAttached(): void {
    this.showOffer(false)
  }

  protected override onDispose(): void {
    this.showOffer(true)
  }

  private showOffer(isShown: boolean): void {
    const { offer } = this.createData
    if (offer?.isAlive) offer.visible = isShown
  }

  /** A tap beside the window closes the window while `btn_reward` is disabled, because there is no close button. */
  protected override onMaskClick(): void {
    if (!this.ui.btn_reward.enabled) this.closeWin()
  }

  /**
   * Closes the window of the first-recharge pack and opens the window of the week card. If the first window was a
   * popup, the next popup waits until the week card's window closes.
   */
  private goOn(): void {
    const { offer } = this.createData
    const popupKey = offer?.isAlive ? offer.createData.popupKey : undefined
    this.closeWin()
    offer?.dispose()
    openWindow(NewFirstRechargeWeekCardMainComp, { fromScene: this.fromScene, popupKey })
  }
}
