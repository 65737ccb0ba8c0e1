import { type Between, type Evidence, LOG_LAG, type Money, type SaleSeen } from './evidence'
import type { MallOrder } from './mall-order'

/**
 * What has become of an order. For an order with a payment, `end` follows from what is known of the payment (rows,
 * see `Payment`) and from what the sales log and the balance have shown (columns):
 *
 * | `payment` | sale in the log      | money spent at once     | money still in the balance | neither                 |
 * | --------- | -------------------- | ----------------------- | -------------------------- | ----------------------- |
 * | paid      | come                 | come after `silentTime` | unsold after `idleTime`    | come after `silentTime` |
 * | moved     | come                 | unknown                 | unsold after `idleTime`    | unknown                 |
 * | unpaid    | come after `LOG_LAG` | unknown                 | unknown                    | unpaid                  |
 * | unsaid    | come after `LOG_LAG` | unknown                 | unknown                    | unknown                 |
 *
 * Before the time in a cell has passed, `end` is 'unknown'. Three more rules:
 * - When the payment list says "unpaid", a sale or money from more than `LIST_LAG` before belongs to another order.
 * - A payment for premium coin alone (`mallId` 0) has come as soon as its money is in the balance.
 * - An order that is paid from the balance has come when the log has its sale and its price has left the balance.
 */
export interface Finding {
  /**
   * 'come': the player has the goods. 'unsold': the payment has brought its premium coin, but the mall hasn't sold the
   * item for it. 'unpaid': the payment wasn't made, or the mall hasn't carried out the parked order.
   */
  end: 'come' | 'unsold' | 'unpaid' | 'unknown'
  /**
   * Whether the payment list or the pay page has said that the payment was made. Only then may the app spend the
   * payment's premium coin on the other items, if the player has ordered several.
   */
  isPaid: boolean
  /** How many coins came into the balance with the goods; missing when that wasn't seen. */
  coins?: number
}

/**
 * What the payment list and the pay page say about a payment. 'moved': the list first showed a status that means
 * "unpaid", and then one that the app doesn't know. 'unsaid': the payment isn't in the list, or the list has shown only
 * statuses that the app doesn't know.
 */
type Payment = 'paid' | 'moved' | 'unpaid' | 'unsaid'

/** All that is known of one order. If the server has carried out the order, that happened between `after` and `by`. */
interface Case extends Between {
  readonly order: MallOrder
  readonly payment?: Payment
  /**
   * When the payment list first showed the payment's latest status. `EVER` if the list has shown none, if that status
   * means "unpaid", or if `payment` is 'unsaid'.
   */
  readonly listedAt?: number
  /** The premium coin that the order's payment has brought, or the order's price that has left the balance. */
  money?: Money
  sale?: SaleSeen
}

/** Statuses in the payment list. If an operator uses another number for "unpaid", `unpaidStatuses` finds that out. */
const PAID = 1
const UNPAID = 4

/**
 * Within this many milliseconds after a payment was created, nobody can have paid yet. So any status that the payment
 * list shows in that time means "unpaid".
 */
const TOO_SOON = 1200
/**
 * The payment list may be this many milliseconds late. So a payment that the list calls unpaid may already have been
 * made.
 */
const LIST_LAG = 10000
/**
 * The mall carries out an order that is paid from the balance within this many milliseconds, or not at all. The app
 * also waits this long when balance and sales log don't show clearly whether the goods have come.
 */
const ANSWER_TIME = 15000
/**
 * The sales log, the payment list and the lobby report the same sale at most this many milliseconds apart. The app
 * waits this long before it decides to which order a sale belongs, because the next answer may show that the sale
 * belongs to another order.
 */
const MOMENT = 1000
/**
 * If the player has paid for an item with a limit, and the premium coin of the payment is still in the balance after
 * this many milliseconds, the item was sold out and the order counts as 'unsold'. Otherwise the mall would have taken
 * the premium coin at once.
 */
const IDLE_TIME = 2000

/** The value of `by` in `Between` while no answer of the servers shows that the order was carried out. */
const EVER = Number.POSITIVE_INFINITY

/** All changes of the premium coin, and the sales that don't certainly belong to one of the orders. */
type Open = Pick<Evidence, 'money' | 'sales'>

const overlap = (span: Between, { after, by }: Between): boolean => by >= span.after && after <= span.by

/**
 * Finds out what has become of each of one player's orders. All his orders are judged together, so that each sale and
 * each amount of money counts for one order only.
 */
