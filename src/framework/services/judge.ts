import { type Between, type Change, type Evidence, LOG_LAG, type SaleSeen } from './evidence'
import type { MallOrder } from './mall-order'

/**
 * What has become of an order. For a payment, `end` follows from what the payment list and the pay page say (rows), and
 * from what the balance and the sales log show (columns). Before the time in a cell has passed, `end` is 'unknown'.
 *
 * | they say | the item was sold     | only premium coin came   | neither              |
 * | -------- | --------------------- | ------------------------ | -------------------- |
 * | paid     | come                  | unsold after `SALE_TIME` | come after `LOG_LAG` |
 * | unpaid   | unknown               | unknown                  | unpaid               |
 * | nothing  | come after `LIST_LAG` | unknown                  | unknown              |
 *
 * - The item was sold if the log shows the sale, or if its price has left the balance soon after the premium coin came.
 *   In the row "nothing" only the log counts.
 * - In the row "unpaid", sales from more than `LIST_LAG` before the newest list belong to other orders, and so does
 *   premium coin from more than `LIST_DELAY` before it.
 * - If the connection to the lobby was lost when the premium coin came or soon after, the price may have left unseen. The
 *   payment is then 'unsold' only after `LOG_LAG`.
 * - A list that was requested before the player left the pay page can't call the payment 'unpaid'.
 * - A payment for premium coin alone has come when it is paid and its coin is there, or `SALE_TIME` after it was paid.
 *
 * An order from the balance without an answer has come when its price has left and the log shows the sale, or when the
 * price has left for `SALE_TIME`. If it was parked or costs no premium coin, the log alone is enough.
 */
export interface Finding {
  /**
   * 'come': the player has the goods. 'unsold': the payment has brought its premium coin, but the mall hasn't sold the
   * item for it. 'unpaid': the payment wasn't made.
   */
  end: 'come' | 'unsold' | 'unpaid' | 'unknown'
  /**
   * Whether the payment list or the pay page has said that the payment was made. Only then may the app spend the
   * payment's premium coin on the other items, if the player has ordered several.
   */
  isPaid: boolean
  /** Whether the price of an order from the balance has left the balance. */
  isCharged?: boolean
  /** How many coins came into the balance with the goods; missing when that wasn't seen. */
  coins?: number
}

/** All that is known of one order. If the server has carried out the order, that happened between `after` and `by`. */
interface Case extends Between {
  readonly order: MallOrder
  /** When the payment list or the pay page first said that the payment was made. */
  readonly paidAt?: number
  /** When the app requested the newest payment list; only if that list calls the payment unpaid. */
  readonly unpaidAt?: number
  /** The change of the balance that brought the payment's premium coin. */
  money?: Change
  /** The change of the balance that took the price of the order's item. */
  price?: Change
  sale?: SaleSeen
}

/** The payment list may be this many milliseconds ahead of the lobby and the mall, or behind them. */
const LIST_LAG = 10000
/** A payment isn't called 'unpaid' if premium coin has come less than this many milliseconds before the newest list. */
const LIST_DELAY = 30000
/** The mall sells an item within this many milliseconds after it was ordered or after its payment, or not at all. */
const SALE_TIME = 15000

/** The value of `by` in `Between` while no answer of the servers shows that the order was carried out. */
const EVER = Number.POSITIVE_INFINITY

const overlap = (span: Between, { after, by }: Between): boolean => by >= span.after && after <= span.by

const isAnswered = ({ order }: Case): boolean => order.cameAt !== undefined

/**
 * Finds out what has become of each of one player's orders. All his orders are judged together, so that each sale and
 * each change of the balance counts for one order only. If it fits several, the order that was carried out first gets
 * it.
 */
export function judge(orders: readonly MallOrder[], evidence: Evidence, now: number): Map<MallOrder, Finding> {
  const cases = orders.map((order) => caseOf(order, evidence)).sort((a, b) => a.by - b.by)
  const payments = cases.filter(({ order }) => order.payment)
  const changes = evidence.changes.map((each) => ({ ...each }))
  const sales = [...evidence.sales]
  // An answered order has certainly cost its price. An order without an answer may be lost, so it takes only a price
  // that no payment explains.
  for (const each of cases) if (isAnswered(each)) takePrice(each, changes)
  for (const each of payments) takeMoney(each, changes)
  for (const each of cases) if (!isAnswered(each)) takePrice(each, changes)
  // The order's price tells best when the mall has sold the item.
  const soldBy = ({ price, by }: Case) => price?.by ?? by
  for (const each of cases.toSorted((a, b) => soldBy(a) - soldBy(b))) takeSale(each, sales)
  for (const each of payments) takeFromSum(each, changes)
  return new Map(cases.map((each) => [each.order, findingOf(each, evidence, now)]))
}

