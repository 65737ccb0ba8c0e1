import { type PayReport, readOrder } from '../core/pay-report'
import { getPlugin } from '../core/plugins'
import { sdk } from '../core/ports'
import { ErrorCode } from '../core/sdk-defs'
import type { Callbacks, Fields, PayItem, PayMethod, PayPlugin, PayWitness } from '../core/sdk-types'
import { failureText } from '../http/failure-text'
import { failureOf, NO_ORDER, PayError } from './pay-error'

export interface PayContext {
  itemInfo: PayItem
  meta: PayMethod
  /** The screen on which the player chose the method. */
  comp?: { dispose(): void } | null
  /** Tells the caller of this payment, if he still waits for it. */
  paid(result: PayResult): void
  witness?: PayWitness
  /** Aborted when the player has given this attempt up: nothing that takes money opens after that. */
  signal?: AbortSignal
  /** The payment code that the server named, where it was asked. */
  usablePayments?: number
}

/** What the caller of the payment hears of its success. */
export interface PayResult {
  rechargeOrderNo: unknown
  thirdOrderId: unknown
}

export interface Order extends Fields {
  msg?: string
  data?: Fields | null
}

/** Asks the server; its refusal becomes the payment's failure. */
export const askServer = <T>(send: (callbacks: Callbacks<T>) => void): Promise<T> =>
  new Promise((success, refuse) =>
    send({
      success,
      fail: (code, message) =>
        refuse(new PayError(ErrorCode.PAY_IAP_ORDER_INFO_ERROR, failureText(code, message, NO_ORDER), message)),
    }),
  )

/** The item's own fields win over ours. */
export const orderBody = (item: PayItem, fields: Fields = {}): Fields => ({
  platform: sdk.api.getPlatform(),
  ...fields,
  ...item,
})

export async function createOrder(
  { signal, witness }: PayContext,
  report: PayReport,
  send: (callbacks: Callbacks<Order>) => void,
): Promise<Order> {
  const order = await askServer(send).catch((error: Error) => {
    report.orderFailed(error.message)
    throw error
  })
  report.orderCreated(order)
  signal?.throwIfAborted()
  witness?.created(readOrder(order).recharge_order_no)
  return order
}

/** The channel's own SDK takes the money. */
export async function payByPlugin(
  context: PayContext,
  report: PayReport,
  name: string,
  order: Order,
): Promise<PayResult> {
  report.pluginStarted()
  const { signal, witness } = context
  // Who gives up waiting may pay all the same.
  const leave = () => witness?.expect()
  signal?.addEventListener('abort', leave)
  try {
    await callPlugin(getPlugin(name, 'pay'), order)
    report.pluginPaid()
  } catch (error) {
    report.pluginFailed((error as Error).message)
    const failure = await failureOf(error, witness)
    if (failure) throw failure
  } finally {
    signal?.removeEventListener('abort', leave)
  }
  return succeed(context, report, order)
}

/** A cancel inside the plug-in is a failure like any other here; only a time-out isn't. */
const callPlugin = (plugin: PayPlugin | undefined, order: Order): Promise<unknown> =>
  new Promise((success, refuse) => {
    if (!plugin) throw new PayError(ErrorCode.PAY_ERROR_NO_PLUGIN, '支付插件未配置')
    const { PAY_ERROR, PAY_IAP_OZNA_TIME_OUT } = ErrorCode
    const fail = (code: number, message: string) =>
      refuse(new PayError(code === PAY_IAP_OZNA_TIME_OUT ? code : PAY_ERROR, message))
    plugin.pay(order, { success, fail })
  })

/** Reports the paid order, tells the caller and closes the screen. */
export function succeed({ comp, paid }: PayContext, report: PayReport, order: Order): PayResult {
  const result = {
    rechargeOrderNo: readOrder(order).recharge_order_no,
    thirdOrderId: order.third_order_id ?? order.data?.third_order_id,
  }
  report.completed()
  paid(result)
  comp?.dispose()
  return result
}
