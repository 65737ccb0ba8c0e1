import { EVT } from '../../framework/core/evt'
import { pause } from '../../framework/core/in-time'
import { isNetworkReady } from '../../framework/core/server-time'
import { mySelf } from '../../framework/managers/my-self'
import type { Finding } from '../../framework/services/judge'
import { isOwn, isUncertain, type MallOrder } from '../../framework/services/mall-order'
import type { MallService, PurchaseResult } from '../../framework/services/mall-service'
import { plazaCtrl } from '../../framework/session/plaza-ctrl'
import { logic } from '../../framework/states/logic'
import { AppEmbedModule, type RewardRecord } from '../../framework/ui/app-embed-module'
import { toast } from '../../framework/ui/tell'
import { mvc } from '../../net/core/mvc'
import { HOST_EVENT, host } from '../../platform/host/host'
import { AppEvent } from '../../shell/common/app-event'
import { Utils } from '../../shell/common/utils'

/** What an order brings, and how the player is told of the goods if they arrive after his purchase has ended. */
export interface Goods {
  name: string
  /**
   * The rewards that the player is shown when the goods have come. Empty if only the mall's answer lists the rewards.
   * Without that answer the player is only told the `name` of the goods.
   */
  rewards: RewardRecord[]
  /**
   * Corrects `rewards` when no answer of the mall lists what the player has got. `coins` is how many coins he has
   * gained with the goods; undefined if the app couldn't see that.
   */
  describe?(rewards: RewardRecord[], coins?: number): RewardRecord[]
  fromScene?: string
  /** If true, the player isn't told that the goods have come, and `onLate` isn't called. */
  silent?: boolean
  /** Called after the player has been told that the goods have come. */
  onLate?(): void
  /**
   * Only for an order of several pieces that is paid with money. The payment buys one piece, and `complete` orders the
   * others if `isPaid`, which means that the payment is known to be made. Returns the rewards of all pieces.
   */
  complete?(isPaid: boolean): Promise<RewardRecord[]>
}

/** The player waits at most this many milliseconds while the app finds out how his order has ended. */
const PATIENCE = 2500

/**
 * Shows a toast as soon as the player sees the app. While he pays in another tab, a toast would come and go unseen.
 */
function toastInSight(text: string): void {
  const player = mySelf.UID
  if (host.isShown) toast(text)
  else host.once(HOST_EVENT.show, () => mySelf.UID === player && toast(text))
}

/** Tells the player of goods that have come late. */
function tell({ name, fromScene = '商城', silent, onLate }: Goods, rewards: RewardRecord[]): void {
  if (silent) return
  // During a hand a toast is enough: a window over his cards could cost the player a turn.
  if (rewards.length > 0 && !logic.gameRunning) AppEmbedModule.instance.showReciveRewardsComp(rewards, { fromScene })
  else toastInSight(`${name}已到账`)
  onLate?.()
}

/**
 * The goods of orders that wait for the connection to the lobby. The app sends such an order when the connection is
 * back, and tells the player when the order has been sold.
 */
const promised = new WeakSet<object>()

/**
 * Tells the player when an order that waits for the connection to the lobby has been sold. `goods` must be the same
 * object as the order's `option`.
 */
export const tellWhenSold = (goods: Goods) => void promised.add(goods)

mvc.on(
  EVT.MallExchangeSuc,
  ({ options, res }) => {
    if (!options || !promised.delete(options)) return
    const goods = options as Goods
    const granted = [res?.givepkg_items, res?.aristocrat_extra_pkg_infos]
    // Without `res` the mall's answer was lost, so the player is shown what the order promised.
    tell(goods, res ? granted.flatMap((items) => Utils.mGivePkgToRewards(items)) : describe(goods))
    mvc.send(AppEvent.MallDynDataReady)
  },
  promised,
)

const describe = (goods: Goods, coins?: number) => goods.describe?.(goods.rewards, coins) ?? goods.rewards

/**
 * Follows an order while the app doesn't know whether the order has succeeded. At first `buyMallItem` or the payment
 * window waits for the goods and tells the buyer of them. After a call of `follow`, the delivery tells him instead.
 */
export class Delivery {
  /**
   * Called when the goods of an order come after the purchase has ended. The latest `PayWindow` sets this function,
   * because the player may not need to pay any more.
   */
  static onLate: ((late: Delivery) => void) | null = null

