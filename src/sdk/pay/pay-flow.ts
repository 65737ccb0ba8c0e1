import { reportError } from '../../platform/base/errors'
import { Waiting } from '../account/waiting'
import { sdk } from '../core/ports'
import { ErrorCode } from '../core/sdk-defs'
import type { PayCallbacks, PayMethod } from '../core/sdk-types'
import { type PayApiType, PayChannelMgr } from './pay-channel-mgr'
import { GIVEN_UP, NO_ORDER, PayError, UNCONFIRMED } from './pay-error'
import { askServer, type PayContext, type PayResult } from './pay-steps'
import { AggPayStrategy, AggWebLinkStrategy, OznaPayStrategy, type PayStrategy, WebPayStrategy } from './strategies'

const strategies: Record<PayApiType, PayStrategy> = {
  sdk: new OznaPayStrategy(),
  agg: new AggPayStrategy('agg'),
  aggsdk: new AggPayStrategy('aggsdk'),
  aggweblink: new AggWebLinkStrategy(),
  web: new WebPayStrategy(),
}

/** A message about a payment stays for this many milliseconds, because the player could pay again below it. */
const TIME_TO_READ = 4000

/**
 * Makes a `PayError` of any error. An unexpected error gets a general text, because its own message would mean nothing
 * to the player.
 */
function asPayError(error: unknown): PayError {
  if (error instanceof PayError) return error
  reportError(error, 'payment')
  return new PayError(ErrorCode.PAY_ERROR, NO_ORDER)
}

const tellPaid = () => sdk.api.forThisPayment((result: PayResult) => sdk.api.notifyPaySuccess(result))

/** Pays without asking the player for a method. */
export async function payDirectly({ itemInfo, witness, fail }: PayCallbacks): Promise<void> {
  const { channel } = sdk.core.config
  if (!channel) {
    fail(ErrorCode.PAY_ERROR, '未配置渠道信息')
    return
  }
  try {
    // Use the item's channel as the pay method, or the app's channel if the item has none. `execute` reports a success
    // by `paid`, so only a failure is reported here.
    const meta = { method: itemInfo.channel || channel, name: '', icon: '', recommended: false }
    await strategies.sdk.execute({ itemInfo, meta, witness, paid: tellPaid() })
  } catch (error) {
    const { code, msg } = asPayError(error)
    fail(code, msg)
  }
}

export const payMethods = (): PayMethod[] => sdk.core.config.tovi?.config?.payChannels ?? []

/** The method that is selected when the screen opens. */
export const firstChoice = (methods: PayMethod[]): PayMethod | undefined =>
  methods.find(({ recommended }) => recommended) ?? methods[0]

/** Pays by the method that the player has chosen. If the method has several payment codes, the server chooses one. */
export async function payByMethod(context: PayContext): Promise<void> {
  const { itemInfo, meta } = context
  if (!meta.payments) {
    await strategies.sdk.execute(context)
    return
  }
  const { payment_type: usablePayments } = await askServer<{ payment_type: number }>((callbacks) =>
    sdk.api.getPaymentUsable({ payment_types: meta.payments, recharge_id: itemInfo.recharge_id ?? 0, ...callbacks }),
  )
  context.signal?.throwIfAborted()
  const apiType = PayChannelMgr.getInstance().getApiType(usablePayments) ?? 'web'
  await strategies[apiType].execute({ ...context, usablePayments })
}

type Confirmation = Pick<PayContext, 'itemInfo' | 'comp' | 'witness'> & { meta?: PayMethod }

/**
 * Pays after the player has confirmed the method. If the payment fails, he is told why and can try again. `attempt` is
 * aborted by the spinner's cancel button, and by the payment screen when it closes.
 */
export async function confirmPayment({ meta, ...order }: Confirmation, attempt = new AbortController()): Promise<void> {
  if (!meta) return
  const { signal } = attempt
  const waiting = new Waiting()
  signal.addEventListener('abort', () => waiting.hide())
  waiting.show({
    showCancel: true,
    onCancel() {
      attempt.abort()
      sdk.ui.showToast(order.witness?.givenUp() ? UNCONFIRMED : GIVEN_UP, TIME_TO_READ)
    },
  })
  try {
    await payByMethod({ ...order, meta, signal, paid: tellPaid() })
  } catch (error) {
    if (!signal.aborted) sdk.ui.showToast(asPayError(error).msg, TIME_TO_READ)
  } finally {
    waiting.hide()
  }
}

export const cancelPayment = (): void => sdk.api.notifyPayFail(ErrorCode.PAY_IAP_CANCEL, GIVEN_UP)