function caseOf(order: MallOrder, { payments }: Evidence): Case {
  const { since, cameAt = EVER, payment, reportedAt = EVER, isParked } = order
  if (!payment) return { order, after: since, by: Math.min(isParked ? EVER : since + SALE_TIME, cameAt) }
  const { paidAt = EVER, unpaidAt = 0, isUnpaid } = payments.get(payment.number) ?? {}
  const after = Math.max(since, unpaidAt - LIST_LAG)
  const by = Math.min(paidAt + LIST_LAG, cameAt)
  const saidAt = Math.min(paidAt, reportedAt)
  return { order, after, by, paidAt: saidAt < EVER ? saidAt : undefined, unpaidAt: isUnpaid ? unpaidAt : undefined }
}

/** Finds the price that an order from the balance has cost. What is taken gets a `zb` of 0: no other order takes it. */
function takePrice(each: Case, changes: Change[]): void {
  const { cost, sentAt = EVER } = each.order
  const span = { after: sentAt, by: Math.min(sentAt + SALE_TIME, each.by) }
  const price = cost > 0 && changes.find((change) => change.zb === -cost && overlap(span, change))
  if (!price) return
  each.price = price
  price.zb = 0
}

/** Finds the premium coin of a payment, and the price of its item that has left the balance after it. */
function takeMoney(each: Case, changes: Change[]): void {
  const { payment, mallId, request } = each.order
  const isPrice = ({ zb }: Change) => mallId > 0 && zb < 0 && zb === -(request.price ?? 0)
  const priceAfter = (money: Change) =>
    changes.slice(changes.indexOf(money)).find((each) => isPrice(each) && each.after - money.by <= SALE_TIME)
  const fitting = changes.filter((change) => change.zb === payment?.zb && !change.isSum && overlap(each, change))
  // If several amounts fit, the one that the price follows is the payment's.
  const money = fitting.find(priceAfter) ?? fitting[0]
  if (!money) return
  const price = priceAfter(money)
  each.money = money
  money.zb = 0
  if (!price) return
  each.price = price
  price.zb = 0
}

/**
 * Looks for the premium coin of a payment in a larger change of the balance: in the sum of all changes during a lost
 * connection, or, for premium coin alone, in a payment that has brought a present as well.
 */
function takeFromSum(each: Case, changes: Change[]): void {
  const { payment, mallId } = each.order
  if (!payment || each.money || each.sale) return
  const { zb } = payment
  const sum = changes.find((change) => change.zb >= zb && (change.isSum || mallId === 0) && overlap(each, change))
  if (!sum) return
  each.money = sum
  sum.zb -= zb
}

function takeSale(each: Case, sales: SaleSeen[]): void {
  const { order, price } = each
  // If the order's price hasn't left the balance, the mall hasn't carried out the order. So a sale of the same item
  // belongs to another order.
  if (order.cost > 0 && !price && !order.isParked && !isAnswered(each)) return
  const index = sales.findIndex((sale) => sale.mallId === order.mallId && overlap(each, sale))
  if (index >= 0) each.sale = sales.splice(index, 1)[0]
}

function findingOf(each: Case, evidence: Evidence, now: number): Finding {
  const { order, paidAt, price } = each
  const end = order.payment ? endOfPayment(each, evidence, now) : endFromBalance(each, now)
  const isPaid = paidAt !== undefined
  const isCharged = !order.payment && !!price
  return { end: isAnswered(each) ? 'come' : end, isPaid, isCharged, coins: price?.coins || undefined }
}

function endFromBalance({ order, price, sale }: Case, now: number): Finding['end'] {
  if (sale && (price || order.cost === 0 || order.isParked)) return 'come'
  return price && now - price.by >= SALE_TIME ? 'come' : 'unknown'
}

function endOfPayment(each: Case, { changes }: Evidence, now: number): Finding['end'] {
  const { order, paidAt, unpaidAt, money, price, sale } = each
  if (paidAt !== undefined) {
    if (order.mallId === 0) return money || now - paidAt >= SALE_TIME ? 'come' : 'unknown'
    if (price || sale) return 'come'
    if (money) {
      const saleTime = { after: money.after, by: money.by + SALE_TIME }
      const isUnseen = changes.some((change) => change.isSum && overlap(saleTime, change))
      return now - Math.max(money.by, paidAt) >= (isUnseen ? LOG_LAG : SALE_TIME) ? 'unsold' : 'unknown'
    }
    return now - paidAt >= LOG_LAG ? 'come' : 'unknown'
  }
  if (unpaidAt === undefined) return sale && now - sale.seenAt >= LIST_LAG ? 'come' : 'unknown'
  const isOld = unpaidAt < (order.leftAt ?? 0)
  // The list may be late. So any premium coin that has come since may be that of this payment.
  const span = { after: Math.max(order.since, unpaidAt - LIST_DELAY), by: now }
  const mayBePaid = isOld || sale || changes.some((change) => (change.zb > 0 || change.isSum) && overlap(span, change))
  return mayBePaid ? 'unknown' : 'unpaid'
}
