import { EVT } from '../../framework/core/evt'
import { pause } from '../../framework/core/in-time'
import { isNetworkReady } from '../../framework/core/server-time'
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
  /** The same for all orders of one player for one thing. */
  key: string
  /** 0 for premium coin alone. */
  mallId: number
  name: string
  /** Empty where only the answer says what he gets. */
  rewards: RewardRecord[]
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

/** By their goods' key. They outlast a logout and wait for their buyer. */
const awaited = new Map<string, Delivery>()

const NEWS = [BRIDGE_EVENT_PLATFORM_ON_SHOW, EVT.PlazaInited, EVT.UpdatePlazaUser, EVT.UpdateUserItem] as const
for (const news of NEWS) mvc.on(news, lookSoon, awaited)

function lookSoon(): void {
  for (const delivery of awaited.values()) delivery.lookIn(AFTER_NEWS)
}

function tell({ name, fromScene = '商城', silent, onLate }: Goods, rewards: RewardRecord[]): void {
  if (silent) return
  // A window over his cards could cost him a turn.
  if (rewards.length > 0 && !logic.gameRunning) AppEmbedModule.instance.showReciveRewardsComp(rewards, { fromScene })
  else toast(`${name}已到账`)
  onLate?.()
}

/** For an order that waits for the lobby, and has the goods as its option. */
export function tellWhenSold(goods: Goods): void {
  mvc.on(
    EVT.MallExchangeSuc,
    ({ options, res }) => {
      if (options !== goods) return
      mvc.offAll(goods)
      const granted = [res?.givepkg_items, res?.aristocrat_extra_pkg_infos]
      tell(
        goods,
        granted.flatMap((items) => Utils.mGivePkgToRewards(items)),
      )
      mvc.send(AppEvent.MallDynDataReady)
    },
    goods,
  )
}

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
  private isMoneySeen = false
  private hasToldOfZb = false
  private zbCount = 0
  private watchedSince = 0
  private timer = 0

  /** Before the order is sent. */
  private constructor(
    private readonly mall: MallService,
    private goods: Goods,
    private readonly earlier?: Delivery,
  ) {
    this.traces = new OrderTraces(mall, goods.mallId, goods.rewards)
  }

  /** Its sale would pass for that of an earlier order, which is looked for again only when this one is refused. */
  static fromBalance(mall: MallService, goods: Goods): Delivery {
    const earlier = awaited.get(goods.key)
    earlier?.end()
    return new Delivery(mall, goods, earlier)
  }

  /** Perhaps because the earlier order was carried out. */
  refused(): void {
    this.earlier?.watch()
  }

  /** A second try at what may be paid already ends as soon as either has come. */
  static byPayment(mall: MallService, goods: Goods): Delivery {
    const earlier = awaited.get(goods.key)
    if (!earlier || earlier.isMoneySeen) return Delivery.fromBalance(mall, goods)
    earlier.goods = goods
    return earlier
  }

  get isBuyerHere(): boolean {
    return this.traces.isBuyerHere
  }

  /** For an order of what has just been sold: that sale isn't its own. */
  noteSales(): Promise<void> {
    return this.traces.noteSales()
  }

  /** A success means that the goods are there, or that the payment says so and nothing shows otherwise. */
  async pay(zbCount: number, pay: (witness: PayWitness) => Promise<PurchaseResult>): Promise<PurchaseResult> {
    const { traces } = this
    this.zbCount = zbCount
    this.isWaitedFor = true
    traces.beginPayment(zbCount)
    const result = await pay(this)
    this.isPaid ||= result.success
    if (this.isPaid) await withWaiting(this.findOut())
    traces.endPayment()
    this.isWaitedFor = false

    const { finding } = this
    if (this.isBuyerHere && (finding === 'delivered' || (result.success && finding === 'unknown'))) {
      this.end()
      return { isRecharge: true, success: true }
    }
    if (!traces.isOpen) return result
    this.watch()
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
    awaited.set(this.goods.key, this)
    this.watchedSince = clock.now()
    this.lookIn(0)
  }

  lookIn(ms: number): void {
    clock.clearTimeout(this.timer)
    this.timer = clock.setTimeout(() => this.look(), ms)
  }

  private async look(): Promise<void> {
    const age = clock.now() - this.watchedSince
    // It doesn't lapse while its buyer is away: his login is news.
    if (!this.isBuyerHere) return
    this.lookIn(Math.max(EVERY, Math.round(age / 4)))
    const before = this.finding
    if (before !== 'delivered') this.note(await this.traces.read())
    if (awaited.get(this.goods.key) !== this || this.isWaitedFor) return
    if (!this.isBuyerHere || !isNetworkReady()) return

    if (this.finding === 'delivered') {
      this.end()
      const rewards = await (this.goods.complete?.() ?? this.goods.rewards)
      if (!this.isBuyerHere) return
      tell(this.goods, rewards)
      // The log may have told of it before the counters have.
      if (this.goods.mallId) await this.mall.askCounters([this.goods.mallId])
      mvc.send(AppEvent.MallDynDataReady)
    } else if (this.finding === 'paid' && !this.hasToldOfZb) {
      // The sale usually follows the money within a moment.
      if (before !== 'paid') this.watchedSince = clock.now()
      if (clock.now() - this.watchedSince >= PATIENCE) toast(this.wordsOfZb())
      else this.lookIn(EVERY)
    } else if (age > (this.zbCount ? PAYMENT_LAPSES : ANSWER_LAPSES)) this.end()
  }

  /** Looks may overtake each other. */
  private note(finding: Finding): void {
    if (this.finding === 'delivered') return
    this.finding = finding
    if (finding !== 'paid' && finding !== 'delivered') return
    this.isPaid = true
    this.isMoneySeen = true
    this.onPaid()
    if (finding === 'delivered') this.onDelivered()
  }

  private wordsOfZb(): string {
    this.hasToldOfZb = true
    return `${this.zbCount}Z币已到账，${this.goods.name}尚未购得`
  }

  private end(): void {
    clock.clearTimeout(this.timer)
    if (awaited.get(this.goods.key) === this) awaited.delete(this.goods.key)
  }
}
