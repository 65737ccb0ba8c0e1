import { EVT } from '../../framework/core/evt'
import { pause } from '../../framework/core/in-time'
import { isNetworkReady } from '../../framework/core/server-time'
import { mySelf } from '../../framework/managers/my-self'
import { isOwn, isUncertain, type MallOrder, OrderState } from '../../framework/services/mall-order'
import type { MallService, PurchaseResult } from '../../framework/services/mall-service'
import { plazaCtrl } from '../../framework/session/plaza-ctrl'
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
import { MallUtils } from '../../shell/common/mall-utils'
import { Utils } from '../../shell/common/utils'

/** What an order is for, and how its buyer hears of it when it comes after he has stopped waiting. */
export interface Goods {
  name: string
  /** Empty where only the answer says what he gets. */
  rewards: RewardRecord[]
  /** What they turn out to be, where that is known only when they have come: his coins have grown by so many. */
  describe?(rewards: RewardRecord[], coins: number): RewardRecord[]
  fromScene?: string
  silent?: boolean
  onLate?(): void
  /** Buys the others, where a payment has brought one of several. Gives what he has then. */
  complete?(payment: MallOrder): Promise<RewardRecord[]>
}

/** Milliseconds. So long the player waits while the app finds out. */
const PATIENCE = 2500
/** The first looks are so far apart; later ones by a quarter of the time that has passed. */
const EVERY = 1000
/** News come in bursts. */
const AFTER_NEWS = 300
/** So long an order whose answer was lost, and a payment, are looked for. The log of sales may be late. */
const ANSWER_LAPSES = 90000
const PAYMENT_LAPSES = HOUR

/** They outlast a logout and wait for their buyer. */
const awaited = new Set<Delivery>()
/** The one that the player is asked to pay. */
let asked: Delivery | null = null

const NEWS = [BRIDGE_EVENT_PLATFORM_ON_SHOW, EVT.PlazaInited, EVT.UpdatePlazaUser, EVT.UpdateUserItem] as const
for (const news of NEWS) mvc.on(news, () => awaited.forEach((each) => void each.lookIn(AFTER_NEWS)), awaited)

function tell({ name, fromScene = '商城', silent, onLate }: Goods, rewards: RewardRecord[]): void {
  if (silent) return
  // A window over his cards could cost him a turn.
  if (rewards.length > 0 && !logic.gameRunning) AppEmbedModule.instance.showReciveRewardsComp(rewards, { fromScene })
  else toast(`${name}已到账`)
  onLate?.()
}

const described = ({ rewards, describe }: Goods, coins = 0): RewardRecord[] => describe?.(rewards, coins) ?? rewards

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
 * The one answer to an order of which nobody says how it has ended: find out what can be seen of it, say only that, and
 * tell the player once when it has come. While he waits, the purchase itself ends as paid; later he is told here.
 */
export class Delivery implements PayWitness {
  private readonly buyer = mySelf.UID
  /** 'paid': the premium coin has come, but not the item that it was for. */
  private finding?: 'delivered' | 'paid'
  private onPaid = () => {}
  private onDelivered = () => {}
  readonly paid = new Promise<void>((resolve) => (this.onPaid = resolve))
  private readonly delivered = new Promise<void>((resolve) => (this.onDelivered = resolve))
  /** A purchase waits for it, and will tell the player. */
  private isWaitedFor = false
  /** The same has come by an earlier payment, and he has been told. */
  private isNeedless = false
  private hasToldOfZb = false
  private watchedSince = 0
  private timer = 0
  /** At the last look. */
  private held = { zb: mySelf.zb, coins: mySelf.happybean }
  /** The operator's list is worth two looks after a change of the balance: it may be late. */
  private looksAtList = 0

  /** Before the order is sent. A payment brings so much premium coin. */
  constructor(
    private readonly mall: MallService,
    private readonly order: MallOrder,
    private readonly goods: Goods,
    private readonly zbCount = 0,
  ) {}

  private get isBuyerHere(): boolean {
    return mySelf.UID === this.buyer && isOwn(this.order)
  }

  /** A success means that the goods are there, or that the payment says so and the operator's list agrees. */
  async pay(pay: (witness: PayWitness) => Promise<PurchaseResult>): Promise<PurchaseResult> {
    const { order } = this
    const { orders } = this.mall
    this.isWaitedFor = true
    asked = this
    if (order.mallId) orders.noteSales(order)
    const result = await pay(this)
    if (asked === this) asked = null
    const isSaid = result.success && !this.isNeedless
    if (isSaid) orders.enter(order, OrderState.Paid)
    if (order.state >= OrderState.Paid) await withWaiting(this.findOut())
    // The money has been taken, and isn't in his balance: it has bought the item.
    if (isSaid && !this.finding && order.payment && order.payment !== 'open') this.note('delivered')
    if (isSaid) order.payment = 'made'
    const { finding } = this
    if (finding === 'delivered' && this.isBuyerHere) {
      this.end()
      await orders.settle(order)
      const rewards = this.goods.complete && (await withWaiting(this.goods.complete(order)))
      return { isRecharge: true, success: true, rewards }
    }
    this.isWaitedFor = false
    const isOpen = order.state !== OrderState.Planned
    if (isOpen) this.watch()
    else orders.drop(order)
    if (this.isNeedless) return { isRecharge: true, success: false, handedOver: true }
    if (!isOpen) return result
    const unsettled = (message: string) => ({ isRecharge: true, success: false, message })
    if (finding === 'paid' && this.isSurelyUnsold) return unsettled(this.wordsOfZb())
    if (order.payment === 'made') return unsettled('支付成功，到账可能稍有延迟')
    return result.cancelled && order.payment !== 'open' ? unsettled(UNCONFIRMED) : result
  }

