import { clock } from '../../platform/base/clock'
import { daysBetween } from '../../sdk/http/calendar'
import { M_ERR_NONE } from '../core/define'
import { logger } from '../core/logger'
import { isNetworkReady, serverNow } from '../core/server-time'
import { toast } from '../ui/tell'
import { MallPriceType } from './mall-enums'
import { isOwn, isUncertain, type MallOrder } from './mall-order'
import type { OrderBook } from './order-book'

const MAX_ATTEMPTS = 3

/** For so many milliseconds a request without an answer may still have its effect. */
const ANSWER_TIME = 15000

const FROM_BALANCE = [MallPriceType.ZB, MallPriceType.Wealth, MallPriceType.Hpbean, MallPriceType.Ticket]

/** Offers and limits go by the day, and so does the player's yes to a price. What he has earned stays his. */
const hasLapsed = ({ priceType, orderedAt }: MallOrder): boolean =>
  FROM_BALANCE.includes(priceType) && daysBetween(orderedAt, serverNow()) > 0

interface Parked {
  order: MallOrder
  /** How often sending it has failed. */
  attempt: number
  /** The server may have carried it out. */
  isSent: boolean
}

/**
 * Orders that wait until the lobby is back, one of each item. They are sent one at a time, each in its buyer's name only,
 * and not when the mall has sold the item since the order began to wait.
 */
export class ParkedOrders {
  private parked: Parked[] = []
  /** The sending that is under way, and since when. */
  private step: { since: number } | null = null

  constructor(
    private readonly orders: OrderBook,
    private readonly onSold: (order: MallOrder, data?: unknown) => void,
  ) {}

  /**
   * The buyer pays once: his new order takes the place of a parked one for the same item. False when the parked one may
   * have been carried out. It then stands for both.
   */
  replace(order: MallOrder): boolean {
    const earlier = this.like(order)
    if (earlier?.isSent) return false
    if (earlier) this.remove(earlier)
    return true
  }

  park(order: MallOrder): void {
    const { attempt = 0, order: earlier = order } = this.like(order) ?? {}
    if (!this.replace(order)) return
    Object.assign(order, { isParked: true, since: earlier.since })
    this.parked.push({ order, attempt, isSent: false })
    this.orders.enter(order)
  }

  /** Takes up the first order, unless one is under way. */
  async flush(): Promise<void> {
    const parked = this.next
    if (!parked || !isNetworkReady() || (this.step && clock.now() - this.step.since <= ANSWER_TIME)) return
    const step = { since: clock.now() }
    this.step = step
    const isUnderWay = await this.deliver(parked, step)
    if (this.step === step && !isUnderWay) this.step = null
  }

  /** Whether the server may still be carrying the order out. It gets the time for that before the next step. */
  private async deliver(parked: Parked, step: { since: number }): Promise<boolean> {
    const { order } = parked
    const isRead = await this.orders.readLog(order.request.mallInstId)
    // Meanwhile the next step may have begun, the lobby or the player gone, or a new order taken this one's place.
    if (this.step !== step || this.next !== parked || !isNetworkReady()) return false
    const { end } = this.orders.findingOf(order)
    // The price has left the balance, and the sales log may be late.
    if (parked.isSent && end === 'unknown') return true
    if (!isRead) this.fail(parked, '对账失败')
    else if (end === 'come' && parked.isSent) this.end(parked)
    // What the mall has sold without this order was bought elsewhere. Nobody wants it twice.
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
    // Who has left meanwhile is told when he is back.
    if (!isOwn(order) || !this.parked.includes(parked)) return
    this.parked = this.parked.filter((each) => each !== parked)
    order.isParked = false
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

  /** The orders of other players wait until these are back. */
  private get next(): Parked | undefined {
    return this.parked.find(({ order }) => isOwn(order))
  }

  private like({ userId, mallId }: MallOrder): Parked | undefined {
    return this.parked.find(({ order }) => order.userId === userId && order.mallId === mallId)
  }
}
