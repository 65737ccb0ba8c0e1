import { type PayReport, readPayment } from '../core/pay-report'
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
  /** Reports the success to the caller of this payment, unless the payment has been cancelled meanwhile. */
  paid(result: PayResult): void
  witness?: PayWitness
  /** Aborted when the player cancels this attempt to pay. After that, no page or SDK that takes money may open. */
  signal?: AbortSignal
  /** The payment code that the server has chosen, if the method has several. */
  usablePayments?: number
}

/** The result that the caller of a successful payment gets. */
export interface PayResult {
  rechargeOrderNo: unknown
  thirdOrderId: unknown
}

export interface Payment extends Fields {
  data?: Fields | null
}

/** Sends a request to the server. If the server refuses the request, the promise rejects with a `PayError`. */
export const askServer = <T>(send: (callbacks: Callbacks<T>) => void): Promise<T> =>
  new Promise((success, refuse) =>
    send({
      success,
      fail: (code, message) =>
        refuse(new PayError(ErrorCode.PAY_IAP_ORDER_INFO_ERROR, failureText(code, message, NO_ORDER), message)),
    }),
  )

/** The body of a request for a payment. The item's own fields override `fields`. */
export const paymentBody = (item: PayItem, fields: Fields = {}): Fields => ({
  platform: sdk.api.getPlatform(),
  ...fields,
  ...item,
})

export async function createPayment(
  { signal, witness }: PayContext,
  report: PayReport,
  send: (callbacks: Callbacks<Payment>) => void,
): Promise<Payment> {
  const payment = await askServer(send).catch((error: Error) => {
    report.paymentRefused(error.message)
    throw error
  })
  report.paymentCreated(payment)
  signal?.throwIfAborted()
  witness?.created(readPayment(payment).recharge_order_no)
  return payment
}

/** Lets the channel's own SDK take the money. */
export async function payByPlugin(
  context: PayContext,
  report: PayReport,
  name: string,
  payment: Payment,
): Promise<PayResult> {
  report.pluginStarted()
  const { signal, witness } = context
  // A player who cancels the waiting can still pay in the channel's SDK, so tell `witness` to expect the money.
  const leave = () => witness?.expect()
  signal?.addEventListener('abort', leave)
  try {
    await callPlugin(getPlugin(name, 'pay'), payment)
    report.pluginPaid()
  } catch (error) {
    report.pluginFailed((error as Error).message)
    const failure = await failureOf(error, witness)
    if (failure) throw failure
  } finally {
    signal?.removeEventListener('abort', leave)
  }
  return succeed(context, report, payment)
}

/**
 * Lets the plug-in take the money. If the plug-in reports a time-out, the error keeps that code. All other failures
 * that the plug-in reports, also a cancelled payment, get the code PAY_ERROR.
 */
const callPlugin = (plugin: PayPlugin | undefined, payment: Payment): Promise<unknown> =>
  new Promise((success, refuse) => {
    if (!plugin) throw new PayError(ErrorCode.PAY_ERROR_NO_PLUGIN, '支付插件未配置')
    const { PAY_ERROR, PAY_IAP_OZNA_TIME_OUT } = ErrorCode
    const fail = (code: number, message: string) =>
      refuse(new PayError(code === PAY_IAP_OZNA_TIME_OUT ? code : PAY_ERROR, message))
    plugin.pay(payment, { success, fail })
  })

/** Ends a successful payment: reports it to the analytics, calls `paid` and closes the payment screen. */
export function succeed({ comp, paid }: PayContext, report: PayReport, payment: Payment): PayResult {
  const result = {
    rechargeOrderNo: readPayment(payment).recharge_order_no,
    thirdOrderId: payment.third_order_id ?? payment.data?.third_order_id,
  }
  report.completed()
  paid(result)
  comp?.dispose()
  return result
}
