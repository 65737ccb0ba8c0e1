import { mySelf } from '../../framework/managers/my-self'
import type { Finding } from '../../framework/services/judge'
import { orderOf } from '../../framework/services/mall-order'
import type { MallService, PurchaseRequest, PurchaseResult } from '../../framework/services/mall-service'
import { withWaiting } from '../../framework/ui/tell'
import { mvc } from '../../net/core/mvc'
import { clock } from '../../platform/base/clock'
import type { PayWitness } from '../../sdk/core/sdk-types'
import { UNCONFIRMED } from '../../sdk/pay/pay-error'
import { AppEvent } from '../../shell/common/app-event'
import { Delivery, type Goods } from './late-delivery'

/** Told to a player who has paid and whose goods haven't been seen yet. */
const PAID = '支付成功，到账可能稍有延迟'

/** Whether the app itself has found out that the payment was made. */
const isMade = ({ end, isPaid }: Finding): boolean => isPaid || end !== 'unknown'

const notYet = (message: string): PurchaseResult => ({ isRecharge: true, success: false, message })
/** The player has read what is to be said, or will be told of his goods. */
const TOLD: PurchaseResult = { isRecharge: true, success: false, handedOver: true }

/**
 * Watches the payments that the player begins in one payment window. Each payment becomes an order of its own, because
 * the player may still pay it later, on a page or link that is open elsewhere. Each paid order brings its own goods,
 * and the player is told of the goods. The SDK calls the methods of `PayWitness`.
 */
export class PayWindow implements PayWitness {
  private close = () => {}
  /** Resolves when a payment is known to be made that the SDK hasn't reported. The payment window closes then. */
  readonly paid = new Promise<void>((resolve) => (this.close = resolve))
  private readonly buyer = mySelf.UID
  /** The delivery of the payment that was begun last. */
  private latest?: Delivery
  /** The last payment whose page, link or SDK has opened. The player can pay it at any time, and may have paid it. */
  private offered?: Delivery
  /** The value of `offered` when the player last read that he may have paid. He isn't told that twice. */
  private doubted?: Delivery
  /** An earlier payment, from any window, that turned out to be made. The player needn't pay again. */
  private earlier?: Delivery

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
  }

  expect(): void {
    this.offered = this.latest
  }

  givenUp(): boolean {
    this.doubted = this.offered
    return !!this.offered
  }

  async findOut(): Promise<boolean> {
    this.expect()
    const { latest } = this
    if (!latest) return false
    latest.paid.then(() => {
      // If the player has begun a newer payment meanwhile, `earlier` keeps the app from counting the newer one as paid.
      if (latest !== this.latest) this.earlier ??= latest
      this.close()
    })
    const isFound = isMade(await latest.findOut())
    if (!isFound) this.doubted = latest
    return isFound
  }

  /**
   * Runs the payment window. The result is a success only when the goods have come. If they come later, the payment's
   * `Delivery` tells the player.
   */
  async pay(pay: (witness: PayWitness) => Promise<PurchaseResult>): Promise<PurchaseResult> {
    Delivery.onLate = (late) => this.forgo(late)
    let result = await pay(this)
    const { latest, earlier, offered } = this
    if (result.cancelled && offered) result = offered === this.doubted ? TOLD : notYet(UNCONFIRMED)
    if (earlier || !latest || !(latest === offered || result.success)) {
      this.leaveLatest()
      if (!earlier) return result
      return earlier.finding.end === 'unknown' ? notYet(PAID) : TOLD
    }
    const end = await this.endOf(latest, result)
    if (!end.success || mySelf.UID !== this.buyer) latest.follow()
    return end
  }

  private async endOf(latest: Delivery, result: PurchaseResult): Promise<PurchaseResult> {
    if (result.success) {
      // What the app hasn't found out itself, the pay page or the SDK has reported.
      if (!isMade(latest.finding)) latest.order.reportedAt = clock.now()
      await withWaiting(latest.findOut())
    }
    const { end, isPaid } = latest.finding
    if (end === 'come') return { isRecharge: true, success: true, rewards: await withWaiting(latest.take()) }
    if (end === 'unsold') return notYet(latest.wordsOfZb())
    return isPaid || result.success ? notYet(PAID) : result
  }

  /**
   * Closes the window, and withdraws the alert that offers its link, if an earlier payment has just brought the same
   * goods. Otherwise the player could pay twice. One piece of an item and several pieces of it (`complete`) don't count
   * as the same goods.
   */
  private forgo(late: Delivery): void {
    const { order, goods } = late
    const isSame = order.mallId === (this.request.mallId ?? 0) && goods.name === this.goods.name
    if (!isSame || !goods.complete !== !this.goods.complete) return
    this.earlier = late
    this.close()
    mvc.send(AppEvent.PaymentForgone)
  }

  /** Stops waiting for the latest payment. The app follows it further only if the player can pay it. */
  private leaveLatest(): void {
    const { latest } = this
    if (latest === this.offered) latest?.follow()
    else if (latest) this.mall.orders.drop(latest.order)
  }
}
