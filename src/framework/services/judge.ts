import { type Between, type Evidence, LOG_LAG, type Money, type SaleSeen } from './evidence'
import type { MallOrder } from './mall-order'

/**
 * What has become of an order. Where there is a payment for it:
 *
 * | the payment is | the log has the sale | the money was spent at once | the money lies in the balance | nothing was seen |
 * |---|---|---|---|---|
 * | paid | come | come, after a moment | unsold, after a while | come, after a long while |
 * | moved | come | unknown | unsold, after a while | unknown |
 * | unpaid | come, after a long while | unknown | unknown | unpaid |
 * | unsaid | come, after a long while | unknown | unknown | unknown |
 *
 * A sale and money that were seen well before the payment list last said "unpaid" are another payment's. Premium coin
 * that was bought for itself has come when it lies in the balance. An order that is paid from the balance has come when
 * the log has its sale and its price has left the balance.
 */
export interface Finding {
  /** 'unsold': the payment has brought its premium coin, and this has bought nothing. */
  end: 'come' | 'unsold' | 'unpaid' | 'unknown'
  /** The payment list or the pay page has said so. Only then may the app buy more for it. */
  isPaid: boolean
  /** The coins that came with the goods, where they were seen to come. */
  coins?: number
}

/**
 * What payment list and pay page say of a payment. 'moved': the list has called it unpaid, and now something that only the
 * operator can read. 'unsaid': no list has told of it yet.
 */
type Payment = 'paid' | 'moved' | 'unpaid' | 'unsaid'

/** All that is known of one order. If it was carried out, then between these two moments. */
interface Case extends Between {
  readonly order: MallOrder
  readonly payment?: Payment
  /** The money that its payment has brought, or its price that has left the balance. */
  money?: Money
  sale?: SaleSeen
}

/** Statuses in the payment list. All other numbers are the operator's own. */
const PAID = 1
const UNPAID = 4

/** Milliseconds after which a new payment may be paid. Whatever the list calls it before means "unpaid". */
const TOO_SOON = 1200
/** The payment list may be so many milliseconds late. */
const LIST_LAG = 10000
/** An order from the balance is carried out within this time, or not at all. */
const ANSWER_TIME = 15000
/** Sales log, payment list and lobby tell of the same sale within this time. */
const MOMENT = 1000
/** Money that has lain in the balance for so long won't buy an item that can be sold out. */
const IDLE_TIME = 2000

const EVER = Number.POSITIVE_INFINITY

const isThen = (span: Between, { after, by }: Between): boolean => by >= span.after && after <= span.by

/** Judges all orders of one player together, since what was seen of one may be another's. */
export function judge(orders: readonly MallOrder[], evidence: Evidence, now: number): Map<MallOrder, Finding> {
  const unpaid = unpaidStatuses(orders, evidence)
  const cases = orders.map((order) => (order.payment ? paymentCase(order, evidence, unpaid) : balanceCase(order)))
  // Whoever is known to have been carried out first takes first.
  cases.sort((a, b) => a.by - b.by)
  const money = evidence.money.map((each) => ({ ...each }))
  for (const each of cases) takeMoney(each, money)
  const sales = [...evidence.sales]
  for (const each of cases) takeSale(each, sales)
  const forCoinAlone = cases.filter(({ order }) => order.mallId === 0)
  for (const each of [...forCoinAlone, ...cases]) takeFromSum(each, money)
  return new Map(cases.map((each) => [each.order, findingOf(each, evidence, now)]))
}

// What payment list and pay page say

/** All payments of an operator begin with the same status. */
function unpaidStatuses(orders: readonly MallOrder[], { calls }: Evidence): Set<number> {
  const unpaid = new Set([UNPAID])
  for (const { payment, since } of orders) {
    const first = payment && calls.get(payment.number)?.[0]
    if (first && first.status !== PAID && first.from - Math.max(since, first.after) < TOO_SOON) unpaid.add(first.status)
  }
  return unpaid
}

function paymentCase(order: MallOrder, evidence: Evidence, unpaid: ReadonlySet<number>): Case {
  const calls = evidence.calls.get(order.payment!.number) ?? []
  const last = calls.at(-1)
  const lastUnpaid = calls.findLast(({ status }) => unpaid.has(status))
  let payment: Payment = 'unsaid'
  if (order.isSaidPaid || last?.status === PAID) payment = 'paid'
  else if (lastUnpaid) payment = last === lastUnpaid ? 'unpaid' : 'moved'
  const after = lastUnpaid ? Math.max(order.since, lastUnpaid.until - LIST_LAG) : order.since
  const by = last && last !== lastUnpaid && payment !== 'unsaid' ? last.from : EVER
  return { order, payment, after, by: Math.min(by, order.cameAt ?? EVER) }
}

