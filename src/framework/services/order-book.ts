import { clock } from '../../platform/base/clock'
import type { Reply } from '../../sdk/http'
import { daysBetween, HOUR } from '../../sdk/http/calendar'
import { M_ERR_NONE } from '../core/define'
import { logger } from '../core/logger'
import { isNetworkReady, serverNow } from '../core/server-time'
import { toast } from '../ui/tell'
import { MallPriceType } from './mall-enums'
import { isOwn, isUncertain, type MallOrder, OrderState, type Sale, salesOf, sendOrder } from './mall-order'
import type { MallService } from './mall-service'

const MAX_ATTEMPTS = 3

/** So long an unanswered request may still have its effect. */
const ANSWER_TIME = 15000
/** The log of sales may be so late. A time that is further off is one of another time zone. */
const LOG_LAG = 600000
/** So long the sale of what has come may pass for that of another order. */
const KEPT = HOUR

const FROM_BALANCE = [MallPriceType.ZB, MallPriceType.Wealth, MallPriceType.Hpbean, MallPriceType.Ticket]

/** Offers and limits go by the day, and so does the player's yes to a price. What he has earned stays his. */
const hasLapsed = ({ priceType, orderedAt }: MallOrder): boolean =>
  FROM_BALANCE.includes(priceType) && daysBetween(orderedAt, serverNow()) > 0

/** What the log held before the order was sent spares comparing clocks. */
function isNewTo({ earlierSales, waiting, orderedAt }: MallOrder, { id, time }: Sale): boolean {
  if (earlierSales) return !earlierSales.includes(id)
  const since = Math.floor((waiting?.since ?? orderedAt) / 1000) * 1000
  return time >= since && time < serverNow() + LOG_LAG
}

/** The surest comes first, and then the oldest. */
const bySureness = (a: MallOrder, b: MallOrder) => b.state - a.state || a.orderedAt - b.orderedAt

/**
 * All that was ordered of late, for as long as it may be mistaken for something else. It finds out what has become of
 * an order that nobody answers, and sends those that wait for the lobby: one at a time, each in its buyer's name only,
 * and never twice. They outlast a logout.
 */
export class OrderBook {
  private orders: MallOrder[] = []
  /** The sending that is under way, and since when. */
  private step: { since: number } | null = null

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

  /** Undefined when neither the log nor the counters can say. */
  async hasCome(order: MallOrder): Promise<boolean | undefined> {
    const isCome = (isTold: unknown) => (isTold ? order.state === OrderState.Come : undefined)
    const answers = [this.readLog(order).then(isCome), this.readCounters(order).then(isCome)]
    // A yes doesn't wait for the other.
    return new Promise((resolve) => {
      for (const each of answers) each.then((answer) => answer && resolve(true))
      Promise.all(answers).then(([logged, counted]) => resolve(logged ?? counted))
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

  /** Each new sale belongs to one order: the surest, and of those the oldest that it fits. */
  private async readLog(order: MallOrder): Promise<Sale[] | null> {
    const sales = isOwn(order) ? await salesOf(order) : null
    if (!sales || !isOwn(order)) return null
    for (const sale of sales) {
      const orders = this.alike(order)
      if (orders.some((each) => each.sale === sale.id)) continue
      const owner = orders.find((each) => !each.sale && isNewTo(each, sale))
      if (!owner) continue
      owner.sale = sale.id
      if (owner.state !== OrderState.Come) await this.settle(owner)
    }
    return sales
  }

  /** Whether they can tell. */
  private async readCounters(order: MallOrder): Promise<boolean> {
    const { mall } = this
    const { mallId } = order
    if (order.stock === 0 || !(await mall.askCounters([mallId])) || !mall.getMallDynData(mallId)) return false
    const owner = this.alike(order).find(({ state }) => state !== OrderState.Come)
    if (owner && mall.stockOf(mallId) < owner.stock) await this.settle(owner)
    return true
  }
}
