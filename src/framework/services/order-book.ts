import { mvc } from '../../net/core/mvc'
import { theMyself } from '../../net/lobby/model/plaza-user'
import { clock } from '../../platform/base/clock'
import { quillo, type Reply } from '../../sdk/http'
import { daysBetween, HOUR } from '../../sdk/http/calendar'
import { M_ERR_NONE } from '../core/define'
import { EVT } from '../core/evt'
import { logger } from '../core/logger'
import { isNetworkReady, serverNow } from '../core/server-time'
import { toast } from '../ui/tell'
import { MallPriceType } from './mall-enums'
import { isOwn, isUncertain, type MallOrder, OrderState, payments, type Sale, salesOf, sendOrder } from './mall-order'
import type { MallService } from './mall-service'

const MAX_ATTEMPTS = 3

/** So long an unanswered request may still have its effect. */
const ANSWER_TIME = 15000
/** The log of sales may be so late. A time that is further off is one of another time zone. */
const LOG_LAG = 600000

/** By the status in the operator's list. What other numbers say is for him to know. */
const STATUS: Record<number, MallOrder['payment']> = { 1: 'made', 4: 'open' }
/** So soon nobody has paid. */
const TOO_SOON = 1000
/** So soon after a payment its own sale takes from the balance, and only then another. */
const AT_ONCE = 100

const FROM_BALANCE = [MallPriceType.ZB, MallPriceType.Wealth, MallPriceType.Hpbean, MallPriceType.Ticket]

/** Offers and limits go by the day, and so does the player's yes to a price. What he has earned stays his. */
const hasLapsed = ({ priceType, orderedAt }: MallOrder): boolean =>
  FROM_BALANCE.includes(priceType) && daysBetween(orderedAt, serverNow()) > 0

/** What the log held before the order was sent spares comparing clocks. */
function isNewTo({ earlierSales, waiting, paymentNo, orderedAt }: MallOrder, { id, time }: Sale): boolean {
  if (earlierSales) return !earlierSales.includes(id)
  const since = Math.floor((waiting?.since ?? orderedAt) / 1000) * 1000
  return time >= since && time < (waiting || paymentNo ? serverNow() + LOG_LAG : orderedAt + ANSWER_TIME)
}

const isAwaited = ({ state }: MallOrder) => state !== OrderState.Come
const isUnpaid = ({ state, paymentNo }: MallOrder) => !!paymentNo && state < OrderState.Paid
const isOpen = ({ state, payment }: MallOrder) => state < OrderState.Paid && payment === 'open'

/** Nothing says that it was carried out. One that waits is sent again unless it is sold: that needs no such proof. */
const isDoubtful = (order: MallOrder) => isAwaited(order) && !order.waiting && !!order.cost

/** The surest comes first, and then the one that was entered first. */
const sureness = (order: MallOrder) => (isOpen(order) ? -2 : isDoubtful(order) ? -1 : order.state)

/**
 * Those of the orders that have a sale of their own. Nobody can tell which of several it is, so who has one may take
 * another and leave his to an order that no other fits.
 */
function withSale(orders: MallOrder[], sales: Sale[]): MallOrder[] {
  const owners = new Map<Sale, MallOrder>()
  const takesOne = (order: MallOrder, tried: Set<Sale>): boolean =>
    sales.some((sale) => {
      if (tried.has(sale) || !isNewTo(order, sale)) return false
      tried.add(sale)
      const owner = owners.get(sale)
      if (owner && !takesOne(owner, tried)) return false
      owners.set(sale, order)
      return true
    })
  return orders.filter((order) => takesOne(order, new Set()))
}

/**
 * All that was ordered of late, for as long as it may be mistaken for something else. It finds out what has become of
 * an order that nobody answers, and sends those that wait for the lobby: one at a time, each in its buyer's name only,
 * and never twice. They outlast a logout.
 */
export class OrderBook {
  private orders: MallOrder[] = []
  /** The sending that is under way, and since when. */
  private step: { since: number } | null = null
  /** The premium coin of the player and of others with orders, and when it last rose. */
  private balances = new Map<string, number>()
  private roseAt = 0