export function judge(orders: readonly MallOrder[], evidence: Evidence, now: number): Map<MallOrder, Finding> {
  const unpaid = unpaidStatuses(orders, evidence)
  const cases = orders.map((order) => (order.payment ? paymentCase(order, evidence, unpaid) : balanceCase(order)))
  // Sort the orders by the time at which they were carried out, as far as that is known. If money or a sale fits
  // several orders, the earliest of these orders gets it.
  cases.sort((a, b) => a.by - b.by)
  const money = evidence.money.map((each) => ({ ...each }))
  for (const each of cases) takeMoney(each, money)
  const sales = [...evidence.sales]
  for (const each of cases) takeSale(each, sales)
  // The payment list may call a payment paid some seconds before the premium coin comes and the item is sold. So look
  // for the sale of a paid order once more, in a time that is longer by `LIST_LAG`.
  for (const each of cases) {
    if (each.payment !== 'paid' || each.sale) continue
    each.by += LIST_LAG
    takeSale(each, sales)
  }
  const forCoinAlone = cases.filter(({ order }) => order.mallId === 0)
  for (const each of [...forCoinAlone, ...cases]) takeFromSum(each, money)
  // Leave out the sales that certainly belong to one order. Otherwise such a sale could make the unpaid payment of
  // another order look paid.
  const sold = cases.flatMap(({ by, sale }) => (sale && by < EVER ? sale : []))
  const open = { money: evidence.money, sales: evidence.sales.filter((sale) => !sold.includes(sale)) }
  return new Map(cases.map((each) => [each.order, findingOf(each, open, now)]))
}

/**
 * The statuses that mean "unpaid" at this operator: `UNPAID`, and any status that a payment had just after it was
 * created. All payments of an operator begin with the same status.
 */
function unpaidStatuses(orders: readonly MallOrder[], { statuses }: Evidence): Set<number> {
  const unpaid = new Set([UNPAID])
  for (const { payment, since } of orders) {
    const first = payment && statuses.get(payment.number)?.[0]
    if (first && first.status !== PAID && first.from - Math.max(since, first.after) < TOO_SOON) unpaid.add(first.status)
  }
  return unpaid
}

function paymentCase(order: MallOrder, evidence: Evidence, unpaid: ReadonlySet<number>): Case {
  const statuses = evidence.statuses.get(order.payment!.number) ?? []
  const last = statuses.at(-1)
  const lastUnpaid = statuses.findLast(({ status }) => unpaid.has(status))
  let payment: Payment = 'unsaid'
  if (order.isReportedPaid || last?.status === PAID) payment = 'paid'
  else if (lastUnpaid) payment = last === lastUnpaid ? 'unpaid' : 'moved'
  const after = lastUnpaid ? Math.max(order.since, lastUnpaid.until - LIST_LAG) : order.since
  const listedAt = last && last !== lastUnpaid && payment !== 'unsaid' ? last.from : EVER
  return { order, payment, after, by: Math.min(listedAt, order.cameAt ?? EVER), listedAt }
}

function balanceCase(order: MallOrder): Case {
  const { since, cameAt = EVER, isParked } = order
  return { order, after: since, by: Math.min(isParked ? EVER : since + ANSWER_TIME, cameAt) }
}

/**
 * By how much the order changes the player's premium coin: above 0 for a payment, which brings premium coin, and below
 * 0 for an order that is paid from the balance.
 */
const changeOf = ({ payment, cost }: MallOrder): number => payment?.zb ?? -cost

/**
 * Finds the change of the balance that fits the order exactly, and sets its `zb` to 0, so that no other order takes the
 * same change. For the time of a lost connection to the lobby, only the sum of all changes is known. `takeFromSum`
 * looks for payments in such a sum.
 */
function takeMoney(each: Case, money: Money[]): void {
  const { order, payment } = each
  const change = changeOf(order)
  const isOwn = (amount: Money) => amount.zb === change && overlap(each, amount) && !(payment && amount.isSum)
  // Look first for money that was spent at once, because the mall sells the item of a payment as soon as the money
  // comes.
  const spent = payment && order.mallId ? money.find((amount) => amount.isSpent && isOwn(amount)) : undefined
  const own = spent ?? money.find((amount) => !amount.isSpent && isOwn(amount))
  if (!own || change === 0) return
  own.zb = 0
  each.money = own
}

