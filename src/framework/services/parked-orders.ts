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
 * After this many milliseconds without an answer of the server, the next order is sent, and the sales log is read again
 * for an order that may have been carried out.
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

/** Whether the mall may have carried out the order although its last answer doesn't say so. */
const isInDoubt = ({ sentAt }: MallOrder): boolean => sentAt !== undefined && clock.now() - sentAt < LOG_LAG

interface Parked {
  order: MallOrder
  /** How many attempts to send the order have failed. */
  attempt: number
  /** The app doesn't turn to the order again before this time. */
  restsUntil: number
}

/**
 * Orders that wait until the app is connected to the lobby again, at most one for each player and item. The orders of a
 * player are sent one after the other while he is logged in. If the sales log shows that he has bought the item on
 * another device meanwhile, the order is cancelled instead.
 *
 * An order that was sent without an answer is in doubt: the mall may have carried it out. The other orders don't wait
 * for it. It is sent again only after `LOG_LAG`, if even then neither the balance nor the sales log shows the sale.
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

  /** Whether the mall may already have carried out a parked order of the same player for the same item. */
  hasInDoubt(order: MallOrder): boolean {
    return this.like(order)?.order.sentAt !== undefined
  }

  /** Removes the player's parked order for the same item, so that he pays only for the new order. */
  replace(order: MallOrder): Parked | undefined {
    const earlier = this.like(order)
    if (earlier) this.remove(earlier)
    return earlier
  }

  /** Parks the order, in place of a parked order for the same item. */
  park(order: MallOrder): void {
    const { attempt = 0, order: earlier = order } = this.replace(order) ?? {}
    Object.assign(order, { isParked: true, since: earlier.since })
    this.parked.push({ order, attempt, restsUntil: 0 })
    this.orders.enter(order)
  }

  /** Sends the next parked order of the player who is logged in, unless another is being sent. */
  async flush(): Promise<void> {
    const now = clock.now()
    const parked = this.parked.find(({ order, restsUntil }) => isOwn(order) && restsUntil <= now)
    if (!parked || !isNetworkReady() || (this.step && now - this.step.since <= ANSWER_TIME)) return
    const step = { since: now }
    this.step = step
    await this.deliver(parked, step)
    if (this.step === step) this.step = null
  }

  /** Sends the order, unless the mall has or may have carried it out. */
  private async deliver(parked: Parked, step: { since: number }): Promise<void> {
    const { order } = parked
    const isRead = await this.orders.readLog(order.request.mallInstId)
    // Stop if something has changed while the log was read: `ANSWER_TIME` may be over, the connection to the lobby may
    // be lost, the player may have logged out, or a new order may have replaced this order.
    if (this.step !== step || !this.parked.includes(parked) || !isOwn(order) || !isNetworkReady()) return
    const { sentAt } = order
    const isSold = this.orders.findingOf(order).end === 'come'
    if (isSold && sentAt !== undefined) await this.end(parked)
    else if (isInDoubt(order)) parked.restsUntil = clock.now() + ANSWER_TIME
    else if (!isRead || parked.attempt >= MAX_ATTEMPTS) this.fail(parked, '对账失败')
    // If the log shows a sale although the order was never sent, the player has bought the item on another device.
    else if (isSold || hasLapsed(order)) {
      this.remove(parked)
      toast('之前未完成的购买已取消，未扣费')
    } else {
      step.since = clock.now()
      try {
        const reply = await this.orders.send(order)
        if (reply.code === M_ERR_NONE) return await this.end(parked, reply.data)
        // An order that the mall has refused isn't in doubt.
        if (isUncertain(reply)) parked.restsUntil = step.since + ANSWER_TIME
        else order.sentAt = undefined
        this.fail(parked, `补发失败 code=${reply.code}`)
      } catch (error) {
        this.fail(parked, String(error))
      }
    }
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
    // While the mall may still carry out the order, it isn't given up.
    if (++parked.attempt < MAX_ATTEMPTS || isInDoubt(parked.order)) return
    this.remove(parked)
    toast('奖励发放异常，请联系客服处理')
  }

  private remove(parked: Parked): void {
    this.parked = this.parked.filter((each) => each !== parked)
    this.orders.drop(parked.order)
  }

  /** The parked order of the same player for the same item. */
  private like({ userId, mallId }: MallOrder): Parked | undefined {
    return this.parked.find(({ order }) => order.userId === userId && order.mallId === mallId)
  }
}
