import { EVT } from '../../framework/core/evt'
import { getService } from '../../framework/core/service-center'
import { formatMoney } from '../../framework/core/texts'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { withWaiting } from '../../framework/ui/tell'
import { inYuan, priceText } from '../../hall/common/price-text'
import { mvc } from '../../net/core/mvc'
import { UiButton } from '../../platform/ui/button'
import { UiComponent } from '../../platform/ui/component'
import { UiObject } from '../../platform/ui/object'
import { UiText } from '../../platform/ui/text'
import { isTweening, killTweens, tween } from '../../platform/ui/tween'
import { sdk } from '../../sdk/core/ports'
import { coinsIn, coinsReward } from '../../shell/common/rewards'
import { UIEvents } from '../../shell/common/ui-events'
import { Utils } from '../../shell/common/utils'
import { Trace } from '../../shell/report/trace'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import { packOf } from '../shared/packs'
import { CoinRain } from './coin-rain'
import { speak } from './pig-bubble'
import { PiggyBankModule, SAVINGS_CHANGED } from './piggy-bank-module'
import { badgeOf, isAlreadyFull, isReachedTakeOut, progressOf, type Tier } from './tiers'
import { tipsOf } from './tips'

/**
 * After the player has broken a piggy bank, the app asks the server at most this many more times whether the piggy bank
 * is empty.
 */
const POLLS_AGAIN = 8
/** Milliseconds until the app asks the server again whether a broken piggy bank is empty. */
const POLL_INTERVAL = 400
const TEXTS = { soldOut: '今日可购买次数为0', missing: '商品信息未就绪，请稍后重试', failed: '领取出错，请重试' }

const bank = PiggyBankModule.instance

const priceOf = (tier: Tier) => packOf(tier.piggyBankMallId)?.price ?? 0
const nameOf = (tier: Tier) => `${inYuan(priceOf(tier))}元`
const allPrices = () => bank.tiers.map((tier) => inYuan(priceOf(tier))).join('_')

function shake(button: UiObject, isOn: boolean): void {
  if (isOn === isTweening(button)) return
  killTweens(button)
  button.rotation = isOn ? -5 : 0
  if (isOn) tween(button, 0.16, { rotation: 5 }, { ease: 'sineInOut', repeat: -1, yoyo: true })
}

/**
 * The window of the piggy bank. It shows one of the player's piggy banks at a time, and a button that sells the coins
 * in it.
 */
export class PiggyBankMainComp extends ActivityWindow {
  static readonly PACKS = activityPacks('actPiggyBank')
  static readonly MAIN_PACK = 'actPiggyBank'

  private readonly ui = this.parts({
    btn_buy: UiButton,
    btn_rule: UiButton,
    curSaveWealth: UiText,
    needEgg: UiText,
    comp_bubble: UiComponent,
    img_bigPig: UiObject,
    node_startPos: UiObject,
    node_endPos: UiObject,
  })
  private readonly rain = new CoinRain(this.ui)
  private selected = 0
  private hasSwitched = false
  private isPolling = false
  private polls = 0

  private get tier(): Tier | undefined {
    return bank.tiers[this.selected]
  }

  private get tierButtons(): UiButton[] {
    return this.getController('c_tier')!.pages.map((page) => this.getChild<UiButton>(`btn_tier${page}`)!)
  }

  protected override registEvents(): void {
    this.ui.btn_buy.onClick(this.takeOut, this)
    this.ui.btn_rule.onClick(() => AppEmbedModule.instance.showRules(bank.getRuleContent()))
    this.getController('c_tier')!.on('changed', ({ selectedIndex }) => this.switchTo(selectedIndex))
    this.listen(SAVINGS_CHANGED, this.refresh)
    this.listen(UIEvents.RECEIVE_REWARD_BTN_CLICK, () => this.poll(POLLS_AGAIN))
  }

  protected override async onUiLoad(): Promise<void> {
    this.fillTabs()
    this.ui.btn_buy.enabled = false
    this.ui.needEgg.setVar('most', formatMoney(this.tier?.saveMaxWealth ?? 0))
    await withWaiting(bank.requestAllTierInfo())
    if (!this.isAlive) return
    if (!this.hasSwitched) this.selected = bank.getDefaultTierIndex()
    this.setPage('c_tier', this.selected)
    this.announce()
  }

