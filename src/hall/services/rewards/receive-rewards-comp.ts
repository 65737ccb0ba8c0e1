import { logger } from '../../../framework/core/logger'
import { formatMoney } from '../../../framework/core/texts'
import { configMgr } from '../../../framework/managers/config-mgr'
import { AppEmbedModule, type RewardOptions, type RewardRecord } from '../../../framework/ui/app-embed-module'
import { FuiWinComp } from '../../../framework/ui/fui-win-comp'
import { mvc } from '../../../net/core/mvc'
import { UiButton } from '../../../platform/ui/button'
import { UiComponent } from '../../../platform/ui/component'
import { UiList } from '../../../platform/ui/list'
import { UIEvents } from '../../../shell/common/ui-events'
import { Trace } from '../../../shell/report/trace'
import { coinFlight } from '../../common/coin-flight'
import { HallCurrencyComp } from '../../common/hall-currency-comp'
import { HallSoundMgr } from '../../common/hall-sound-mgr'
import { REWARD_PACKS } from '../../common/reward-packs'
import { DressupMgr } from '../dress-up/dressup-mgr'
import { bringsCoins, isTicket } from './reward-kinds'
import { claimAgain, offersSecondClaim } from './second-claim'

/** Seconds from the appearance of one reward's card until the next card appears. */
const CARD_AFTER_CARD = 0.1
/** Milliseconds for which a long list of rewards shows its last cards before it scrolls back to the first. */
const LAST_IN_SIGHT = 1200
/** Flying coins start this many pixels above the middle of a reward's card. */
const COINS_ABOVE = 40

/** The most rewards that are shown on large cards. */
const LARGE_CARDS = 4
/**
 * The layout of small cards. `step` is the width of a card plus the `gap` beside it, in pixels. A row has at most
 * `columns` cards.
 */
const SMALL = { step: 168, gap: 16, columns: 7 }

const flightOf = (url: string) =>
  coinFlight({
    url,
    counts: [10, 15, 20],
    scatter: 70,
    delay: 0,
    gap: 0.02,
    pop: 0.1,
    flight: 0.35,
    onFly: () => HallSoundMgr.instance.playAddCurrency(),
  })

/**
 * The window that shows the player his rewards. If new rewards arrive while the window is open, they replace the ones
 * that it shows.
 */
export class ReceiveRewardsComp extends FuiWinComp {
  static readonly PACKS = [{ bundle: 'hall', path: 'fui/receiveReward' }, ...REWARD_PACKS]
  static readonly MAIN_PACK = 'receiveReward'
  static readonly MAIN_NAME = 'Main'
  static get COMP_LINKS() {
    return { 'ui://common/HallCurrencyComp': HallCurrencyComp }
  }

  private readonly ui = this.parts({
    list_normal: UiList,
    coins: UiComponent,
    btn_ok: UiButton,
    btn_cancel: UiButton,
    btn_recive: UiButton,
    currency_comp: HallCurrencyComp,
  })
  private readonly flights = {
    happybean: flightOf('ui://common/img_hpbean'),
    ticket: flightOf('ui://common/img_ticket'),
  }
  /**
   * All rewards that the window has shown. When the window closes, the player is asked whether he wants to wear the
   * dress-ups among these rewards.
   */
  private readonly won: RewardRecord[] = []
  private pageName = ''
  private isClaiming = false

  protected override bindUi(): void {
    const { btn_ok, btn_cancel, btn_recive } = this.ui
    for (const button of [btn_ok, btn_cancel]) {
      button.isWayBack = true
      button.onClick(() => this.closeWin())
    }
    btn_recive.onClick(() => this.watchForMore())
  }

  refreshCurrency(): void {
    this.ui.currency_comp.refreshAll()
  }

  showRewards(rewards: RewardRecord[], _options?: RewardOptions, fromScene?: string): void {
    this.showReciveRewardsComp(rewards, { fromScene })
  }

