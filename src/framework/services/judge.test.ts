import { expect, test } from 'vitest'
import { seeds } from '../../../tests/support/seeds'
import { seeded } from '../../platform/base/random'
import { paymentStatus } from '../../sdk/pay/payment-status'
import { Evidence } from './evidence'
import { judge } from './judge'
import type { MallOrder } from './mall-order'

/** What the player can buy. */
interface Ware {
  /** 0 for premium coin alone. */
  mallId: number
  price: number
  /** The mall sells it only once. */
  isLimited: boolean
}

const WARES: Ware[] = [
  { mallId: 1, price: 10, isLimited: false },
  { mallId: 2, price: 60, isLimited: true },
  { mallId: 0, price: 60, isLimited: false },
]

/** The status with which a payment begins in the payment lists of some operators. */
const FIRST_STATUSES = [0, 4]
const [PAID, REFUNDED, CLOSED] = [1, 2, 3]

const NEVER = Number.POSITIVE_INFINITY

interface Payment {
  madeAt: number
  /** When the player pays; `NEVER` until he does. */
  paidAt: number
  /** When the operator hears that the player has paid. */
  heardAt: number
  /** When the operator gives the money back. Such a payment has brought nothing. */
  refundedAt: number
  /** When the operator closes the payment if it is still unpaid. It can't be paid any more then. */
  closesAt: number
  /** Missing when the player has paid on his phone, of which this app knows nothing. */
  order?: MallOrder
}

/**
 * An evening of random orders and payments, as the servers know it. `judge` only gets to see the servers' answers,
 * which may be late, lost or have wrong times. What it concludes is compared with the truth.
 */
class Course {
  /** What has happened, for the message of a failed test. */
  readonly trail: string[] = []
  readonly faults = new Set<string>()
  private now = 1_000_000
  private zb = 0
  private readonly orders: MallOrder[] = []
  private readonly payments = new Map<string, Payment>()
  private readonly sales: { mallId: number; at: number; order?: MallOrder }[] = []
  private readonly evidence = new Evidence({ zb: 0, coins: 0 }, this.now)
  private readonly chance: () => number
  private readonly firstStatus: number
  /** Milliseconds from the payment's premium coin to the sale of its item. */
  private readonly saleLag: number
  /** Milliseconds after which an unpaid payment is closed. */
  private readonly patience: number
  /** Milliseconds by which the sales log is late. */
  private readonly logLag: number
  /** Milliseconds by which the sales log's times are ahead of the real ones; below 0 they are behind. */
  private readonly logSkew: number
  /** Milliseconds by which the payment list is late. */
  private readonly listLag: number
  /** Milliseconds after which the operator hears of a payment. */
  private readonly payLag: number
  /** The share of the payments that the operator gives back. */
  private readonly refunds: number
  /** The share of the servers' answers that gets lost. */
  private readonly loss: number
  /** When the lobby comes back; 0 while it is there. */
  private awayUntil = 0
  /** What the servers still have to do, and when. */
  private readonly due: { at: number; run(): void }[] = []
  /** The items that the mall hasn't sold though they were paid with money. */
  private readonly refused: number[] = []

  constructor(seed: number) {
    this.chance = seeded(seed)
    this.firstStatus = this.pick(FIRST_STATUSES)
    this.saleLag = this.pick([0, 0, 300, 1500, 3000])
    this.patience = this.pick([Number.POSITIVE_INFINITY, 5000, 40_000])
    this.logLag = this.pick([0, 5000, 30000])
    this.logSkew = this.pick([0, 0, -30_000, 120_000, -120_000, 3_600_000])
    this.listLag = this.pick([0, 2000, 4000, 10_000])
    this.loss = this.pick([0, 0.15])
    this.payLag = this.pick([0, 0, 3000, 8000, 30_000])
    this.refunds = this.pick([0, 0, 0.4])
    this.note(`payments begin with ${this.firstStatus} and are closed after ${this.patience}`)
    this.note(`sales ${this.saleLag} late, log ${this.logLag} late and ${this.logSkew} off, list ${this.listLag} late`)
    this.note(`the operator hears of payments ${this.payLag} late, and gives ${this.refunds * 100}% back`)
  }

