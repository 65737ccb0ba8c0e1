import { EVT } from '../../framework/core/evt'
import { pause } from '../../framework/core/in-time'
import { isNetworkReady } from '../../framework/core/server-time'
import { type MallOrder, OrderState } from '../../framework/services/mall-order'
import type { MallService, PurchaseResult } from '../../framework/services/mall-service'
import { logic } from '../../framework/states/logic'
import { AppEmbedModule, type RewardRecord } from '../../framework/ui/app-embed-module'
import { toast, withWaiting } from '../../framework/ui/tell'
import { mvc } from '../../net/core/mvc'
import { clock } from '../../platform/base/clock'
import { BRIDGE_EVENT_PLATFORM_ON_SHOW } from '../../sdk/core/bridge-events'
import type { PayWitness } from '../../sdk/core/sdk-types'
import { HOUR } from '../../sdk/http/calendar'
import { UNCONFIRMED } from '../../sdk/pay/pay-error'
import { AppEvent } from '../../shell/common/app-event'
import { Utils } from '../../shell/common/utils'
import { type Finding, OrderTraces } from './order-traces'

/** What an order is for, and how its buyer hears of it when it comes after he has stopped waiting. */
export interface Goods {
  name: string
  /** Empty where only the answer says what he gets. */
  rewards: RewardRecord[]
  /** What they turn out to be, where that is known only when they have come. */
  describe?(rewards: RewardRecord[]): RewardRecord[]
  fromScene?: string
  silent?: boolean
  onLate?(): void
  /** Buys the others, where a payment has brought one of several. Gives what he has then. */
  complete?(): Promise<RewardRecord[]>
}

/** Milliseconds. So long the player waits while the app finds out. */
const PATIENCE = 2500
/** The first looks are so far apart; later ones by a quarter of the time that has passed. */
const EVERY = 1000
/** News come in bursts. */
const AFTER_NEWS = 300
/** So long an order whose answer was lost, and a payment, are looked for. */
const ANSWER_LAPSES = 60000
const PAYMENT_LAPSES = HOUR

/** They outlast a logout and wait for their buyer. */
const awaited = new Set<Delivery>()
/** The one that the player is asked to pay. */
let asked: Delivery | null = null

const NEWS = [BRIDGE_EVENT_PLATFORM_ON_SHOW, EVT.PlazaInited, EVT.UpdatePlazaUser, EVT.UpdateUserItem] as const
for (const news of NEWS) mvc.on(news, lookSoon, awaited)

function lookSoon(): void {
  for (const delivery of awaited) delivery.lookIn(AFTER_NEWS)
}

function tell({ name, fromScene = '商城', silent, onLate }: Goods, rewards: RewardRecord[]): void {
  if (silent) return
  // A window over his cards could cost him a turn.
  if (rewards.length > 0 && !logic.gameRunning) AppEmbedModule.instance.showReciveRewardsComp(rewards, { fromScene })
  else toast(`${name}已到账`)
  onLate?.()
}

const described = ({ rewards, describe }: Goods): RewardRecord[] => describe?.(rewards) ?? rewards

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
    tell(goods, res ? granted.flatMap((items) => Utils.mGivePkgToRewards(items)) : described(goods))
    mvc.send(AppEvent.MallDynDataReady)
  },
  promised,
)

/**
 * The one answer to an order of which nobody says how it has ended: look for its traces, say only what they show,
 * and tell the player once when it has come. While he waits, the purchase itself ends as paid; later he is told here.
 */
export class Delivery implements PayWitness {
  private readonly traces: OrderTraces
  private finding: Finding = 'unknown'
  private onPaid = () => {}
  private onDelivered = () => {}
  readonly paid = new Promise<void>((resolve) => (this.onPaid = resolve))
  private readonly delivered = new Promise<void>((resolve) => (this.onDelivered = resolve))
  /** A purchase waits for it, and will tell the player. */
  private isWaitedFor = false
  /** The payment has said so, or its money has been seen. */
  private isPaid = false
  /** The same has come by an earlier payment, and he has been told. */
  private isNeedless = false
  private hasToldOfZb = false
  private watchedSince = 0
  private timer = 0

  /** Before the order is sent. */
  constructor(
    private readonly mall: MallService,
    private readonly order: MallOrder,
    private readonly goods: Goods,
    private readonly zbCount = 0,
  ) {
    this.traces = new OrderTraces(mall.orders, order, goods.rewards, zbCount)
  }