  private onPaid = () => {}
  /** Resolves when the payment is known to be made, also if the goods haven't come yet. */
  readonly paid = new Promise<void>((resolve) => (this.onPaid = resolve))
  private onFound = () => {}
  /** Resolves when the buyer has got the goods, or the payment's premium coin instead of the goods. */
  private readonly found = new Promise<void>((resolve) => (this.onFound = resolve))
  private readonly buyer = mySelf.UID
  /**
   * True while `buyMallItem` or the payment window still waits for the order. The delivery then doesn't tell the
   * player.
   */
  private isWaitedFor = true
  /** The player has read that he has got premium coin instead of the goods. */
  private hasToldOfZb = false

  constructor(
    private readonly mall: MallService,
    readonly order: MallOrder,
    readonly goods: Goods,
  ) {}

  /** What is known of the order now. */
  get finding(): Finding {
    return this.mall.orders.findingOf(this.order)
  }

  private get isBuyerHere(): boolean {
    return mySelf.UID === this.buyer && isOwn(this.order)
  }

  watch(): void {
    this.mall.orders.watch(this.order, (finding) => this.reactTo(finding))
  }

  /**
   * Call this when the purchase has ended and the goods haven't come. The delivery then tells the buyer when they come.
   */
  follow(): void {
    this.isWaitedFor = false
    this.watch()
  }

  /**
   * Waits until the goods have come, but at most `PATIENCE` milliseconds. Returns what the app then knows about the
   * order.
   */
  async findOut(): Promise<Finding> {
    // If the goods have already come, the order isn't watched again. The SDK can call this method even then.
    if (this.order.cameAt === undefined) this.watch()
    await Promise.race([this.found, pause(PATIENCE)])
    return this.finding
  }

  /**
   * Finds out how an order has ended that was paid from the player's balance. If `result` is uncertain, the app reads
   * the servers' lists of sales for a few seconds. If these lists don't show the sale either, the method returns
   * `result`, and the delivery goes on following the order.
   */
  async endOf(result: PurchaseResult): Promise<PurchaseResult> {
    if (result.success || result.isRecharge || !isUncertain(result)) return result
    const { end } = await this.findOut()
    if (end === 'come') return { isRecharge: false, success: true, rewards: await this.take() }
    this.follow()
    return result
  }

  /**
   * Call this when the goods have come, before telling the buyer of them. Returns the rewards that the buyer has got,
   * or undefined if `goods.rewards` lists them correctly.
   */
  async take(): Promise<RewardRecord[] | undefined> {
    const { mall, order, goods } = this
    mall.orders.unwatch(order)
    await mall.orders.settle(order)
    if (goods.complete) return goods.complete(this.finding.isPaid)
    if (!goods.describe) return undefined
    await lobbyIsHeard()
    return describe(goods, this.finding.coins)
  }

  /** The message that the payment has brought premium coin, but not the goods. */
  wordsOfZb(): string {
    this.hasToldOfZb = true
    return `${this.order.payment?.zb}Z币已到账，${this.goods.name}尚未购得`
  }

  private async reactTo({ end, isPaid }: Finding): Promise<void> {
    const isFound = end === 'come' || end === 'unsold'
    if (isFound || isPaid) this.onPaid()
    if (isFound) this.onFound()
    if (this.isWaitedFor || !this.isBuyerHere) return
    if (end === 'unsold' && !this.hasToldOfZb) toastInSight(this.wordsOfZb())
    if (end !== 'come') return
    Delivery.onLate?.(this)
    const { mall, order, goods } = this
    const rewards = (await this.take()) ?? goods.rewards
    // If the buyer has logged out meanwhile, the delivery goes on following the order, and tells him after his next
    // login.
    if (!this.isBuyerHere) return this.follow()
    tell(goods, rewards)
    // Fetches the mall's counters, which say how often the player may still buy an item. Open windows show the
    // counters, and the old ones may not contain this sale.
    if (order.mallId) await mall.askCounters([order.mallId])
    mvc.send(AppEvent.MallDynDataReady)
  }
}

/**
 * Asks the lobby for the time and waits for the answer. Everything that the lobby has sent before the answer, such as
 * new balances, has then arrived too. The wait is short, because the connection may have died unnoticed while the
 * player paid.
 */
async function lobbyIsHeard(): Promise<void> {
  if (!isNetworkReady()) return
  const heard = new Promise((resolve) => mvc.once(EVT.SyncSystemTime, resolve))
  plazaCtrl.querySystemTime()
  await Promise.race([heard, pause(PATIENCE)])
}