  /** Lets time pass. The player orders and pays while `isBusy`. */
  pass(seconds: number, isBusy: boolean): void {
    for (let i = 0; i < seconds; i++) {
      const now = this.now + 1000
      while (this.due[0] && this.due[0].at <= now) {
        const { at, run } = this.due.shift()!
        this.now = at
        run()
      }
      this.now = now
      if (isBusy && this.chance() < 0.2) this.act()
      if (this.awayUntil && this.now > this.awayUntil) {
        this.awayUntil = 0
        this.evidence.noteBalances({ zb: this.zb, coins: 0 }, this.now, true)
      }
      this.look()
    }
  }

  /**
   * Checks that as many orders of each item have come as were sold. Which of several orders for one item a sale belongs
   * to doesn't matter, and a sale to the player's phone may be taken for one of them.
   */
  end(): void {
    for (const { mallId } of WARES) {
      const told = this.orders.filter((order) => order.mallId === mallId && order.cameAt).length
      const sales = this.sales.filter((sale) => sale.mallId === mallId)
      const own = sales.filter(({ order }) => order).length
      if (told < own || told > sales.length)
        this.fault(`${own} of ${sales.length} sales of ${mallId} were his orders, and he hears of ${told}`)
    }
  }

  private act(): void {
    const ware = this.pick(WARES)
    const acts = [this.begin, this.begin, this.pay, this.pay, this.pay, this.payOnPhone, this.spend, this.loseLobby]
    this.pick(acts).call(this, ware)
  }

  private begin({ mallId, price, isLimited }: Ware): void {
    const number = `${this.payments.size}`
    const request = { price, mallPrototype: { isCounted: isLimited } } as MallOrder['request']
    const order = this.enter({ mallId, payment: { number, zb: price }, request })
    this.payments.set(number, { ...this.newPayment(), order })
    this.note(`payment ${number} for ${mallId}`)
  }

  private newPayment = (): Payment => ({
    madeAt: this.now,
    paidAt: NEVER,
    heardAt: NEVER,
    refundedAt: NEVER,
    closesAt: this.now + this.patience,
  })

  private pay(): void {
    const open = [...this.payments.values()].filter(
      ({ madeAt, paidAt, closesAt }) => paidAt > this.now && closesAt > this.now && madeAt < this.now - 1000,
    )
    const payment = this.pick(open)
    if (!payment?.order) return
    const { order } = payment
    this.note(`pays ${order.payment!.number}`)
    payment.paidAt = this.now
    payment.heardAt = this.now + this.payLag
    if (this.chance() < this.refunds) {
      payment.refundedAt = payment.heardAt + this.pick([2000, 5000])
      this.note('[and gets his money back]')
    } else this.later(this.payLag, () => this.receive(WARES.find(({ mallId }) => mallId === order.mallId)!, order))
    if (this.chance() < 0.4) order.reportedAt = this.now
  }

  private payOnPhone(ware: Ware): void {
    this.note(`pays for ${ware.mallId} on his phone`)
    this.payments.set(`${this.payments.size}`, { ...this.newPayment(), paidAt: this.now, heardAt: this.now })
    this.receive(ware)
  }

  /** A payment has been made: its premium coin comes, and the mall sells the item for it. */
  private receive(ware: Ware, order?: MallOrder): void {
    this.change(ware.price)
    // `judge` may take any such coin for that of a payment for premium coin alone.
    if (ware.price === 60) this.sales.push({ mallId: 0, at: this.now, order: ware.mallId ? undefined : order })
    this.later(this.saleLag, () => this.deliver(ware, order))
  }

  private later(ms: number, run: () => void): void {
    this.due.push({ at: this.now + ms, run })
    this.due.sort((a, b) => a.at - b.at)
  }

  /** The mall sells the item of a payment, if the player can have it. */
  private deliver(ware: Ware, order?: MallOrder): void {
    if (ware.mallId && !this.sell(ware, order)) this.refused.push(ware.mallId)
  }

