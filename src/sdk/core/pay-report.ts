import { clock } from '../../platform/base/clock'
import { sendEvent } from './fan-out'
import { secondsSince } from './request-timing-stats'
import type { Fields, PayItem } from './sdk-types'

/**
 * Reads the data of a new payment from the server's reply. Each field is either in the reply itself or in its `data`.
 */
export function readPayment(reply: unknown) {
  const own = (reply ?? {}) as Fields
  const inner = (own.data ?? {}) as Fields
  const field = (name: string) => own[name] ?? inner[name]
  return {
    recharge_order_no: field('recharge_order_no'),
    product_name: field('product_name'),
    price: field('price'),
    product_id: field('product_id'),
  }
}

/**
 * Reports the steps of one payment to the analytics. Create the report when the payment is requested, because the
 * duration of the payment is measured from then. Only the plug-in's own duration begins with `pluginStarted`.
 */
export class PayReport {
  private readonly start = clock.now()
  private pluginStart = 0
  private payment: Partial<ReturnType<typeof readPayment>> = {}

  /** `typeName`: the provider or the pay method. `subTypeId`: the payment code, if there is one. */
  constructor(
    private readonly item: PayItem,
    private readonly typeName: string,
    private readonly subTypeId?: number,
  ) {
    sendEvent('tovi_send_create_order_request', {
      ...this.base,
      recharge_name: item.service_pay_title,
      tovi_recharge_is_auto_exchange: item.auto_exchange_check,
    })
  }

  paymentRefused(reason?: string): void {
    sendEvent('tovi_receive_create_order_result', {
      ...this.base,
      tovi_request_time_consuming: secondsSince(this.start),
      tovi_recharge_amount_type: this.item.currency,
      tovi_request_is_success: false,
      tovi_request_fail_reason: reason ?? '',
    })
  }

  paymentCreated(reply: unknown): void {
    const { item } = this
    this.payment = readPayment(reply)
    sendEvent('tovi_receive_create_order_result', {
      ...this.purchase,
      recharge_name: this.payment.product_name,
      tovi_request_time_consuming: secondsSince(this.start),
      tovi_request_is_success: true,
    })
    sendEvent('tovi_initiate_payment_order', {
      ...this.base,
      recharge_name: item.service_pay_title,
      tovi_recharge_is_auto_exchange: item.auto_exchange_check,
      auto_exchange_item_id: item.auto_exchange_item_id,
      tovi_recharge_environment: item.recharge_environment,
      recharge_jump_reason: item.recharge_jump_reason,
      mall_item_name: item.mall_item_name,
      mall_item_price: item.mall_item_price,
      open_scenes: item.open_scenes,
      buy_scenes: item.buy_scenes,
      tovi_payment_sub_type_id: this.subTypeId,
    })
  }

  pluginStarted(): void {
    this.pluginStart = clock.now()
    sendEvent('ozna_start_recharge', this.purchase)
  }

  pluginFailed(reason?: string): void {
    sendEvent('ozna_complete_recharge', {
      ...this.purchase,
      ozna_is_success: false,
      ozna_fail_reason: reason ?? '',
      ozna_time_consuming: secondsSince(this.pluginStart),
    })
  }

  pluginPaid(): void {
    sendEvent('ozna_complete_recharge', {
      ...this.purchase,
      ozna_is_success: true,
      ozna_time_consuming: secondsSince(this.pluginStart),
    })
  }

  /** Reports that the whole payment has succeeded. A failure is reported by `ToviApi.notifyPayFail`. */
  completed(): void {
    const { item } = this
    sendEvent('tovi_complete_recharge', {
      ...this.purchase,
      tovi_recharge_environment: item.recharge_environment,
      tovi_recharge_is_auto_exchange: item.auto_exchange_check,
      tovi_time_consuming: secondsSince(this.start),
      tovi_recharge_deal_num: item.tovi_recharge_deal_num,
      tovi_open_scenes: item.open_scenes,
      tovi_buy_scenes: item.buy_scenes,
      auto_exchange_item_id: item.auto_exchange_item_id,
      mall_item_name: item.mall_item_name,
      mall_item_price: item.mall_item_price,
      tovi_recharge_jump_reason: item.recharge_jump_reason,
      tovi_payment_sub_type_id: this.subTypeId,
      tovi_is_success: true,
    })
  }

  private get base(): Fields {
    return { recharge_id: this.item.recharge_id, tovi_payment_type_name: this.typeName }
  }

  private get purchase(): Fields {
    return {
      ...this.base,
      recharge_name: this.item.service_pay_title,
      payment_order_id: this.payment.recharge_order_no,
      tovi_recharge_num: this.payment.price,
      tovi_recharge_amount_type: this.item.currency,
      product_id: this.payment.product_id,
    }
  }
}
