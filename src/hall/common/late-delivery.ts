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
import { AppEvent } from '../../shell/common/app-event'
import { Utils } from '../../shell/common/utils'

/** What an order brings, and how the player is told if that comes after his purchase has ended. */
export interface Goods {
  name: string
  /**
   * What the player is shown when the goods have come. Empty if only the mall's answer lists it: he reads `name` then.
   */
  rewards: RewardRecord[]
  /**
   * Corrects `rewards` when there is no answer that lists what has come. `coins`: how many coins were seen to come with
   * the goods; missing when that wasn't seen.
   */
  describe?(rewards: RewardRecord[], coins?: number): RewardRecord[]
  fromScene?: string
  /** The player isn't told, and `onLate` isn't called. */
  silent?: boolean
  /** Called after the player has been told. */
  onLate?(): void
  /**
   * Only for an order of several that is paid with money: the payment buys one, and this orders the others if `isPaid`,
   * that is if the payment is known to be made. Gives all that the player has got.
   */
  complete?(isPaid: boolean): Promise<RewardRecord[]>
}

/** The player waits at most so many milliseconds while the app finds out how his order has ended. */
const PATIENCE = 2500

/** Tells the player of goods that have come late. */
function tell({ name, fromScene = '商城', silent, onLate }: Goods, rewards: RewardRecord[]): void {
  if (silent) return
  // During a hand a toast is enough: a window over his cards could cost the player a turn.
  if (rewards.length > 0 && !logic.gameRunning) AppEmbedModule.instance.showReciveRewardsComp(rewards, { fromScene })
  else toast(`${name}已到账`)
  onLate?.()
}

/** The goods of parked orders whose buyer will be told when they are sold. */
const promised = new WeakSet<object>()

/** Tells the player when his parked order has been sold. `goods` must be the `option` of that order. */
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
 * Follows an order whose end isn't known, and tells its buyer once when the goods have come. As long as `buyMallItem`
 * or the payment window still waits for the order, they tell him; after `follow`, the delivery does.
 */
export class Delivery {
  /** Called when the goods of an order come after its purchase has ended. `PayWindow` sets it while it is open. */
  static onLate: ((late: Delivery) => void) | null = null

  /** Whether the buyer has the goods, or the payment's premium coin in their place. */
  isFound = false
  private onFound = () => {}
  /** Resolves when `isFound` becomes true. */
  readonly found = new Promise<void>((resolve) => (this.onFound = resolve))
  private readonly buyer = mySelf.UID
  /** The purchase still waits for the order, and will tell the player itself. */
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

  /** Call this when the purchase has ended without the goods: from then on the delivery tells the buyer of them. */
  follow(): void {
    this.isWaitedFor = false
    this.watch()
  }

  /** Waits until the goods have come, but no longer than `PATIENCE`, and gives what is known then. */
  async findOut(): Promise<Finding> {
    this.watch()
    await Promise.race([this.found, pause(PATIENCE)])
    return this.finding
  }

  /**
   * How an order from the balance has ended. If `result` leaves that open, the servers' lists are read for a few
   * seconds; if they don't show the sale either, `result` stays and the order is followed.
   */
  async endOf(result: PurchaseResult): Promise<PurchaseResult> {
    if (result.success || result.isRecharge || !isUncertain(result)) return result
    const { end } = await this.findOut()
    if (end === 'come') return { isRecharge: false, success: true, rewards: await this.take() }
    this.follow()
    return result
  }

  /**
   * To be called when the goods have come, by the one who tells the buyer. Gives what he has got, or undefined if that
   * is what `goods.rewards` say.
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

  private async reactTo({ end }: Finding): Promise<void> {
    if (end === 'come' || end === 'unsold') {
      this.isFound = true
      this.onFound()
    }
    if (this.isWaitedFor || !this.isBuyerHere) return
    if (end === 'unsold' && !this.hasToldOfZb) toast(this.wordsOfZb())
    if (end !== 'come') return
    Delivery.onLate?.(this)
    const { mall, order, goods } = this
    const rewards = (await this.take()) ?? goods.rewards
    // If the buyer has logged out meanwhile, he is told after his next login.
    if (!this.isBuyerHere) return this.follow()
    tell(goods, rewards)
    // The counters on this device may not contain the sale yet, and open windows show them.
    if (order.mallId) await mall.askCounters([order.mallId])
    mvc.send(AppEvent.MallDynDataReady)
  }
}

/**
 * Asks the lobby for the time and waits for the answer. When that is there, everything that the lobby has sent before,
 * such as new balances, has come too. The connection may have died unnoticed while the player paid, so the wait is
 * short.
 */
async function lobbyIsHeard(): Promise<void> {
  if (!isNetworkReady()) return
  const heard = new Promise((resolve) => mvc.once(EVT.SyncSystemTime, resolve))
  plazaCtrl.querySystemTime()
  await Promise.race([heard, pause(PATIENCE)])
}