  /** `onSold` hears of those that had to wait. */
  constructor(
    private readonly mall: MallService,
    private readonly onSold: (order: MallOrder, data?: unknown) => void,
  ) {
    mvc.on(EVT.UpdatePlazaUser, () => this.noteBalance(), this)
    mvc.on(EVT.PlazaUserCreate, () => this.noteBalance(true), this)
  }

  /** What an order costs leaves the balance at once, but while the lobby is away nobody sees it. */
  private noteBalance(wasAway = false): void {
    const [player, zb] = [quillo.userid, theMyself.getGold()]
    const fall = (this.balances.get(player) ?? zb) - zb
    const now = serverNow()
    const isPayment = now < this.roseAt + AT_ONCE
    for (const id of this.balances.keys())
      if (!this.orders.some(({ userId }) => userId === id)) this.balances.delete(id)
    this.balances.set(player, zb)
    if (fall !== 0) this.roseAt = fall < 0 && !wasAway ? now : 0
    const own = this.orders.filter(isOwn)
    const since = wasAway ? 0 : now - ANSWER_TIME
    const payer = isPayment ? undefined : own.findLast(({ cost, sentAt = 0 }) => cost === fall && sentAt > since)
    if (payer) payer.cost = 0
    for (const each of own) each.leastZb = Math.min(each.leastZb - (payer ? fall : 0), zb)
  }

  /** From now on a sale may be its own. */
  enter(order: MallOrder, state: OrderState): void {
    order.state = Math.max(order.state, state)
    if (this.orders.includes(order)) return
    // The sale of what has come may pass for that of another order, for as long as one is looked for.
    const isKept = (each: MallOrder) => isAwaited(each) || each.waiting || serverNow() - each.orderedAt < HOUR
    order.stock ||= this.mall.stockOf(order.mallId)
    this.orders = [...this.orders.filter(isKept), order]
  }

  drop(order: MallOrder): void {
    this.orders = this.orders.filter((each) => each !== order)
  }

  /** It is sold, as far as anybody can say. */
  async settle(order: MallOrder, data?: unknown): Promise<void> {
    const isNews = isAwaited(order)
    this.enter(order, OrderState.Come)
    const isCounted = isNews && isOwn(order) && this.mall.countSale(order)
    // What lowers the counters from now on is another sale.
    for (const rival of this.alike(order)) if (rival !== order) rival.stock = this.mall.stockOf(order.mallId)
    await isCounted
    // Who has left meanwhile is told when he is back.
    if (!order.waiting || !isOwn(order)) return
    order.waiting = undefined
    this.onSold(order, data)
  }

  async send(order: MallOrder): Promise<Reply> {
    this.enter(order, OrderState.Sent)
    order.sentAt = serverNow()
    const reply = await sendOrder(order)
    if (reply.code === M_ERR_NONE) await this.settle(order, reply.data)
    else if (!order.waiting && !isUncertain(reply)) this.drop(order)
    return reply
  }

  /** Before anything can be paid or sold. */
  async noteSales(order: MallOrder): Promise<void> {
    const sales = await this.readLog(order)
    if (order.state === OrderState.Planned) order.earlierSales = sales?.map(({ id }) => id)
  }

  /** Asks the log and the counters. A yes of the one doesn't wait for the other. */
  hasCome(order: MallOrder): Promise<boolean> {
    const isCome = () => order.state === OrderState.Come || Promise.reject()
    const answers = [this.readLog(order), this.readCounters(order)]
    return Promise.any(answers.map((answer) => answer.then(isCome))).catch(() => false)
  }

  // Those that wait for the lobby

  /**
   * He pays once: a new order takes the place of one of the same thing that waits still. False when that one may have
   * been carried out, and goes on for both.
   */
  replaceWaiting(order: MallOrder): boolean {
    const earlier = this.waitingLike(order)
    if (earlier?.state === OrderState.Sent) return false
    if (earlier) this.drop(earlier)
    return true
  }

  park(order: MallOrder): void {
    const waiting = this.waitingLike(order)?.waiting ?? { attempt: 0, since: order.orderedAt }
    if (!this.replaceWaiting(order)) return
    order.waiting = waiting
    this.enter(order, OrderState.Planned)
  }

