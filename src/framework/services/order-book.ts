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

/**
 * When something happens that may concern an order (see `hearNews`), the app waits for this many milliseconds before it
 * requests the sales log and the payment list. Several events often come together, and one request is enough for all of
 * them.
 */
const AFTER_NEWS = 300
/**
 * Milliseconds between two requests for the sales log and the payment list, just after something has happened that may
 * concern an order. If nothing more happens, the requests become rarer.
 */
const EVERY = 1000
/**
 * If the goods of a watched order don't come for long, the app gives up and removes the order. But the order stays for
 * this many milliseconds after the last call of `hearNews`, because the buyer may only just have logged in again.
 */
const FRESH = 30000

const balances = () => ({ zb: theMyself.getGold(), coins: theMyself.getHpBean() })

/**
 * Keeps the recent orders of all players who have logged in, and finds out whether the goods have come. While an order
 * is watched, this class requests the sales log and the payment list again and again, and judges the player's orders
 * after each answer. Only the result 'come' is final.
 */
export class OrderBook {
  private orders: MallOrder[] = []
  /**
   * The changes of balances, the sales and the payments that the app has seen. The keys are the user ids of the
   * players.
   */
  private readonly evidence = new Map<string, Evidence>()
  private readonly watchers = new Map<MallOrder, (finding: Finding) => void>()
  /** When `hearNews` was last called, in milliseconds of `clock`. */
  private newsAt = 0
  private timer = 0

  constructor(private readonly mall: MallService) {
    mvc.on(EVT.UpdatePlazaUser, () => this.noteBalances(false) && this.hearNews(), this)
    mvc.on(EVT.PlazaUserCreate, () => this.noteBalances(true), this)
    for (const news of [EVT.PlazaInited, BRIDGE_EVENT_PLATFORM_ON_SHOW] as const)
      mvc.on(news, () => this.hearNews(), this)
  }

  /**
   * Adds the order, and removes old orders. Also notes the balances and the item's counters as they are before the
   * sale. So call `enter` before the mall can carry out the order.
   */
  enter(order: MallOrder): void {
    if (this.orders.includes(order)) return
    this.orders = [...this.orders.filter((each) => this.isKept(each)), order]
    for (const player of this.evidence.keys())
      if (!this.orders.some(({ userId }) => userId === player)) this.evidence.delete(player)
    if (!this.evidence.has(order.userId)) this.evidence.set(order.userId, new Evidence(balances(), clock.now()))
    order.stock = this.mall.stockOf(order.mallId)
  }

  /**
   * Whether `enter` keeps the order when it removes old orders. While one order of a player is watched, all his orders
   * stay: without the others, `judge` would take their sales for sales of the watched order.
   */
  private isKept({ userId, since, cameAt, isParked }: MallOrder): boolean {
    const isLookedFor = [...this.watchers.keys()].some((each) => each.userId === userId)
    const isWaiting = isParked && cameAt === undefined
    return isLookedFor || isWaiting || clock.now() - (cameAt ?? since) < LOG_LAG
  }

  drop(order: MallOrder): void {
    this.orders = this.orders.filter((each) => each !== order)
    this.watchers.delete(order)
  }

  /**
   * Sends an order that is paid from the balance. If the mall refuses the order, removes the order, unless it is
   * parked. If the answer leaves open whether the mall carries out the order, keeps the order, which can then be
   * watched.
   */
  async send(order: MallOrder): Promise<Reply> {
    order.sentAt = clock.now()
    if (!order.isParked) order.since = order.sentAt
    this.enter(order)
    const reply = await sendOrder(order)
    if (reply.code === M_ERR_NONE) await this.settle(order)
    else if (!order.isParked && !isUncertain(reply)) this.drop(order)
    return reply
  }

  /**
   * Notes that the goods of the order have come. Resolves when the item's counters (how often the player may still buy
   * the item) contain the sale.
   */
  async settle(order: MallOrder): Promise<void> {
    if (order.cameAt === undefined) {
      this.enter(order)
      order.cameAt = clock.now()
      order.counted = isOwn(order) ? this.mall.countSale(order) : undefined
    }
    await order.counted
  }

  /** Calls `onFinding` with the finding after each answer of the servers, until `unwatch` is called. */
  watch(order: MallOrder, onFinding: (finding: Finding) => void): void {
    this.enter(order)
    this.watchers.set(order, onFinding)
    this.hearNews(0)
  }

  unwatch(order: MallOrder): void {
    this.watchers.delete(order)
  }

  /** What is known of the order now. `end` is 'unknown' while the app isn't connected to the lobby. */
  findingOf(order: MallOrder): Finding {
    return this.judge().get(order) ?? { end: 'unknown', isPaid: false }
  }

  /**
   * Whether an order for this item from the balance has just cost its price, and the app doesn't know yet that the goods
   * have come.
   */
  hasCharged(mallId: number): boolean {
    const findings = [...this.judge()]
    return findings.some(([order, { end, isCharged }]) => order.mallId === mallId && isCharged && end === 'unknown')
  }

  /** Reads the sales log of the player who is logged in. Gives whether that succeeded. */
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

  /**
   * While an order is watched, requests the sales log and the payment list soon, and then often for a while. Called
   * when something has happened that may concern an order: the player's premium coin has changed, he has logged in to
   * the lobby or come back to the app, or a new order is watched.
   */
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
    // Don't read the lists for players who aren't logged in. When such a player logs in, `hearNews` begins to read them
    // again.
    if (watched.length === 0) return
    this.lookIn(Math.max(EVERY, (clock.now() - this.newsAt) / 4))
    const looks = [
      watched.some(({ payment }) => payment) && this.readList(),
      watched.some(({ mallId }) => mallId > 0) && this.readLog(),
    ]
    for (const look of looks) if (look) look.then(() => this.review(true))
    Promise.all(looks).then(() => this.review())
  }

  /**
   * Judges the orders of the player who is logged in. Gives an empty map while the app isn't connected to the lobby,
   * because the player's balances aren't known in that time.
   */
  private judge(): Map<MallOrder, Finding> {
    const evidence = this.evidence.get(quillo.userid)
    if (!evidence || !isNetworkReady()) return new Map()
    return judge(this.orders.filter(isOwn), evidence, clock.now())
  }

  /**
   * Judges the orders and passes each watched order's finding to its watcher. Removes a watched order if its goods
   * haven't come for too long.
   *
   * `isEarly`: only the sales log or only the payment list has arrived. A payment that isn't known to be made then waits
   * for the other: the list may call it paid, and only then are the other pieces of an order bought.
   */
  private async review(isEarly = false): Promise<void> {
    const findings = this.judge()
    for (const [order, onFinding] of [...this.watchers]) {
      const finding = findings.get(order)
      if (!finding || (isEarly && order.payment && !finding.isPaid)) continue
      const isOld = clock.now() - order.since > (order.payment ? HOUR : LOG_LAG)
      if (finding.end === 'come') await this.settle(order)
      else if (isOld && clock.now() - this.newsAt > FRESH) this.drop(order)
      // Call the watcher only if the watch hasn't ended during `settle`.
      if (this.watchers.get(order) === onFinding) onFinding(finding)
    }
  }
}