  /** A success means that the goods are there, or that the payment says so and nothing shows otherwise. */
  async pay(pay: (witness: PayWitness) => Promise<PurchaseResult>): Promise<PurchaseResult> {
    const { traces, order } = this
    const { orders } = this.mall
    this.isWaitedFor = true
    asked = this
    if (order.mallId) orders.noteSales(order)
    const result = await pay(this)
    if (asked === this) asked = null
    this.isPaid ||= result.success && !this.isNeedless
    if (this.isPaid) {
      this.expect()
      orders.enter(order, OrderState.Sent)
      await withWaiting(this.findOut())
    }
    this.isWaitedFor = false

    const { finding } = this
    if (traces.isBuyerHere && (finding === 'delivered' || (this.isPaid && result.success && finding === 'unknown'))) {
      this.end()
      await orders.settle(order)
      return { isRecharge: true, success: true }
    }
    if (traces.isOpen) this.watch()
    if (this.isNeedless) return { isRecharge: true, success: false, handedOver: true }
    if (!traces.isOpen) return result
    const unsettled = (message: string) => ({ isRecharge: true, success: false, message })
    if (finding === 'paid') return unsettled(this.wordsOfZb())
    if (this.isPaid) return unsettled('支付成功，到账可能稍有延迟')
    return result.cancelled && finding === 'unknown' ? unsettled(UNCONFIRMED) : result
  }

  /** What was seen before says nothing of this try. */
  expect(): void {
    this.traces.open()
    if (this.finding === 'nothing') this.finding = 'unknown'
  }

  async findOut(): Promise<boolean | undefined> {
    this.expect()
    await this.comes()
    return this.finding === 'unknown' ? undefined : this.finding !== 'nothing'
  }

  /** Whether it has come while its buyer still waits. It is looked for all the same. */
  async comes(): Promise<boolean> {
    this.watch()
    await Promise.race([this.delivered, pause(PATIENCE)])
    return this.finding === 'delivered'
  }

  /** Looks at once, then less and less often, and whenever there is news. */
  watch(): void {
    awaited.add(this)
    this.watchedSince = clock.now()
    this.lookIn(0)
  }

  lookIn(ms: number): void {
    clock.clearTimeout(this.timer)
    this.timer = clock.setTimeout(() => this.look(), ms)
  }

  private async look(): Promise<void> {
    const { traces, goods, order } = this
    const age = clock.now() - this.watchedSince
    // It doesn't lapse while its buyer is away: his login is news.
    if (!traces.isBuyerHere) return
    this.lookIn(Math.max(EVERY, Math.round(age / 4)))
    const before = this.finding
    if (before !== 'delivered') this.note(await traces.read())
    if (!awaited.has(this) || this.isWaitedFor) return
    if (!traces.isBuyerHere || !isNetworkReady()) return

    if (this.finding === 'delivered') {
      this.end()
      if (asked?.isLike(this)) asked.forgo()
      const rewards = (await goods.complete?.()) ?? described(goods)
      if (!traces.isBuyerHere) return
      tell(goods, rewards)
      // The log may have told of it before the counters have.
      if (order.mallId) await this.mall.askCounters([order.mallId])
      mvc.send(AppEvent.MallDynDataReady)
    } else if (this.finding === 'paid' && !this.hasToldOfZb) {
      // The sale usually follows the money within a moment.
      if (before !== 'paid') this.watchedSince = clock.now()
      if (clock.now() - this.watchedSince >= PATIENCE) toast(this.wordsOfZb())
      else this.lookIn(EVERY)
    } else if (age > (this.zbCount ? PAYMENT_LAPSES : ANSWER_LAPSES)) {
      this.end()
      this.mall.orders.drop(order)
    }
  }

  /** One isn't several. */
  private isLike({ order, goods }: Delivery): boolean {
    const { name, complete } = this.goods
    return this.order.mallId === order.mallId && name === goods.name && !complete === !goods.complete
  }

  /** What was paid a while ago isn't paid again. */
  private forgo(): void {
    this.isNeedless = true
    this.onPaid()
  }

  /** Looks may overtake each other. */
  private note(finding: Finding): void {
    if (this.finding === 'delivered') return
    this.finding = finding
    if (finding !== 'paid' && finding !== 'delivered') return
    this.isPaid = true
    this.mall.orders.enter(this.order, OrderState.Sent)
    this.onPaid()
    if (finding === 'delivered') this.onDelivered()
  }

  private wordsOfZb(): string {
    this.hasToldOfZb = true
    return `${this.zbCount}Z币已到账，${this.goods.name}尚未购得`
  }

  private end(): void {
    clock.clearTimeout(this.timer)
    awaited.delete(this)
  }
}
