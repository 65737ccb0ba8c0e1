import { clock } from '../../platform/base/clock'
import { TOVI } from '../../sdk/core/service'
import type { Reply } from '../../sdk/http'
import { daysBetween } from '../../sdk/http/calendar'
import { M_ERR_NONE } from '../core/define'
import { logger } from '../core/logger'
import { isNetworkReady, serverNow } from '../core/server-time'
import { toast } from '../ui/tell'
import { MallPriceType } from './mall-enums'
import { isOwn, isUncertain, type MallOrder, salesOf, sendOrder } from './mall-order'
import type { PurchaseOption } from './mall-types'

export interface PendingExchange extends MallOrder {
  purchaseOption?: PurchaseOption
  /** Failed sends so far. */
  attempt: number
  /** By the server's clock, like the log of sales. */
  firstFailedAt: number
  /** When the player asked for it last, by the same clock. */
  orderedAt: number
  /** The times of this item's sales before the order was sent last. */
  salesBefore?: string[]
}

const MAX_ATTEMPTS = 3

/** So long an unanswered request may still have its effect. */
const ANSWER_TIME = 15000

const FROM_BALANCE = [MallPriceType.ZB, MallPriceType.Wealth, MallPriceType.Hpbean, MallPriceType.Ticket]

/** Offers and limits go by the day, and so does the player's yes to a price. What he has earned stays his. */
const hasLapsed = ({ priceType, orderedAt }: PendingExchange): boolean =>
  FROM_BALANCE.includes(priceType) && daysBetween(orderedAt, serverNow()) > 0

const isSame = (a: MallOrder, b: MallOrder) => a.mallId === b.mallId && a.userId === b.userId

/**
 * Orders that could not be sent. They go out one at a time when the lobby is back, each in its buyer's name only,
 * and never twice: before each sending the server's sale log tells whether the last one went through.
 */
export class PendingExchanges {
  /** The sending that is under way, and since when. */
  private step: { since: number } | null = null

  /** They outlast a logout. */
  private queue: PendingExchange[] = []

  constructor(private readonly onSold: (order: PendingExchange, data: unknown) => void) {}

  /** A new order for an item takes the place of the one that waits. */
  park(order: MallOrder, purchaseOption?: PurchaseOption): void {
    const now = serverNow()
    const entry: PendingExchange = { ...order, purchaseOption, attempt: 0, firstFailedAt: now, orderedAt: now }
    const waiting = this.queue.find((each) => isSame(each, order))
    if (waiting) {
      const { attempt, firstFailedAt, salesBefore } = waiting
      const successor = { ...entry, attempt, firstFailedAt, salesBefore }
      this.queue = this.queue.map((each) => (each === waiting ? successor : each))
    } else this.queue = [...this.queue, entry]
  }

  /** Takes up the first order, unless one is under way. */
  async flush(): Promise<void> {
    const entry = this.next
    if (!entry || !isNetworkReady() || (this.step && clock.now() - this.step.since <= ANSWER_TIME)) return
    const step = { since: clock.now() }
    this.step = step
    const reply = await this.deliver(entry, step)
    // The server may still be carrying out what it hasn't answered: it gets the time for that.
    if (this.step === step && !(reply && isUncertain(reply))) this.step = null
  }

  /** Gives the answer to the order if it was sent. */
  private async deliver(entry: PendingExchange, step: { since: number }): Promise<Reply | undefined> {
    const sales = await salesOf(entry)
    // Meanwhile the next step may have begun, the player changed, or a new order taken this one's place.
    if (this.step !== step || this.next !== entry) return undefined
    if (!sales) this.fail(entry, '对账失败')
    else if (sales.some((time) => isSaleOf(entry, time))) this.remove(entry)
    else if (hasLapsed(entry)) {
      this.remove(entry)
      toast('之前未完成的购买已取消，未扣费')
    } else {
      entry.salesBefore = sales
      step.since = clock.now()
      return this.send(entry)
    }
    return undefined
  }

  private async send(entry: PendingExchange): Promise<Reply | undefined> {
    try {
      const reply = await sendOrder(entry)
      if (reply.code === M_ERR_NONE) {
        this.remove(entry)
        this.onSold(entry, reply.data)
      } else this.fail(entry, `补发失败 code=${reply.code}`)
      return reply
    } catch (error) {
      this.fail(entry, String(error))
      return undefined
    }
  }

  private fail(entry: PendingExchange, reason: string): void {
    logger.warn('[App-MallService] 待补发兑换失败: ', entry.mallId, reason)
    const waiting = this.queue.find((each) => isSame(each, entry))
    if (!waiting || ++waiting.attempt < MAX_ATTEMPTS) return
    this.remove(entry)
    toast('奖励发放异常，请联系客服处理')
  }

  private remove(entry: PendingExchange): void {
    this.queue = this.queue.filter((each) => !isSame(each, entry))
  }

  /** The orders of other players wait until these are back. */
  private get next(): PendingExchange | undefined {
    return this.queue.find(isOwn)
  }
}

/** The server's log may lag behind its clock: a sale that is new since the sending counts whatever its time. */
const isSaleOf = ({ firstFailedAt, salesBefore }: PendingExchange, time: string): boolean =>
  TOVI.Service.instance().getTime(time) >= firstFailedAt || (!!salesBefore && !salesBefore.includes(time))
