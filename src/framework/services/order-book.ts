import { clock } from '../../platform/base/clock'
import type { Reply } from '../../sdk/http'
import { daysBetween, HOUR } from '../../sdk/http/calendar'
import { M_ERR_NONE } from '../core/define'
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
/** So long the sale of what has come may pass for that of another order. */
const KEPT = HOUR

/** By the status in the operator's list. What other numbers say is for him to know. */
const STATUS: Record<number, MallOrder['payment']> = { 1: 'made', 4: 'open' }
/** So soon nobody has paid. */
const AT_ONCE = 1000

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

/** The surest comes first, and then the oldest. */
const bySureness = (a: MallOrder, b: MallOrder) => b.state - a.state || a.orderedAt - b.orderedAt

const isPaid = ({ state }: MallOrder) => state >= OrderState.Paid

/** An order that waits is sent again unless it is sold: that needs no such proof. */
const mayBeSold = ({ state, waiting, hasCost }: MallOrder) =>
  state === OrderState.Come || !!waiting || hasCost?.() !== false

/**
 * All that was ordered of late, for as long as it may be mistaken for something else. It finds out what has become of
 * an order that nobody answers, and sends those that wait for the lobby: one at a time, each in its buyer's name only,
 * and never twice. They outlast a logout.
 */
export class OrderBook {
  private orders: MallOrder[] = []
  /** The sending that is under way, and since when. */
  private step: { since: number } | null = null
  /** How often the list of payments has been read for each. */
  private readonly news = new Map<string, number>()

  /** `onSold` hears of those that had to wait. */
  constructor(
    private readonly mall: MallService,
    private readonly onSold: (order: MallOrder, data?: unknown) => void,
  ) {}

  /** From now on a sale may be its own. */
  enter(order: MallOrder, state: OrderState): void {
    order.state = Math.max(order.state, state)
    if (this.orders.includes(order)) return
    const isKept = ({ state, waiting, orderedAt }: MallOrder) =>
      state !== OrderState.Come || waiting || serverNow() - orderedAt < KEPT
    order.stock = this.mall.stockOf(order.mallId)
    this.orders = [...this.orders.filter(isKept), order]
  }

  drop(order: MallOrder): void {
    this.orders = this.orders.filter((each) => each !== order)
  }

  /** It is sold, as far as anybody can say. */
  async settle(order: MallOrder, data?: unknown): Promise<void> {
    const isNews = order.state !== OrderState.Come
    this.enter(order, OrderState.Come)
    const rivals = this.alike(order).filter((each) => each !== order)
    order.earlierSales ??= rivals.find(({ earlierSales }) => earlierSales)?.earlierSales
    // The counters don't say whose sale has lowered them.
    for (const rival of rivals) rival.stock = 0
    // Nor does the balance, from now on.
    for (const rival of rivals) if (rival.hasCost?.() === false) rival.hasCost = () => false
    if (isNews && isOwn(order)) await this.mall.countSale(order)
    // Who has left meanwhile is told when he is back.
    if (!order.waiting || !isOwn(order)) return
    order.waiting = undefined
    this.onSold(order, data)
  }

  async send(order: MallOrder): Promise<Reply> {
    this.enter(order, OrderState.Sent)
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
    const isCome = () => order.state === OrderState.Come
    const answers = [this.readLog(order), this.readCounters(order)]
    return new Promise((resolve) => {
      for (const answer of answers) answer.then(() => isCome() && resolve(true))
      Promise.all(answers).then(() => resolve(isCome()))
    })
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
    return this.orders.filter((each) => each.userId === userId && each.mallId === mallId).sort(bySureness)
  }

  private waitingLike(order: MallOrder): MallOrder | undefined {
    return this.alike(order).find(({ waiting }) => waiting)
  }

  /** The list has no pages: only news are worth a look at it, and a second one, since it may be late. */
  async askPayments(order: MallOrder, news: string): Promise<void> {
    const times = this.news.get(news) ?? 0
    const statuses = times < 2 ? await payments() : null
    if (!statuses || !isOwn(order)) return
    this.news.set(news, times + 1)
    for (const each of this.orders.filter((each) => isOwn(each) && each.payment !== 'made')) {
      const status = statuses.get(`${each.paymentNo}`)
      const isOpen = status === each.unpaidStatus
      each.payment = status === undefined ? undefined : (STATUS[status] ?? (isOpen ? 'open' : 'changed'))
      if (each.payment === 'made') this.enter(each, OrderState.Paid)
    }
  }

  /** Right after it was created. */
  async notePayment(order: MallOrder): Promise<void> {
    const since = clock.now()
    const status = (await payments())?.get(`${order.paymentNo}`)
    if (clock.now() - since < AT_ONCE) order.unpaidStatus = status
  }

  /** Whose sale it is: the surest order's. Payments that aren't made forget it: it isn't theirs later either. */
  private async ownerOf(order: MallOrder, news: string, fits: (each: MallOrder) => boolean, forget: typeof this.drop) {
    const owners = () => this.alike(order).filter((each) => fits(each) && mayBeSold(each))
    if (!owners().some(isPaid) && owners().some(({ paymentNo }) => paymentNo)) await this.askPayments(order, news)
    const owner = owners().find((each) => each.payment !== 'open' || isPaid(each))
    if (!owner && this.news.get(news) === 2) owners().forEach(forget)
    return owner
  }

  /** Each new sale belongs to one order. */
  private async readLog(order: MallOrder): Promise<Sale[] | null> {
    const sales = isOwn(order) ? await salesOf(order) : null
    if (!sales || !isOwn(order)) return null
    for (const sale of sales) {
      const isFree = () => this.alike(order).every((each) => each.sale !== sale.id)
      const fits = (each: MallOrder) => !each.sale && isNewTo(each, sale) && isFree()
      const owner = await this.ownerOf(order, `${order.mallId} ${sale.id}`, fits, (each) => {
        each.earlierSales = each.earlierSales?.concat(sale.id)
      })
      if (!owner) continue
      owner.sale = sale.id
      if (owner.state !== OrderState.Come) await this.settle(owner)
    }
    return sales
  }

  /** They are fresh before a payment only, and may be told before the log is. */
  private async readCounters(order: MallOrder): Promise<void> {
    const { mallId, paymentNo, stock } = order
    if (!paymentNo || stock === 0 || !(await this.mall.askCounters([mallId]))) return
    const left = this.mall.stockOf(mallId)
    if (left >= stock) return
    const fits = ({ state }: MallOrder) => state !== OrderState.Come
    const owner = await this.ownerOf(order, `${mallId} ${left} left`, fits, (each) => {
      each.stock = left
    })
    if (owner?.paymentNo && left < owner.stock) await this.settle(owner)
  }
}
