import { mvc } from '../../net/core/mvc'
import { theMyself } from '../../net/lobby/model/plaza-user'
import { clock } from '../../platform/base/clock'
import { BRIDGE_EVENT_PLATFORM_ON_SHOW } from '../../sdk/core/bridge-events'
import { quillo, type Reply } from '../../sdk/http'
import { HOUR } from '../../sdk/http/calendar'
import { M_ERR_NONE } from '../core/define'
import { EVT } from '../core/evt'
import { isNetworkReady } from '../core/server-time'
import { Evidence, LOG_LAG } from './evidence'
import { type Finding, judge } from './judge'
import { isOwn, isUncertain, type MallOrder, readPaymentList, readSalesLog, sendOrder } from './mall-order'
import type { MallService } from './mall-service'

/** Milliseconds from news to the first look, since news come in bursts. */
const AFTER_NEWS = 300
/** The next looks are so far apart, and later ones by a quarter of the time since the news. */
const EVERY = 1000
/** For so long after news even an old order is looked for: its buyer may have been away. */
const FRESH = 30000

const balances = () => ({ zb: theMyself.getGold(), coins: theMyself.getHpBean() })

/**
 * The orders of late. For those that somebody watches it asks sales log and payment list, and has all of them judged
 * after each answer. It writes down only that an order has come: whatever else was found may change at the next look.
 * Orders outlast a logout and wait for their buyer.
 */
export class OrderBook {
  private orders: MallOrder[] = []
  private readonly evidence = new Map<string, Evidence>()
  private readonly watchers = new Map<MallOrder, (finding: Finding) => void>()
  private newsAt = 0
  private timer = 0

  constructor(private readonly mall: MallService) {
    mvc.on(EVT.UpdatePlazaUser, () => this.noteBalances(false) && this.hearNews(), this)
    mvc.on(EVT.PlazaUserCreate, () => this.noteBalances(true), this)
    for (const news of [EVT.PlazaInited, BRIDGE_EVENT_PLATFORM_ON_SHOW] as const)
      mvc.on(news, () => this.hearNews(), this)
  }

  /** Has to happen before the mall can sell what was ordered. */
  enter(order: MallOrder): void {
    if (this.orders.includes(order)) return
    this.orders = [...this.orders.filter((each) => this.isKept(each)), order]
    for (const player of this.evidence.keys())
      if (!this.orders.some(({ userId }) => userId === player)) this.evidence.delete(player)
    if (!this.evidence.has(order.userId)) this.evidence.set(order.userId, new Evidence(balances(), clock.now()))
    order.stock = this.mall.stockOf(order.mallId)
  }

  /** While any order is watched, the others stay: or else their sales would pass for its own. */
  private isKept({ userId, since, cameAt = since, isParked }: MallOrder): boolean {
    const isLookedFor = [...this.watchers.keys()].some((each) => each.userId === userId)
    return isLookedFor || isParked || clock.now() - cameAt < LOG_LAG
  }

  drop(order: MallOrder): void {
    this.orders = this.orders.filter((each) => each !== order)
    this.watchers.delete(order)
  }

  async send(order: MallOrder): Promise<Reply> {
    if (!order.isParked) order.since = clock.now()
    this.enter(order)
    const reply = await sendOrder(order)
    if (reply.code === M_ERR_NONE) await this.settle(order)
    else if (!order.isParked && !isUncertain(reply)) this.drop(order)
    return reply
  }

  /** The order has come. Ends when the counters know of the sale. */
  async settle(order: MallOrder): Promise<void> {
    if (order.cameAt === undefined) {
      this.enter(order)
      order.cameAt = clock.now()
      order.counted = isOwn(order) ? this.mall.countSale(order) : undefined
    }
    await order.counted
  }

  /** `hear` is called after each look, until the order is unwatched. */
  watch(order: MallOrder, hear: (finding: Finding) => void): void {
    this.enter(order)
    this.watchers.set(order, hear)
    this.hearNews(0)
  }

  unwatch(order: MallOrder): void {
    this.watchers.delete(order)
  }

  findingOf(order: MallOrder): Finding {
    return this.judge().get(order) ?? { end: 'unknown', isPaid: false }
  }

  /** Whether the sales log could be read. */
  async readLog(mallInstId?: number): Promise<boolean> {
    const [player, askedAt] = [quillo.userid, clock.now()]
    const sales = await readSalesLog(mallInstId)
    if (sales) this.evidence.get(player)?.noteLog(sales, askedAt, clock.now())
    return !!sales
  }

  private async readList(): Promise<void> {
    const [player, askedAt] = [quillo.userid, clock.now()]
    const list = await readPaymentList()
    if (list) this.evidence.get(player)?.noteList(list, askedAt, clock.now())
  }

  private noteBalances(isAfterGap: boolean): boolean {
    return !!this.evidence.get(quillo.userid)?.noteBalances(balances(), clock.now(), isAfterGap)
  }

  private hearNews(wait = AFTER_NEWS): void {
    this.newsAt = clock.now()
    this.lookIn(wait)
  }

  private lookIn(ms: number): void {
    clock.clearTimeout(this.timer)
    this.timer = clock.setTimeout(() => this.look(), ms)
  }

  private async look(): Promise<void> {
    const watched = [...this.watchers.keys()].filter(isOwn)
    // The login of another order's buyer is news, and begins the looks anew.
    if (watched.length === 0) return
    this.lookIn(Math.max(EVERY, (clock.now() - this.newsAt) / 4))
    const looks = [
      watched.some(({ mallId }) => mallId > 0) && this.readLog(),
      watched.some(({ payment }) => payment) && this.readList(),
    ]
    for (const look of looks) if (look) look.then(() => this.review())
  }

  /** While the lobby is away nobody knows the balances, and nothing is concluded. */
  private judge(): Map<MallOrder, Finding> {
    const evidence = this.evidence.get(quillo.userid)
    if (!evidence || !isNetworkReady()) return new Map()
    return judge(this.orders.filter(isOwn), evidence, clock.now())
  }

  private async review(): Promise<void> {
    const findings = this.judge()
    for (const [order, hear] of [...this.watchers]) {
      const finding = findings.get(order)
      if (!finding) continue
      const isOld = clock.now() - order.since > (order.payment ? HOUR : LOG_LAG)
      if (finding.end === 'come') await this.settle(order)
      else if (isOld && clock.now() - this.newsAt > FRESH) this.drop(order)
      // An overlapping look may have ended the watch.
      if (this.watchers.get(order) === hear) hear(finding)
    }
  }
}
