import { EVT } from '../../framework/core/evt'
import { poll } from '../../framework/core/in-time'
import { formatMoney } from '../../framework/core/texts'
import { mySelf } from '../../framework/managers/my-self'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { tellFailure, toast, withWaiting } from '../../framework/ui/tell'
import { priceText } from '../../hall/common/price-text'
import { mallItem } from '../../hall/common/purchase'
import { UiButton } from '../../platform/ui/button'
import { UiComponent } from '../../platform/ui/component'
import { UiText } from '../../platform/ui/text'
import type { Ending } from '../../sdk/http/ending'
import { AppEvent } from '../../shell/common/app-event'
import { Trace } from '../../shell/report/trace'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import { NOT_ASKED, SIGNIN_CHANGED } from '../shared/cumulative-signin'
import { NEW_DAY } from '../shared/days'
import { fillRewardCell } from '../shared/reward-cell'
import { rewardsClosed } from '../shared/rewards-closed'
import { openWindow } from '../shared/window-activity'
import { type Claim, NewFirstRechargeModule as offer } from './new-first-recharge-module'
import { NewFirstRechargeRewardMainComp } from './new-first-recharge-reward-main-comp'
import { firstRechargeSettings as settings } from './settings'
import { DAYS, formatTime2Str } from './standing'

/**
 * After a purchase the app checks whether the item that comes with the pack has arrived. The first number is how many
 * times the app repeats the check, the second is the milliseconds between two checks.
 */
const ITEM_POLLS = [50, 200] as const
const NO_ITEM = '商品信息获取失败'

/** Sells the first-recharge pack, and then gives out the rewards of its three days. */
export class NewFirstRechargeMainComp extends ActivityWindow {
  static readonly PACKS = activityPacks('actNewFirstRecharge')
  static readonly MAIN_PACK = 'actNewFirstRecharge'

  private readonly ui = this.parts({
    txt_discount_tip: UiText,
    txt_time: UiText,
    btn_buy: UiButton,
    btn_buy_normal: UiButton,
    btn_claim: UiButton,
    item_1: UiComponent,
    item_2: UiComponent,
    item_3: UiComponent,
  })
  private work: Promise<void> | null = null
  private wasDiscounted = false

  protected override registEvents(): void {
    const { btn_buy, btn_buy_normal, btn_claim } = this.ui
    for (const button of [btn_buy, btn_buy_normal]) button.onClick(() => this.alone(() => this.buy()))
    btn_claim.onClick(() => this.pressClaim())
    for (const news of [AppEvent.MallDynDataReady, EVT.UpdateUserItem, SIGNIN_CHANGED, NEW_DAY] as const)
      this.listen(news, this.fill)
  }

  protected override onUiLoad(): void {
    offer.ensureFirstOpenTime()
    this.fill()
    // Updates the countdown five times a second. With one update a second, the countdown would sometimes skip a second.
    this.schedule(200, this.showTime)
    const item = mallItem(offer.pack.mallId)
    if (!item) return
    const price = String(item.price)
    Trace.logPopupFirstRechargeGiftDialog(price, this.fromScene, this.roomId, this.roomName)
    if (offer.haveBuyNewFirstRecharge() && offer.currentDay > 1)
      Trace.logPopupAfterFirstRechargeDialog(price, this.fromScene)
  }

  private fill(): void {
    if (this.isDisposed) return
    const { txt_discount_tip, btn_buy, btn_buy_normal, btn_claim, item_1, item_2, item_3 } = this.ui
    const { zbPrice_normal, totalWeekCardRewardCount } = settings()
    const { isDayOpen, claimedDays } = offer
    const isBought = offer.haveBuyNewFirstRecharge()
    this.wasDiscounted = offer.discountLeft !== null
    this.setPage('state', isBought ? 'claim' : this.wasDiscounted ? 'discounted' : 'normal')
    this.showTime()
    txt_discount_tip.setVar('price', priceText(zbPrice_normal))
    btn_buy.title = btn_buy_normal.title = `${priceText(offer.pack.price)}购买`
    btn_buy.setText('txt_price_1', `原价${priceText(zbPrice_normal)}`)

    btn_claim.enabled = isDayOpen
    btn_claim.title = isDayOpen ? '领取' : claimedDays < DAYS ? '明日再来' : '已领取'
    const breath = this.getTransition('breathe')
    if (!isDayOpen) breath?.stop()
    else if (!breath?.playing) breath?.play()

    for (const [index, panel] of [item_1, item_2, item_3].entries()) {
      const day = index + 1
      panel.setPage('c_today', Number(day === offer.currentDay))
      panel.setPage('c_received', Number(day <= claimedDays))
      if (day < DAYS) this.fillDay(panel, day, day <= claimedDays)
    }
    item_3.setText('txt_total', `累计可获得${formatMoney(totalWeekCardRewardCount)}金币`)
  }