  /** Takes up the first order, unless one is under way. */
  async flush(): Promise<void> {
    const order = this.next
    if (!order || !isNetworkReady() || (this.step && clock.now() - this.step.since <= ANSWER_TIME)) return
    const step = { since: clock.now() }
    this.step = step
    const reply = await this.deliver(order, step)
    // The server may still be carrying out what it hasn't answered: it gets the time for that.
    if (this.step === step && !(reply && isUncertain(reply))) this.step = null
  }

  /** Gives the answer to the order if it was sent. */
  private async deliver(order: MallOrder, step: { since: number }): Promise<Reply | undefined> {
    const sales = await this.readLog(order)
    // Meanwhile the next step may have begun, the player changed, a new order taken this one's place, or it has come.
    if (this.step !== step || this.next !== order) return undefined
    if (order.state === OrderState.Come) this.settle(order)
    else if (!sales) this.fail(order, '对账失败')
    else if (hasLapsed(order)) {
      this.drop(order)
      toast('之前未完成的购买已取消，未扣费')
    } else {
      order.earlierSales = sales.map(({ id }) => id)
      step.since = clock.now()
      try {
        const reply = await this.send(order)
        if (reply.code !== M_ERR_NONE) this.fail(order, `补发失败 code=${reply.code}`)
        return reply
      } catch (error) {
        this.fail(order, String(error))
      }
    }
    return undefined
  }

  private fail(order: MallOrder, reason: string): void {
    logger.warn('[App-MallService] 待补发兑换失败: ', order.mallId, reason)
    if (!order.waiting || ++order.waiting.attempt < MAX_ATTEMPTS) return
    this.drop(order)
    toast('奖励发放异常，请联系客服处理')
  }

  /** The orders of other players wait until these are back. */
  private get next(): MallOrder | undefined {
    return this.orders.find((order) => order.waiting && isOwn(order))
  }

  // What has become of them

  private alike({ userId, mallId }: MallOrder): MallOrder[] {
    return this.orders
      .filter((each) => each.userId === userId && each.mallId === mallId)
      .sort((a, b) => sureness(b) - sureness(a))
  }

  private waitingLike(order: MallOrder): MallOrder | undefined {
    return this.alike(order).find(({ waiting }) => waiting)
  }

  /** The list has no pages: only news are worth a look at it. */
  async askPayments(order: MallOrder): Promise<void> {
    const statuses = await payments()
    if (!statuses || !isOwn(order)) return
    for (const each of this.orders.filter((each) => isOwn(each) && each.payment !== 'made')) {
      const status = statuses.get(`${each.paymentNo}`)
      const isUnchanged = status === each.unpaidStatus
      each.payment = status === undefined ? undefined : (STATUS[status] ?? (isUnchanged ? 'open' : 'changed'))
      if (each.payment === 'made') this.enter(each, OrderState.Paid)
    }
  }

  /** Right after it was created. */
  async notePayment(order: MallOrder): Promise<void> {
    const since = clock.now()
    const status = (await payments())?.get(`${order.paymentNo}`)
    if (clock.now() - since < TOO_SOON) order.unpaidStatus = status
  }

  /** What is sold while the payments for it are open was ordered elsewhere: a copy of the order stands for that one. */
  private async settleAll(order: MallOrder, owners: () => MallOrder[]): Promise<void> {
    if (owners().length > 0 && this.alike(order).some(isUnpaid)) await this.askPayments(order)
    if (!isOwn(order)) return
    const sold = owners().filter((owner) => !isDoubtful(owner))
    await Promise.all(sold.map((owner) => this.settle(isOpen(owner) ? { ...owner } : owner)))
  }

  private async readLog(order: MallOrder): Promise<Sale[] | null> {
    const sales = isOwn(order) ? await salesOf(order) : null
    if (sales) await this.settleAll(order, () => withSale(this.alike(order), sales).filter(isAwaited))
    return sales
  }

  /** They are fresh before a payment only, and may be told before the log is. */
  private async readCounters(order: MallOrder): Promise<void> {
    const { mallId, paymentNo, stock } = order
    if (!paymentNo || stock === 0 || !(await this.mall.askCounters([mallId]))) return
    const isNews = () => isAwaited(order) && this.mall.stockOf(mallId) < order.stock
    await this.settleAll(order, () => (isNews() ? this.alike(order).filter(isAwaited).slice(0, 1) : []))
  }
}