  showReciveRewardsComp(rewards: RewardRecord[], options: RewardOptions = {}): void {
    // If this window has already closed, a new window shows the rewards. This window closes by itself if its first call
    // has no rewards.
    if (!this.isAlive) {
      AppEmbedModule.instance.showReciveRewardsComp(rewards, options)
      return
    }
    if (rewards.length === 0) {
      logger.warn('[App-ReceiveRewards] 奖励列表为空', options.fromScene)
      if (this.won.length === 0) this.closeWin()
      return
    }
    this.pageName = options.fromScene ?? ''
    this.won.push(...rewards)
    this.setPage('button_count', offersSecondClaim(rewards, options) ? '2' : '1')
    this.showPills(rewards.some(bringsCoins), rewards.some(isTicket))
    this.layCards(rewards)
    HallSoundMgr.instance.playRewardPop()
    Trace.logPopupCongratulationDialog(this.pageName)
  }

  override closeWin(): void {
    if (this.isDisposed) return
    this.dispose()
    DressupMgr.instance.promptWearDressups(this.won)
  }

  protected override onMaskClick(): void {
    if (configMgr.getConfig<boolean>('global.rewardPopCloseByBg')) this.closeWin()
  }

  protected override onDispose(): void {
    mvc.send(UIEvents.RECEIVE_REWARD_BTN_CLICK)
  }

  private showPills(showHappyBean: boolean, showTicket: boolean): void {
    this.ui.currency_comp.showOption({ showHappyBean, showTicket, showHappyBeanAdd: false, showTicketAdd: false })
    this.setPage('c_pills', Number(showHappyBean) + Number(showTicket))
  }

  /** Lays the cards out anew. Removing the old cards also ends their animations and flying coins. */
  private layCards(rewards: RewardRecord[]): void {
    const { list_normal: list, coins } = this.ui
    const isSmall = rewards.length > LARGE_CARDS
    const columns = isSmall ? Math.min(Math.ceil(rewards.length / 2), SMALL.columns) : SMALL.columns
    coins.removeChildren(true)
    list.removeChildren(true)
    this.setPage('c_cards', isSmall ? 'small' : 'large')
    list.width = columns * SMALL.step - SMALL.gap
    list.rearrange({ gap: isSmall ? [SMALL.gap, SMALL.gap] : [26, 0] })
    list.scrollsBy(rewards.length > 2 * columns ? 'vertical' : 'none')
    for (const [index, reward] of rewards.entries()) {
      const card = list.addItem(`ui://receiveReward/${isSmall ? 'SmallCard' : 'Card'}`)
      card.icon = reward.icon
      card.setText('count', formatMoney(reward.itemNum))
      card.setText('name', reward.itemName)
      card.play('show', () => this.flyCoins(reward, card), 1, CARD_AFTER_CARD * index)
    }
    // When all cards have turned over, a list that is too long for the window scrolls to its last cards, and then back
    // to the first.
    this.cancelAllSchedules()
    const turned = 1000 * CARD_AFTER_CARD * rewards.length + 500
    this.scheduleOnce(turned, () => list.scrollToItem(rewards.length - 1, true))
    this.scheduleOnce(turned + LAST_IN_SIGHT, () => list.scrollToTop(true))
  }

  private flyCoins(reward: RewardRecord, card: UiComponent): void {
    if (!bringsCoins(reward) && !isTicket(reward)) return
    const { coins, currency_comp } = this.ui
    const source = coins.addChild(new UiComponent())
    const { x, y, width, height } = card.rectIn(coins)
    source.setPosition(x + width / 2, y + height / 2 - COINS_ABOVE)
    const pill = bringsCoins(reward) ? 'happybean' : 'ticket'
    this.flights[pill].play(reward.itemNum, source, currency_comp.pill(pill))
  }

  private async watchForMore(): Promise<void> {
    if (this.isClaiming) return
    const { pageName } = this
    this.isClaiming = true
    const coins = await claimAgain(pageName)
    this.isClaiming = false
    if (coins) AppEmbedModule.instance.showReciveRewardsComp([coins], { fromScene: pageName })
  }
}