function balanceCase(order: MallOrder): Case {
  const { since, cameAt = EVER, isParked } = order
  return { order, after: since, by: isParked ? EVER : Math.min(since + ANSWER_TIME, cameAt) }
}

// Whose money it is

/** By how much premium coin the order or its payment changes the balance. */
const changeOf = ({ payment, cost }: MallOrder): number => payment?.zb ?? -cost

function takeMoney(each: Case, money: Money[]): void {
  const { order, payment } = each
  const change = changeOf(order)
  const isOwn = (some: Money) => some.zb === change && isThen(each, some) && !(payment && some.isSum)
  // The money for an item is spent as it comes, unless the item could not be sold.
  const spent = payment && order.mallId ? money.find((some) => some.isSpent && isOwn(some)) : undefined
  const own = spent ?? money.find((some) => !some.isSpent && isOwn(some))
  if (!own || change === 0) return
  own.zb = 0
  each.money = own
}

/** Of a time without the lobby only the sum of all money is known. A payment whose item was sold has left nothing in it. */
function takeFromSum(each: Case, money: Money[]): void {
  if (!each.payment || each.money || each.sale) return
  const change = changeOf(each.order)
  const sum = money.find((some) => some.isSum && some.zb >= change && isThen(each, some))
  if (!sum) return
  sum.zb -= change
  each.money = sum
}

// Whose sale it is

const isSaleOf = (each: Case, sale: SaleSeen): boolean => sale.mallId === each.order.mallId && isThen(each, sale)

function takeSale(each: Case, sales: SaleSeen[]): void {
  const { order, money } = each
  // An order from the balance whose price is still there was not carried out.
  if (order.cost > 0 && !money && !order.isParked && order.cameAt === undefined) return
  const index = sales.findIndex((sale) => isSaleOf(each, sale))
  if (index >= 0) each.sale = sales.splice(index, 1)[0]
}

// What follows

function findingOf(each: Case, evidence: Evidence, now: number): Finding {
  const { order, payment, money } = each
  let end: Finding['end'] = 'come'
  if (order.cameAt === undefined) end = payment ? endOfPayment(each, evidence, now) : endFromBalance(each, now)
  return { end, isPaid: payment === 'paid', coins: money?.coins || undefined }
}

function endFromBalance({ order, money: price, sale }: Case, now: number): Finding['end'] {
  if (!order.isParked) return sale && now - sale.seenAt >= MOMENT ? 'come' : 'unknown'
  // Or else it is sent again, which must not happen when its price has left, though the log keeps silent.
  if (sale || (price && now - price.by >= LOG_LAG)) return 'come'
  return price ? 'unknown' : 'unpaid'
}

function endOfPayment(each: Case, evidence: Evidence, now: number): Finding['end'] {
  const { order, payment, money, sale } = each
  if (payment === 'unpaid' || payment === 'unsaid') {
    if (sale && now - sale.seenAt >= LOG_LAG) return 'come'
    return payment === 'unpaid' && !mayBePaid(each, evidence) ? 'unpaid' : 'unknown'
  }
  const isThere = order.mallId > 0 ? !!sale : !!money
  if (isThere) return 'come'
  if (money && !money.isSpent) return now - money.by >= idleTime(order, money) ? 'unsold' : 'unknown'
  if (payment === 'moved') return 'unknown'
  return now - each.by >= silentTime(order, money) ? 'come' : 'unknown'
}

/** Whether something was seen that the payment list, which may be late, doesn't know of yet. */
const mayBePaid = (each: Case, { money, sales }: Evidence): boolean =>
  money.some((some) => (some.zb > 0 || some.isSum) && isThen(each, some)) || sales.some((sale) => isSaleOf(each, sale))

/** For so long the money of a payment may lie in the balance and still buy the item. */
function idleTime({ request }: MallOrder, { isSum }: Money): number {
  // An item without a limit is never sold out: the mall has sold it, and only the log is late.
  if (!request.mallPrototype?.isCounted) return LOG_LAG
  return isSum ? ANSWER_TIME : IDLE_TIME
}

/** For so long after "paid" the goods may still show by themselves; then they count as come. */
function silentTime({ mallId, isSaidPaid }: MallOrder, spent?: Money): number {
  // The payment may have brought more premium coin than was promised, and that isn't recognised.
  if (mallId === 0) return ANSWER_TIME
  if (!spent) return LOG_LAG
  return isSaidPaid ? MOMENT : ANSWER_TIME
}