/**
 * Looks for the premium coin of a payment in a larger change of the balance. The change can be larger because the
 * payment also brought a present, or because it is the sum of all changes during a lost connection. Skips a payment
 * whose item was sold, because its premium coin was spent at once and is in no sum.
 */
function takeFromSum(each: Case, money: Money[]): void {
  if (!each.payment || each.money || each.sale) return
  const change = changeOf(each.order)
  const sum = money.find((amount) => amount.zb >= change && overlap(each, amount))
  if (!sum) return
  sum.zb -= change
  each.money = sum
}

const isSaleOf = (each: Case, sale: SaleSeen): boolean => sale.mallId === each.order.mallId && overlap(each, sale)

function takeSale(each: Case, sales: SaleSeen[]): void {
  const { order, money } = each
  // If the order's price hasn't left the balance, the mall hasn't carried out the order. So a sale of the same item
  // belongs to another order.
  if (order.cost > 0 && !money && !order.isParked && order.cameAt === undefined) return
  const index = sales.findIndex((sale) => isSaleOf(each, sale))
  if (index >= 0) each.sale = sales.splice(index, 1)[0]
}

function findingOf(each: Case, open: Open, now: number): Finding {
  const { order, payment, money } = each
  let end: Finding['end'] = 'come'
  if (order.cameAt === undefined) end = payment ? endOfPayment(each, open, now) : endFromBalance(each, now)
  // If the balance changed twice by the same amount at about this time, the coins may belong to another order. In that
  // case, leave `coins` out.
  const isSure = open.money.filter((amount) => amount.zb === changeOf(order) && overlap(each, amount)).length === 1
  return { end, isPaid: payment === 'paid', coins: (isSure && money?.coins) || undefined }
}

function endFromBalance({ order, money: price, sale }: Case, now: number): Finding['end'] {
  if (!order.isParked) return sale && now - sale.seenAt >= MOMENT ? 'come' : 'unknown'
  // If the result is 'unpaid', the app sends the parked order (again). So once the order's price has left the balance,
  // the result must be 'unknown' or 'come', even if the sales log never shows the sale.
  if (sale || (price && now - price.by >= LOG_LAG)) return 'come'
  return price ? 'unknown' : 'unpaid'
}

function endOfPayment(each: Case, open: Open, now: number): Finding['end'] {
  const { order, payment, listedAt = EVER, money, sale } = each
  if (payment === 'unpaid' || payment === 'unsaid') {
    if (sale && now - sale.seenAt >= LOG_LAG) return 'come'
    return payment === 'unpaid' && !mayBePaid(each, open) ? 'unpaid' : 'unknown'
  }
  const isThere = order.mallId > 0 ? !!sale : !!money
  if (isThere) return 'come'
  if (money && !money.isSpent) return now - money.by >= idleTime(order, money) ? 'unsold' : 'unknown'
  if (payment === 'moved') return 'unknown'
  return now - listedAt >= silentTime(order, money) ? 'come' : 'unknown'
}

/**
 * Whether a payment may have been made although the payment list calls it unpaid. The list may be late, so this is true
 * if premium coin came or the item was sold at a time that fits the order.
 */
const mayBePaid = (each: Case, { money, sales }: Open): boolean =>
  money.some((amount) => (amount.zb > 0 || amount.isSum) && overlap(each, amount)) ||
  sales.some((sale) => isSaleOf(each, sale))

/** Milliseconds after which an order is 'unsold' if the money of its payment is still in the balance. */
function idleTime({ request }: MallOrder, { isSum }: Money): number {
  // An item without a limit can't be sold out. So the mall has probably sold the item, and the premium coin in the
  // balance comes from something else. Wait until even a late sales log must show the sale.
  if (!request.mallPrototype?.isCounted) return LOG_LAG
  return isSum ? ANSWER_TIME : IDLE_TIME
}

/**
 * Milliseconds after which the goods of a paid order count as come, although the sales log doesn't show the sale. The
 * time begins when the payment list has called the order paid. `spent`: the premium coin of the order's payment, if it
 * was spent at once.
 */
function silentTime({ mallId, isReportedPaid }: MallOrder, spent?: Money): number {
  // If `mallId` is 0, the player buys only premium coin. If the payment brings less premium coin than was promised,
  // neither `takeMoney` nor `takeFromSum` recognises the money, so the goods count as come after `ANSWER_TIME`.
  if (mallId === 0) return ANSWER_TIME
  if (!spent) return LOG_LAG
  return isReportedPaid ? MOMENT : ANSWER_TIME
}
