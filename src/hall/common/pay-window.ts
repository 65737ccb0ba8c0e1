import { mySelf } from '../../framework/managers/my-self'
import { orderOf } from '../../framework/services/mall-order'
import type { MallService, PurchaseRequest, PurchaseResult } from '../../framework/services/mall-service'
import { withWaiting } from '../../framework/ui/tell'
import type { PayWitness } from '../../sdk/core/sdk-types'
import { UNCONFIRMED } from '../../sdk/pay/pay-error'
import { Delivery, type Goods } from './late-delivery'

const notYet = (message: string): PurchaseResult => ({ isRecharge: true, success: false, message })

/**
 * Watches the payments that the player begins in one payment window. Each payment becomes an order of its own, because
 * the player may still pay it later, on a page or link that is open elsewhere. Each paid order brings its own goods,
 * and the player is told of the goods. The SDK calls the methods of `PayWitness`.
 */
export class PayWindow implements PayWitness {
  private close = () => {}
  /** Resolves when the goods have come although the SDK hasn't reported a payment. The payment window closes then. */
  readonly paid = new Promise<void>((resolve) => (this.close = resolve))
  private readonly buyer = mySelf.UID
  /** The delivery of the payment that was begun last. */
  private latest?: Delivery
  /** The page or link of the latest payment has opened, so the player may pay it at any time. */
  private isOffered = false
  /**
   * True if an earlier payment, from this window or another one, has brought the goods. That payment's `Delivery` tells
   * the player of them, and he needn't pay again.
   */
  private isNeedless = false

  constructor(
    private readonly mall: MallService,
    private readonly request: PurchaseRequest,
    private readonly goods: Goods,
    /** The premium coin that each payment brings. */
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
    const { latest } = this
    latest?.found.then(() => {
      // The goods of this payment close the window. If the player has begun a newer payment meanwhile, `isNeedless`
      // keeps the app from counting the newer payment as paid.
      this.isNeedless ||= latest !== this.latest
      this.close()
    })
    const end = (await latest?.findOut())?.end
    if (end === 'unpaid') return false
    return end === 'come' || end === 'unsold' || undefined
  }

  /**
   * Runs the payment window. The result is a success only when the goods have come. If they come later, the payment's
   * `Delivery` tells the player.
   */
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
      // A success normally means that the pay page or the channel's SDK has reported the payment. But if the goods came
      // first, their arrival closed the window, and the payment wasn't reported.
      latest.order.isReportedPaid = !latest.isFound
      await withWaiting(latest.findOut())
    }
    const { end, isPaid } = latest.finding
    if (end === 'come') return { isRecharge: true, success: true, rewards: await withWaiting(latest.take()) }
    if (end === 'unsold') return notYet(latest.wordsOfZb())
    if (isPaid || result.success) return notYet('支付成功，到账可能稍有延迟')
    return result.cancelled && end !== 'unpaid' ? notYet(UNCONFIRMED) : result
  }

  /**
   * Closes the window if an earlier payment has just brought the same goods, so that the player doesn't pay twice. One
   * piece of an item and several pieces of it (`complete`) don't count as the same goods.
   */
  private forgo({ order, goods }: Delivery): void {
    const isSame = order.mallId === (this.request.mallId ?? 0) && goods.name === this.goods.name
    if (!isSame || !goods.complete !== !this.goods.complete) return
    this.isNeedless = true
    this.close()
  }

  /**
   * Stops waiting for the latest payment. If its page or link has opened, the player can still pay, so the app goes on
   * following the order. Otherwise the app forgets the order.
   */
  private leaveLatest(): void {
    const { latest } = this
    if (this.isOffered) latest?.follow()
    else if (latest) this.mall.orders.drop(latest.order)
  }
}
