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

/** What an order is for, and how its buyer hears of it when it comes after he has stopped waiting. */
export interface Goods {
  name: string
  /** Empty where only the answer says what he gets. */
  rewards: RewardRecord[]
  /** What has come, where nothing but his coins tells: so many came with it, or nobody has seen how many. */
  describe?(rewards: RewardRecord[], coins?: number): RewardRecord[]
  fromScene?: string
  silent?: boolean
  onLate?(): void
  /** Buys the others, where a payment has brought one of several and is known to be made. Gives what he has then. */
  complete?(isPaid: boolean): Promise<RewardRecord[]>
}

/** Milliseconds. So long the player waits while the app finds out. */
const PATIENCE = 2500

function tell({ name, fromScene = '商城', silent, onLate }: Goods, rewards: RewardRecord[]): void {
  if (silent) return
  // A window over his cards could cost him a turn.
  if (rewards.length > 0 && !logic.gameRunning) AppEmbedModule.instance.showReciveRewardsComp(rewards, { fromScene })
  else toast(`${name}已到账`)
  onLate?.()
}

/** Of orders that wait for the lobby. */
const promised = new WeakSet<object>()

/** The order has the goods as its option. */
export const tellWhenSold = (goods: Goods) => void promised.add(goods)

mvc.on(
  EVT.MallExchangeSuc,
  ({ options, res }) => {
    if (!options || !promised.delete(options)) return
    const goods = options as Goods
    const granted = [res?.givepkg_items, res?.aristocrat_extra_pkg_infos]
    // An answer that was lost says nothing.
    tell(goods, res ? granted.flatMap((items) => Utils.mGivePkgToRewards(items)) : describe(goods))
    mvc.send(AppEvent.MallDynDataReady)
  },
  promised,
)

const describe = (goods: Goods, coins?: number) => goods.describe?.(goods.rewards, coins) ?? goods.rewards

/**
 * Finds out how an order has ended of which nobody says it, and tells its buyer once when it has come. While a purchase
 * waits for it, that purchase tells him.
 */
export class Delivery {
  /** Hears of each order that has come when no purchase waited for it any more. */
  static onLate: ((late: Delivery) => void) | null = null

  /** Its buyer has the goods, or premium coin in their place. */
  isFound = false
  private onFound = () => {}
  readonly found = new Promise<void>((resolve) => (this.onFound = resolve))
  private readonly buyer = mySelf.UID
  private isWaitedFor = true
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
    this.mall.orders.watch(this.order, (finding) => this.hear(finding))
  }

  /** The purchase has ended without the goods. When they come, the buyer is told here. */
  follow(): void {
    this.isWaitedFor = false
    this.watch()
  }

  /** Takes a few seconds at most. */
  async findOut(): Promise<Finding> {
    this.watch()
    await Promise.race([this.found, pause(PATIENCE)])
    return this.finding
  }

  /** How an order from the balance has ended, also when its answer was lost. */
  async endOf(result: PurchaseResult): Promise<PurchaseResult> {
    if (result.success || result.isRecharge || !isUncertain(result)) return result
    const { end } = await this.findOut()
    if (end === 'come') return { isRecharge: false, success: true, rewards: await this.take() }
    this.follow()
    return result
  }

  /** For who tells the buyer that it has come. Gives what he has got, where the order alone doesn't say it. */
  async take(): Promise<RewardRecord[] | undefined> {
    const { mall, order, goods } = this
    mall.orders.unwatch(order)
    await mall.orders.settle(order)
    if (goods.complete) return goods.complete(this.finding.isPaid)
    if (!goods.describe) return undefined
    await lobbyIsHeard()
    return describe(goods, this.finding.coins)
  }

  wordsOfZb(): string {
    this.hasToldOfZb = true
    return `${this.order.payment?.zb}Z币已到账，${this.goods.name}尚未购得`
  }

  private async hear({ end }: Finding): Promise<void> {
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
    // Who has left meanwhile is told when he is back.
    if (!this.isBuyerHere) return this.follow()
    tell(goods, rewards)
    // The log may have told of it before the counters have.
    if (order.mallId) await mall.askCounters([order.mallId])
    mvc.send(AppEvent.MallDynDataReady)
  }
}

/** A line may have died unnoticed while the player paid. When the lobby answers, all that it said before has come. */
async function lobbyIsHeard(): Promise<void> {
  if (!isNetworkReady()) return
  const heard = new Promise((resolve) => mvc.once(EVT.SyncSystemTime, resolve))
  plazaCtrl.querySystemTime()
  await Promise.race([heard, pause(PATIENCE)])
}