  /** The player orders an item from the balance. 'lost': the order gets lost; 'unanswered': only the answer does. */
  private spend(ware: Ware): void {
    if (!ware.mallId || this.awayUntil || ware.price > this.zb) return
    const fate = this.pick(['answered', 'answered', 'lost', 'unanswered'])
    this.note(`orders ${ware.mallId} from the balance: ${fate}`)
    const order = this.enter({ mallId: ware.mallId, cost: ware.price, sentAt: this.now })
    const isSold = fate !== 'lost' && this.sell(ware, order)
    if (fate !== 'answered') return
    if (isSold) order.cameAt = this.now
    else this.orders.pop()
  }

  private loseLobby(): void {
    if (this.chance() < 0.3) this.awayUntil ||= this.now + this.pick([3000, 15000])
    if (this.awayUntil) this.note('the lobby is away')
  }

  private enter(order: Partial<MallOrder>): MallOrder {
    const entered = { cost: 0, since: this.now, request: {}, ...order } as MallOrder
    this.orders.push(entered)
    return entered
  }

  private sell({ mallId, price, isLimited }: Ware, order?: MallOrder): boolean {
    if (price > this.zb || (isLimited && this.sales.some((sale) => sale.mallId === mallId))) return false
    this.sales.push({ mallId, at: this.now, order })
    this.change(-price)
    return true
  }

  private change(by: number): void {
    this.zb += by
    if (!this.awayUntil) this.evidence.noteBalances({ zb: this.zb, coins: 0 }, this.now)
  }

  private look(): void {
    if (this.chance() >= this.loss) this.readList()
    if (this.chance() >= this.loss) this.readLog()
    if (this.awayUntil) return
    const unsold: number[] = []
    for (const [order, { end, isPaid }] of judge(this.orders, this.evidence, this.now)) {
      const name = `payment ${order.payment?.number}`
      const isMade = order.payment && this.payments.get(order.payment.number)!.paidAt <= this.now
      if (isPaid && !isMade) this.fault(`${name} is called paid, and nobody has paid it`)
      if (end === 'unsold') unsold.push(order.mallId)
      if (end === 'come') order.cameAt ??= this.now
    }
    for (const { mallId } of WARES) {
      const [said, real] = [unsold, this.refused].map((ids) => ids.filter((id) => id === mallId).length)
      if (said! > real!) this.fault(`${said} payments for ${mallId} are called unsold, and ${real} are`)
    }
  }

  private readList(): void {
    const then = this.now - this.listLag
    const made = [...this.payments].filter(([, { madeAt }]) => madeAt <= then)
    const statusOf = ({ heardAt, refundedAt, closesAt }: Payment) => {
      if (refundedAt <= then) return REFUNDED
      return heardAt <= then ? PAID : closesAt <= then ? CLOSED : this.firstStatus
    }
    const list = made.map(([number, payment]) => [number, paymentStatus(statusOf(payment))] as const)
    this.evidence.noteList(new Map(list), this.now, this.now)
  }

  private readLog(): void {
    const seen = this.sales.filter(({ mallId, at }) => mallId > 0 && at <= this.now - this.logLag)
    const log = seen.map(({ mallId, at }, index) => ({ id: `${index}`, mallId, soldAt: at + this.logSkew }))
    this.evidence.noteLog(log, this.now, this.now)
  }

  private fault(text: string): void {
    if (!this.faults.has(text)) this.note(`FAULT: ${text}`)
    this.faults.add(text)
  }

  private note = (text: string) => void this.trail.push(`${this.now / 1000 - 1000}s ${text}`)
  private pick = <T>(choices: readonly T[]): T => choices[Math.floor(this.chance() * choices.length)]!
}

/** `WORLD_SEEDS=501+20000` plays twenty thousand other evenings, from seed 501 on. */
test('each sale is found, and no payment is judged wrongly, even if answers are late, lost or have wrong times', () => {
  const wrong: string[] = []
  for (const seed of seeds(500)) {
    const course = new Course(seed)
    course.pass(120, true)
    course.pass(150, false)
    course.end()
    if (course.faults.size > 0) wrong.push([`seed ${seed}`, ...course.trail].join('\n'))
  }
  expect(wrong.length, wrong.join('\n\n')).toBe(0)
}, 600_000)