  /** Shows the rewards of one day, the first of them in a large picture. */
  private fillDay(panel: UiComponent, day: number, isReceived: boolean): void {
    const [main, ...others] = offer.rewardsOf(day)
    panel.icon = main?.icon ?? ''
    panel.setText('txt_count', main ? formatMoney(main.itemNum) + main.itemName : '')
    panel.setPage('c_cells', others.length === 1 ? 'one' : 'two')
    for (const index of [0, 1]) {
      const cell = panel.getChild<UiComponent>(`reward_${index + 1}`)!
      fillRewardCell(cell, others[index])
      cell.setPage('c_received', Number(isReceived))
    }
  }

  private showTime(): void {
    const left = offer.discountLeft
    if (this.wasDiscounted === (left !== null)) this.ui.txt_time.text = formatTime2Str(left ?? 0)
    else {
      offer.refreshRedTip()
      this.fill()
    }
  }

  private async alone(work: () => Promise<void>): Promise<void> {
    if (this.work) return
    this.work = work()
    await this.work
    this.work = null
    this.fill()
  }

  private async buy(): Promise<void> {
    const { mallId } = offer.pack
    if (!mallId) return toast('首充商品配置异常')
    const scenes = { rechargeJumpReason: '主动发起', buyScenes: '首充' }
    const { discountMallId, normalMallId } = settings()
    const rivals = [discountMallId, normalMallId].filter((id) => id !== mallId)
    const order = { mallId, rivals, label: '首充礼包', scenes, syncPkgFlag: true, texts: { missing: NO_ITEM } }
    // If the pack comes after the window has closed, the reward of the first day isn't claimed automatically. The
    // player can claim it when he opens the window again.
    const onLate = () => (this.isAlive ? this.alone(() => this.afterPurchase()) : offer.markPurchased())
    if (await this.buyPack({ ...order, lateRewards: [], onLate })) await this.afterPurchase()
  }

  private async afterPurchase(): Promise<void> {
    // Lets the next popups open even though the player has bought this pack. If `rewarded` stayed true, the operator's
    // settings could keep all of them from opening.
    this.rewarded = false
    offer.markPurchased()
    this.fill()
    const ending = await withWaiting(claimFirstDay())
    if (ending.end === 'granted') this.celebrate(ending.data)
  }

  /**
   * Called when the player presses the button that claims a day's reward. After the purchase the app claims the first
   * day's reward by itself. If that claim is still running, the method first waits for its end.
   */
  private async pressClaim(): Promise<void> {
    if (this.work) {
      await withWaiting(this.work)
      if (!this.isAlive || !offer.isDayOpen) return
    }
    this.alone(() => this.claim())
  }

  private async claim(): Promise<void> {
    const player = mySelf.UID
    const isLoaded = await withWaiting(offer.requestSignInInfo())
    const ending = isLoaded ? await withWaiting(offer.claimTodayReward()) : NOT_ASKED
    if (mySelf.UID !== player) return
    if (ending.end === 'granted') {
      const { dayNo } = ending.data
      Trace.logReceiveSigninReward(this.fromScene, '普通签到', dayNo, String(settings().silverSignInClassId))
      this.celebrate(ending.data)
    }
    // The reward of the last day was claimed on another device, or the answer to its claim was lost. The player gets
    // his week card all the same.
    else if (offer.claimedDays >= DAYS) this.celebrate({ dayNo: DAYS, rewards: [] })
    else tellFailure(ending, isLoaded ? '领取失败，请稍后重试' : '获取领奖信息失败')
  }

  private async celebrate(claim: Claim): Promise<void> {
    offer.requestSignInInfo()
    if (claim.rewards.length > 0) {
      AppEmbedModule.instance.showReciveRewardsComp(claim.rewards, { fromScene: '首充购买奖励' })
      if (claim.dayNo === DAYS && this.isAlive) await rewardsClosed(this)
    }
    if (claim.dayNo === DAYS) openWindow(NewFirstRechargeRewardMainComp, { fromScene: this.fromScene, offer: this })
  }
}

/**
 * Claims the reward of the first day as soon as the player has the item that comes with the pack, even if the window
 * has closed. If that fails, he can still claim by the button.
 */
async function claimFirstDay(): Promise<Ending<Claim>> {
  const buyer = mySelf.UID
  await poll(() => offer.haveRecharge() || mySelf.UID !== buyer, ...ITEM_POLLS)
  await offer.requestSignInInfo()
  return mySelf.UID === buyer ? offer.claimTodayReward() : NOT_ASKED
}