  /** Each payment is an order of its own: it has its own sale, and he is told of each. */
  created(number: unknown): void {
    const { order } = this
    if (order.state !== OrderState.Planned) new Delivery(this.mall, { ...order }, this.goods, this.zbCount).findOut()
    Object.assign(order, { state: OrderState.Planned, payment: undefined, leastZb: mySelf.zb })
    order.paymentNo = number ? String(number) : undefined
    this.mall.orders.enter(order, OrderState.Planned)
    this.mall.orders.notePayment(order)
  }

  expect(): void {
    this.mall.orders.enter(this.order, OrderState.Offered)
  }

  async findOut(): Promise<boolean | undefined> {
    this.expect()
    // A page may ask when he has been told.
    if (this.finding !== 'delivered') this.watch()
    await Promise.race([this.delivered, pause(PATIENCE)])
    return !!this.finding || (this.order.payment === 'open' ? false : undefined)
  }

  /** How an order has ended, also when its answer was lost. What comes after that is told here. */
  async endOf(result: PurchaseResult): Promise<PurchaseResult> {
    if (result.success || result.isRecharge || !isUncertain(result)) return result
    this.isWaitedFor = true
    await this.findOut()
    this.isWaitedFor = false
    if (this.finding !== 'delivered') return result
    this.end()
    return { isRecharge: false, success: true }
  }

  /** Looks at once, then less and less often, and whenever there is news. */
  private watch(): void {
    awaited.add(this)
    this.watchedSince = clock.now()
    this.looksAtList = 2
    this.lookIn(0)
  }

  lookIn(ms: number): void {
    clock.clearTimeout(this.timer)
    this.timer = clock.setTimeout(() => this.look(), ms)
  }

  private async look(): Promise<void> {
    const { goods, order } = this
    const age = clock.now() - this.watchedSince
    // It doesn't lapse while its buyer is away: his login is news.
    if (!this.isBuyerHere) return
    this.lookIn(Math.max(EVERY, Math.round(age / 4)))
    const [before, { coins }] = [this.finding, this.held]
    if (before !== 'delivered') this.note(await this.read())
    if (!awaited.has(this) || this.isWaitedFor) return
    if (!this.isBuyerHere || !isNetworkReady()) return

    if (this.finding === 'delivered') {
      this.end()
      if (asked?.isLike(this)) asked.forgo()
      const rewards = (await goods.complete?.(order)) ?? described(goods, mySelf.happybean - coins)
      if (!this.isBuyerHere) return
      tell(goods, rewards)
      // The log may have told of it before the counters have.
      if (order.mallId) await this.mall.askCounters([order.mallId])
      mvc.send(AppEvent.MallDynDataReady)
    } else if (this.finding === 'paid' && !this.hasToldOfZb) {
      if (before !== 'paid') this.watch()
      else if (age >= (this.isSurelyUnsold ? PATIENCE : ANSWER_LAPSES)) toast(this.wordsOfZb())
    } else if (age > (this.zbCount ? PAYMENT_LAPSES : ANSWER_LAPSES)) {
      this.end()
      this.mall.orders.drop(order)
    }
  }

  /** An item shows in the book of orders, a payment in the operator's list, and its premium coin in the balance. */
  private async read(): Promise<Delivery['finding']> {
    const { order } = this
    const { orders } = this.mall
    const { zb, happybean: coins } = mySelf
    if (zb !== this.held.zb) this.looksAtList = 2
    this.held = { zb, coins }
    if (order.mallId && (await orders.hasCome(order))) return 'delivered'
    if (order.paymentNo && this.looksAtList-- > 0) await orders.askPayments(order)
    if (!this.isBuyerHere || !isNetworkReady() || mySelf.zb - order.leastZb < this.zbCount) return undefined
    if (order.state !== OrderState.Paid && order.payment !== 'changed') return undefined
    return order.mallId ? 'paid' : 'delivered'
  }

  /** The counters know of a sale at once, the log may be late. */
  private get isSurelyUnsold(): boolean {
    return !!MallUtils.getMallPrototypeBuilt(this.order.mallId)?.isCounted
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
  private note(finding: Delivery['finding']): void {
    if (this.finding === 'delivered') return
    this.finding = finding
    if (finding) this.onPaid()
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

/** A line may have died unnoticed while the player paid. When the lobby answers, all that it said before has come. */
export async function lobbyIsHeard(): Promise<void> {
  if (!isNetworkReady()) return
  const heard = new Promise((resolve) => mvc.once(EVT.SyncSystemTime, resolve))
  plazaCtrl.querySystemTime()
  await Promise.race([heard, pause(PATIENCE)])
}
