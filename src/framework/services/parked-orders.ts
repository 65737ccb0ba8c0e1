import { clock } from '../../platform/base/clock'
import { daysBetween } from '../../sdk/http/calendar'
import { M_ERR_NONE } from '../core/define'
import { logger } from '../core/logger'
import { isNetworkReady, serverNow } from '../core/server-time'
import { toast } from '../ui/tell'
import { LOG_LAG } from './evidence'
import { MallPriceType } from './mall-enums'
import { isOwn, isUncertain, type MallOrder } from './mall-order'
import type { OrderBook } from './order-book'

/** After this many failed attempts to send an order, the app gives the order up and tells the player. */
const MAX_ATTEMPTS = 3

/**
 * If the server doesn't answer an order, it may still carry out the order for this many milliseconds. Meanwhile no
 * other order is sent.
 */
const ANSWER_TIME = 15000

const FROM_BALANCE = [MallPriceType.ZB, MallPriceType.Wealth, MallPriceType.Hpbean, MallPriceType.Ticket]

/**
 * Whether the order must be cancelled because midnight has passed since the player ordered: prices and offers change
 * every day. Only an order that is paid from the balance lapses. An item for which the player has watched a video, for
 * example, doesn't.
 */
const hasLapsed = ({ priceType, orderedAt }: MallOrder): boolean =>
  FROM_BALANCE.includes(priceType) && daysBetween(orderedAt, serverNow()) > 0

interface Parked {
  order: MallOrder
  /** How many attempts to send the order have failed. */
  attempt: number
  /** The order has been sent at least once, so the server may have carried it out. */
  isSent: boolean
  /** When the order was last sent without an answer; -Infinity if that never happened. */
  unansweredAt: number
}

/**
 * Orders that wait until the app is connected to the lobby again, at most one for each player and item. The orders of a
 * player are sent one after the other while he is logged in. If the sales log shows that he has bought the item on
 * another device meanwhile, the order is cancelled instead.
 */
export class ParkedOrders {
  private parked: Parked[] = []
  /** Set while an order is being sent. `since`: when the app began to send it, in milliseconds of `clock`. */
  private step: { since: number } | null = null

  constructor(
    private readonly orders: OrderBook,
    /** Called when the goods of an order have come. `data` is the mall's answer; undefined if the answer was lost. */
    private readonly onSold: (order: MallOrder, data?: unknown) => void,
  ) {}

  /**
   * Removes the buyer's parked order for the same item, so that he pays only for the new order. Returns false if the
   * mall may already have carried out the parked order. The parked order then stays, and the new order must not be
   * sent.
   */
  replace(order: MallOrder): boolean {
    const earlier = this.like(order)
    if (earlier?.isSent) return false
    if (earlier) this.remove(earlier)
    return true
  }

  /**
   * Parks the order, in place of a parked order for the same item. But if the mall may already have carried out the
   * parked order, the parked order stays and the new order is dropped.
   */
  park(order: MallOrder): void {
    const { attempt = 0, order: earlier = order } = this.like(order) ?? {}
    if (!this.replace(order)) return
    Object.assign(order, { isParked: true, since: earlier.since })
    this.parked.push({ order, attempt, isSent: false, unansweredAt: Number.NEGATIVE_INFINITY })
    this.orders.enter(order)
  }

  /** Sends the first parked order of the player who is logged in, unless another is being sent. */
  async flush(): Promise<void> {
    const parked = this.next
    if (!parked || !isNetworkReady() || (this.step && clock.now() - this.step.since <= ANSWER_TIME)) return
    const step = { since: clock.now() }
    this.step = step
    const isUnderWay = await this.deliver(parked, step)
    if (this.step === step && !isUnderWay) this.step = null
  }

  /**
   * Sends the order, unless the sales log shows that the mall has already carried out the order. Returns true if the
   * server may still be working on the order. `flush` then waits for `ANSWER_TIME` before the next try.
   */
  private async deliver(parked: Parked, step: { since: number }): Promise<boolean> {
    const { order } = parked
    const isRead = await this.orders.readLog(order.request.mallInstId)
    // Stop if something has changed while the log was read: `ANSWER_TIME` may be over, the connection to the lobby may
    // be lost, the player may have logged out, or a new order may have replaced this order.
    if (this.step !== step || this.next !== parked || !isNetworkReady()) return false
    const { end } = this.orders.findingOf(order)
    // Don't send an order again that the mall may have carried out. If the price is premium coin, an `end` of 'unknown'
    // means that the price has left the balance. If the order costs no premium coin, wait until even a late sales log
    // must show the sale.
    const isInDoubt = end === 'unknown' || (order.cost === 0 && clock.now() - parked.unansweredAt < LOG_LAG)
    if (parked.isSent && end !== 'come' && isInDoubt) return true
    if (!isRead) this.fail(parked, '对账失败')
    else if (end === 'come' && parked.isSent) this.end(parked)
    // Cancel an order that has lapsed. Also cancel an order that was never sent if the log shows a sale of the item,
    // because the player has then bought the item on another device.
    else if (end === 'come' || hasLapsed(order)) {
      this.remove(parked)
      toast('之前未完成的购买已取消，未扣费')
    } else {
      step.since = clock.now()
      parked.isSent = true
      try {
        const reply = await this.orders.send(order)
        if (reply.code === M_ERR_NONE) this.end(parked, reply.data)
        else this.fail(parked, `补发失败 code=${reply.code}`)
        if (isUncertain(reply)) parked.unansweredAt = step.since
        return isUncertain(reply)
      } catch (error) {
        this.fail(parked, String(error))
      }
    }
    return false
  }

  private async end(parked: Parked, data?: unknown): Promise<void> {
    const { order } = parked
    await this.orders.settle(order)
    // If the buyer has logged out meanwhile, the order stays parked, and he is told after his next login.
    if (!isOwn(order) || !this.parked.includes(parked)) return
    this.parked = this.parked.filter((each) => each !== parked)
    this.onSold(order, data)
  }

  private fail(parked: Parked, reason: string): void {
    logger.warn('[App-MallService] 待补发兑换失败: ', parked.order.mallId, reason)
    if (++parked.attempt < MAX_ATTEMPTS) return
    this.remove(parked)
    toast('奖励发放异常，请联系客服处理')
  }

  private remove(parked: Parked): void {
    this.parked = this.parked.filter((each) => each !== parked)
    this.orders.drop(parked.order)
  }

  /** The first parked order of the player who is logged in. */
  private get next(): Parked | undefined {
    return this.parked.find(({ order }) => isOwn(order))
  }

  /** The parked order of the same player for the same item. */
  private like({ userId, mallId }: MallOrder): Parked | undefined {
    return this.parked.find(({ order }) => order.userId === userId && order.mallId === mallId)
  }
}