  /**
   * Reports to the analytics that the window has opened. The report names the piggy banks by their prices, so it is
   * sent only when the operator's files with the prices have been read.
   */
  private announce(): void {
    this.refresh()
    if (!getService('AppContentService')?.getMallInstances().length) {
      mvc.once(EVT.GameConfigLoaded, this.announce, this)
      return
    }
    const detail = bank.tiers.map((tier) => ({
      bank_name: nameOf(tier),
      bank_gwealth_num: tier.savingValue,
      bank_gwealth_progress: progressOf(tier),
    }))
    const page = this.tier ? nameOf(this.tier) : ''
    Trace.logPopupHbBankDialog(this.fromScene, page, allPrices(), bank.getDefaultTierUserTag(), detail)
  }

  private switchTo(index: number): void {
    const [before, tier] = [this.tier, bank.tiers[index]]
    if (!before || !tier || tier === before) return
    this.selected = index
    this.hasSwitched = true
    this.refresh()
    Trace.logClickHbBankButton(this.fromScene, nameOf(tier), nameOf(before), progressOf(tier), tier.savingValue)
  }

  private fillTabs(): void {
    for (const [index, button] of this.tierButtons.entries()) {
      const tier = bank.tiers[index]
      button.visible = !!tier
      if (!tier) continue
      button.title = priceText(priceOf(tier))
      button.setPage('badge', badgeOf(tier))
      shake(button, isAlreadyFull(tier))
    }
  }

  private refresh(): void {
    const { tier, ui } = this
    if (!tier) return
    this.fillTabs()
    ui.curSaveWealth.text = formatMoney(tier.savingValue)
    ui.needEgg.setVar('most', formatMoney(tier.saveMaxWealth))
    ui.btn_buy.title = `${priceText(priceOf(tier))}取出`
    ui.btn_buy.enabled = isReachedTakeOut(tier)
    speak(ui.comp_bubble, tipsOf(tier, bank.getTips(), sdk.core.config.tovi?.appName ?? ''), isAlreadyFull(tier))
    this.rain.show(tier)
  }

  /**
   * Sells the player the coins in the piggy bank. Even if the window has closed meanwhile, or the payment is made
   * later, the player is shown his coins and the piggy bank is emptied.
   */
  private async takeOut(): Promise<void> {
    const { tier } = this
    if (!tier) return
    const shown = tier.savingValue
    // The amount in the piggy bank that the server has reported last.
    let counted = shown
    // How many coins the player gets. If he has played since the window showed the amount, he gets more than `shown`.
    let saved = shown
    const rewards = () => [{ ...coinsReward(saved), itemName: '银蛋' }]
    const empty = async () => {
      Trace.logPurchaseHbBankSuccess(saved, progressOf({ ...tier, savingValue: saved }), this.fromScene, allPrices())
      bank.clearTierSaveValue(tier, counted)
      this.isPolling = true
      await this.poll(POLLS_AGAIN)
    }
    // If the piggy bank holds less than `shown`, the player has broken it on another device, and the offer has ended.
    const checkOffer = async () => {
      const isTold = await bank.forceRequestAllTierInfo()
      if (isTold) saved = counted = tier.savingValue
      return isTold ? saved >= shown : undefined
    }
    // `coins` is how many coins the player was seen to gain. This number is more exact than `saved`, because the piggy
    // bank may have got more coins before the payment was made.
    const describe = (_: unknown, coins = saved) => {
      saved = coins
      return rewards()
    }
    const order = { mallId: tier.piggyBankMallId, label: '对局砸金猪', roomId: 0, texts: TEXTS, checkOffer }
    const bought = await this.buyPack({ ...order, lateRewards: rewards(), describe, onLate: empty })
    if (!bought) return
    saved = coinsIn(Utils.mGivePkgToRewards(bought.result.mallItemResData?.givepkg_items)) || saved
    AppEmbedModule.instance.showReciveRewardsComp(rewards(), { fromScene: '金猪' })
    await empty()
  }

  /**
   * Asks the server for the amounts in the piggy banks until it reports the broken one as empty, at most `again` more
   * times. The window already shows this piggy bank as empty.
   */
  private async poll(again: number): Promise<void> {
    if (!this.isPolling) return
    const poll = ++this.polls
    await bank.forceRequestAllTierInfo()
    if (poll !== this.polls) return
    if (bank.isServerLate && again > 0)
      this.scheduleOnce(POLL_INTERVAL, () => poll === this.polls && this.poll(again - 1))
    else this.isPolling = false
  }
}
