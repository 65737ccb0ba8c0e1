import { type Between, type Change, type Evidence, type Listed, LOG_LAG, type SaleSeen } from './evidence'
import type { MallOrder } from './mall-order'

/**
 * What has become of an order. For a payment, `end` follows from what is said of it (rows) and from what the balance and
 * the sales log show (columns); all else is 'unknown'. Nothing shows that a payment wasn't made: the operator may hear
 * of it late.
 *
 * |                                | the item was sold     | only premium coin came   |
 * | ------------------------------ | --------------------- | ------------------------ |
 * | the payment list calls it paid | come                  | unsold after `SALE_TIME` |
 * | only the pay page reports it   | come                  | unknown                  |
 * | no list has named it           | come after `LIST_LAG` | unknown                  |
 *
 * - The item was sold if its price has left the balance soon after the premium coin came, or if the log shows the sale.
 *   In the last row only the log counts.
 * - If the connection to the lobby was lost when the premium coin came or soon after, the price may have left unseen. The
 *   payment is then 'unsold' only after `LOG_LAG`.
 * - For a payment that buys only premium coin, the item was sold if that coin has come.
 *
 * An order from the balance without an answer has come when its price has left and the log shows the sale, or when the
 * price has left for `SALE_TIME`. If it was parked or costs no premium coin, the log alone is enough.
 */
export interface Finding {
  /**
   * 'come': the player has the goods. 'unsold': the payment has brought its premium coin, but the mall hasn't sold the
   * item for it.
   */
  end: 'come' | 'unsold' | 'unknown'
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
  /** What the payment lists have said of the order's payment. */
  readonly listed: Listed
  /** The change of the balance that brought the payment's premium coin. */
  money?: Change
  /** The change of the balance that took the price of the order's item. */
  price?: Change
  sale?: SaleSeen
}

/** The payment list may be this many milliseconds ahead of the lobby and the mall, or behind them. */
const LIST_LAG = 15000
/** The mall sells an item within this many milliseconds after it was ordered or after its payment, or not at all. */
const SALE_TIME = 15000

/** The value of `by` in `Between` while no answer of the servers shows that the order was carried out. */
const EVER = Number.POSITIVE_INFINITY

const overlap = (span: Between, { after, by }: Between): boolean => by >= span.after && after <= span.by

const isAnswered = ({ order }: Case): boolean => order.cameAt !== undefined

const isPaid = ({ order, listed }: Case): boolean => listed.paidAt !== undefined || order.reportedAt !== undefined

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
  for (const each of payments) takeMoney(each, changes, now)
  for (const each of cases) if (!isAnswered(each)) takePrice(each, changes)
  // The order's price tells best when the mall has sold the item.
  const soldBy = ({ price, by }: Case) => price?.by ?? by
  for (const each of cases.toSorted((a, b) => soldBy(a) - soldBy(b))) takeSale(each, sales)
  for (const each of payments) takeParts(each, changes)
  // The payment list may have been late by more than `LIST_LAG`. What the payment has brought then came earlier.
  for (const each of payments.filter((each) => !each.money && !each.sale && now > each.by)) {
    each.after = each.order.since
    takeSale(each, sales)
    takeParts(each, changes)
  }
  return new Map(cases.map((each) => [each.order, findingOf(each, evidence, now)]))
}

function caseOf(order: MallOrder, { payments }: Evidence): Case {
  const { since, cameAt = EVER, payment, isParked } = order
  if (!payment) return { order, listed: {}, after: since, by: Math.min(isParked ? EVER : since + SALE_TIME, cameAt) }
  const listed = payments.get(payment.number) ?? {}
  const { paidAt = EVER, unpaidAt = 0 } = listed
  // A payment that has brought its goods keeps them, even if a later list calls it unpaid or refunded. Otherwise another
  // payment would get them too.
  const after = Math.max(since, Math.min(unpaidAt, cameAt) - LIST_LAG)
  return { order, listed, after, by: Math.min(paidAt + LIST_LAG, cameAt) }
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
function takeMoney(each: Case, changes: Change[], now: number): void {
  const { payment, mallId, request, since } = each.order
  const isPrice = ({ zb }: Change) => mallId > 0 && zb < 0 && zb === -(request.price ?? 0)
  const priceAfter = (money: Change) =>
    changes.slice(changes.indexOf(money)).find((each) => isPrice(each) && each.after - money.by <= SALE_TIME)
  const fittingIn = (span: Between) =>
    changes.filter((change) => change.zb === payment?.zb && !change.isSum && overlap(span, change))
  const fitting = fittingIn(each)
  // The payment list may have been late by more than `LIST_LAG`.
  const earlier = now > each.by ? fittingIn({ after: since, by: each.by }) : []
  // If several amounts fit, the one that the price follows is the payment's.
  const money = fitting.find(priceAfter) ?? fitting[0] ?? earlier.find((money) => mallId === 0 || priceAfter(money))
  if (!money) return
  const price = priceAfter(money)
  each.money = money
  each.after = Math.min(each.after, money.after)
  money.zb = 0
  if (!price) return
  each.price = price
  price.zb = 0
}

/**
 * Looks for the premium coin of a payment that hasn't come as one amount by itself: it may be part of the sum of all
 * changes during a lost connection, or, for premium coin alone, have come in parts or with a present.
 */
function takeParts(each: Case, changes: Change[]): void {
  const { payment, mallId } = each.order
  if (!payment || !isPaid(each) || each.money || each.sale) return
  const parts = changes.filter((change) => change.zb > 0 && (change.isSum || mallId === 0) && overlap(each, change))
  let missing = payment.zb
  if (parts.reduce((sum, { zb }) => sum + zb, 0) < missing) return
  each.money = parts.at(-1)
  for (const part of parts) {
    const taken = Math.min(part.zb, missing)
    part.zb -= taken
    missing -= taken
  }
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
  const { order, price } = each
  const end = order.payment ? endOfPayment(each, evidence, now) : endFromBalance(each, now)
  const isCharged = !order.payment && !!price
  return { end: isAnswered(each) ? 'come' : end, isPaid: isPaid(each), isCharged, coins: price?.coins || undefined }
}

function endFromBalance({ order, price, sale }: Case, now: number): Finding['end'] {
  if (sale && (price || order.cost === 0 || order.isParked)) return 'come'
  return price && now - price.by >= SALE_TIME ? 'come' : 'unknown'
}

function endOfPayment(each: Case, { changes }: Evidence, now: number): Finding['end'] {
  const { order, listed, money, price, sale } = each
  const { paidAt, unpaidAt } = listed
  // A connection that was lost before the order hides nothing of it.
  const isUnseen = (span: Between) =>
    changes.some((change) => change.isSum && change.by >= each.after && overlap(span, change))
  const goods = order.mallId > 0 ? sale : money
  // If the balance shows nothing and the log doesn't tell the time, the sale may be that of an earlier order. By the end
  // of `LIST_LAG` the list would say that this payment was refunded.
  const isCertain = goods && (money || isUnseen(goods) || goods.by - goods.after < LIST_LAG)
  if (isPaid(each) && (price || isCertain)) return 'come'
  if (goods && (isPaid(each) || unpaidAt === undefined)) return now - goods.by >= LIST_LAG ? 'come' : 'unknown'
  if (!money || paidAt === undefined) return 'unknown'
  const saleTime = { after: money.after, by: money.by + SALE_TIME }
  return now - Math.max(money.by, paidAt) >= (isUnseen(saleTime) ? LOG_LAG : SALE_TIME) ? 'unsold' : 'unknown'
}
