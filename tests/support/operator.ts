import type { Order, Sale } from '../../server/http/goods'
import { purchase } from '../../server/http/mall'
import { Refusal } from '../../server/http/refusal'
import { dateText, timeOf } from '../../src/sdk/http/calendar'
import type { World } from './world'

/** The payment codes of the operator's own page, of an aggregator's page and SDK, and of a link outside the app. */
export const PAY_BY = { page: 108, aggregator: 65, sdk: 78, link: 115 }

/** The numbers of three statuses in the payment list. */
const [PAID, REFUNDED, CLOSED] = [1, 2, 3]

/** How long the payment list calls a payment paid before its money is given back. */
const UNTIL_REFUND = 3000

type Listed = { order_no: string; recharge_time: string; recharge_status_enum: number }
type Logged = { sale_time: string }

/**
 * Makes our back end sell as other operators do. It doesn't use `world.trouble`, so a test can set that as well. All
 * times are in milliseconds.
 */
export class Operator {
  payCode = PAY_BY.page
  /** Whether the pay page tells the app that it has been paid. */
  reports = true
  /**
   * Which requests are answered with `failure`, as by a gateway in front of the API, although they have been carried
   * out.
   */
  fails: (url: string) => boolean = () => false
  failure: object = { message: 'upstream timed out' }
  /** How long after a payment the operator hears of it. */
  payLag = 0
  /** The numbers of the payments whose money the operator gives back. They bring nothing. */
  readonly refunds = new Set<string>()
  /** How long after the premium coin of a payment the mall sells the item for it. */
  saleLag = 0
  /** By how much the sales log is late. */
  logLag = 0
  /** By how much the times in the sales log are ahead of the real ones; below 0 they are behind. */
  logSkew = 0
  /** By how much the payment list is late. */
  listLag = 0
  /** The status with which a payment begins in the payment list. */
  firstStatus = 4
  /** How old an unpaid payment gets before it is closed. Then nobody can pay it any more. */
  patience = Number.POSITIVE_INFINITY
  /** The pay links that the app has handed to the browser. */
  readonly links: string[] = []
  /** Called when the mall has sold the item of a payment. */
  onSale: (paymentNumber: string, sale: Sale) => void = () => {}
  /** When the operator has heard of each payment, by its number. */
  private readonly heardAt = new Map<string, number>()

  constructor(private readonly world: World) {
    const { backend } = world.server
    const answer = backend.request.bind(backend)
    backend.request = async (request) => {
      const { method, url } = request
      const payment = method === 'POST' && url.includes('/till') && this.payment(url)
      if (payment && !payment.isPaid && !this.isClosed(payment))
        this.later(this.payLag, () => this.hear(payment, () => answer(request)))
      const reply = await answer(payment ? { ...request, method: 'GET' } : request)
      const says = (body: object) => ({ ...reply, body: JSON.stringify(body) })
      if (this.fails(url)) return says(this.failure)
      if (url.includes('/payment/usable')) return says({ code: 200, data: { payment_type: this.payCode } })
      if (!/order_list|mall_sale_log/.test(url)) return reply
      const { data, ...more } = JSON.parse(String(reply.body))
      if (!data) return reply
      return says({ ...more, data: url.includes('order_list') ? this.list(data) : { records: this.log(data.records) } })
    }
  }

  /** Begins to collect `links`. Call it when the app is open. */
  followLinks(): void {
    this.world.app.host.actions.openUrl = (url) => void (url.includes('/till') && this.links.push(url))
  }

  isClosed({ time, number }: Order): boolean {
    return !this.heardAt.has(number) && this.world.clock.now() >= time + this.patience
  }

  private payment(url: string): Order | undefined {
    const number = new URL(url).searchParams.get('order_no')
    const { accounts } = this.world.server.backend
    return accounts.get(Number.parseInt(number ?? '', 10))?.goods.orders.find((each) => each.number === number)
  }

  private later(ms: number, run: () => void): void {
    if (ms > 0) this.world.clock.setTimeout(run, ms)
    else run()
  }

  /** `settle` brings the payment's premium coin. The item is taken out of the payment, because it may be sold later. */
  private hear(payment: Order, settle: () => void): void {
    const { number, mallItemId } = payment
    const { clock, server } = this.world
    this.heardAt.set(number, clock.now())
    if (this.refunds.has(number)) return
    payment.mallItemId = 0
    settle()
    if (mallItemId === 0) return
    this.later(this.saleLag, () => {
      const account = server.backend.accounts.get(Number.parseInt(number, 10))!
      try {
        purchase(server.backend.world, account, { id: mallItemId, count: 1 })
        this.onSale(number, account.goods.sales.at(-1)!)
      } catch (error) {
        // The player can't have the item any more, so he keeps the premium coin.
        if (!(error instanceof Refusal)) throw error
      }
    })
  }

  private list(payments: Listed[]): Listed[] {
    const then = this.world.clock.now() - this.listLag
    return payments
      .filter(({ recharge_time }) => timeOf(recharge_time) <= then)
      .map((payment) => {
        const { order_no, recharge_time, recharge_status_enum } = payment
        const heardAt = this.heardAt.get(order_no) ?? (recharge_status_enum === PAID ? 0 : Number.POSITIVE_INFINITY)
        const isRefunded = this.refunds.has(order_no) && heardAt + UNTIL_REFUND <= then
        const isClosed = timeOf(recharge_time) + this.patience <= then
        const unpaid = isClosed ? CLOSED : this.firstStatus
        return { ...payment, recharge_status_enum: isRefunded ? REFUNDED : heardAt <= then ? PAID : unpaid }
      })
  }

  private log(sales: Logged[]): Logged[] {
    const then = this.world.clock.now() - this.logLag
    return sales
      .filter(({ sale_time }) => timeOf(sale_time) <= then)
      .map((sale) => ({ ...sale, sale_time: dateText(timeOf(sale.sale_time) + this.logSkew) }))
  }
}
