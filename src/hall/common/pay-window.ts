import { mySelf } from '../../framework/managers/my-self'
import { orderOf } from '../../framework/services/mall-order'
import type { MallService, PurchaseRequest, PurchaseResult } from '../../framework/services/mall-service'
import { withWaiting } from '../../framework/ui/tell'
import type { PayWitness } from '../../sdk/core/sdk-types'
import { UNCONFIRMED } from '../../sdk/pay/pay-error'
import { Delivery, type Goods } from './late-delivery'

const notYet = (message: string): PurchaseResult => ({ isRecharge: true, success: false, message })

/**
 * The window in which the player is asked to pay. Each payment that he begins there is an order of its own, since each
 * can still be paid later: it has its own sale, and he is told of it.
 */
export class PayWindow implements PayWitness {
  private close = () => {}
  /** Closes the window: the goods have come by themselves. */
  readonly paid = new Promise<void>((resolve) => (this.close = resolve))
  private readonly buyer = mySelf.UID
  private latest?: Delivery
  /** The page or link of the latest payment has opened. */
  private isOffered = false
  /** An earlier payment has brought the same, and the player has been told. */
  private isNeedless = false

  constructor(
    private readonly mall: MallService,
    private readonly request: PurchaseRequest,
    private readonly goods: Goods,
    /** The premium coin that a payment brings. */
    private readonly zb: number,
  ) {}

  created(number: unknown): void {
    this.leaveLatest()
    const order = orderOf(this.request, undefined, { number: String(number ?? ''), zb: this.zb })
    this.latest = new Delivery(this.mall, order, this.goods)
    this.latest.watch()
    this.isOffered = false
  }

  expect(): void {
    this.isOffered = true
  }

  async findOut(): Promise<boolean | undefined> {
    this.expect()
    this.latest?.found.then(this.close)
    const end = (await this.latest?.findOut())?.end
    if (end === 'unpaid') return false
    return end === 'come' || end === 'unsold' || undefined
  }

  /** A success means that the goods are there. What comes later is told by the payment's `Delivery`. */
  async pay(pay: (witness: PayWitness) => Promise<PurchaseResult>): Promise<PurchaseResult> {
    const forgo = (late: Delivery) => this.forgo(late)
    Delivery.onLate = forgo
    const result = await pay(this)
    if (Delivery.onLate === forgo) Delivery.onLate = null
    const { latest } = this
    if (this.isNeedless || !latest || !(this.isOffered || result.success)) {
      this.leaveLatest()
      return this.isNeedless ? { isRecharge: true, success: false, handedOver: true } : result
    }
    const end = await this.endOf(latest, result)
    if (!end.success || mySelf.UID !== this.buyer) latest.follow()
    return end
  }

  private async endOf(latest: Delivery, result: PurchaseResult): Promise<PurchaseResult> {
    if (result.success) {
      // Unless the app has closed the window itself, the page has said so.
      latest.order.isSaidPaid = !latest.isFound
      await withWaiting(latest.findOut())
    }
    const { end, isPaid } = latest.finding
    if (end === 'come') return { isRecharge: true, success: true, rewards: await withWaiting(latest.take()) }
    if (end === 'unsold') return notYet(latest.wordsOfZb())
    if (isPaid || result.success) return notYet('支付成功，到账可能稍有延迟')
    return result.cancelled && end !== 'unpaid' ? notYet(UNCONFIRMED) : result
  }

  /** What was paid a while ago isn't paid again. One isn't several. */
  private forgo({ order, goods }: Delivery): void {
    const isSame = order.mallId === (this.request.mallId ?? 0) && goods.name === this.goods.name
    if (!isSame || !goods.complete !== !this.goods.complete) return
    this.isNeedless = true
    this.close()
  }

  private leaveLatest(): void {
    const { latest } = this
    if (this.isOffered) latest?.follow()
    else if (latest) this.mall.orders.drop(latest.order)
  }
}
