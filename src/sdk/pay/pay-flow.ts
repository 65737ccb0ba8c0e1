import { sdk } from '../core/ports'
import { ErrorCode } from '../core/sdk-defs'
import type { PayCallbacks, PayMethod } from '../core/sdk-types'
import { type PayApiType, PayChannelMgr } from './pay-channel-mgr'
import { PayError } from './pay-error'
import { askServer, type PayContext } from './pay-steps'
import { AggPayStrategy, AggWebLinkStrategy, OznaPayStrategy, type PayStrategy, WebPayStrategy } from './strategies'

const strategies: Record<PayApiType, PayStrategy> = {
  sdk: new OznaPayStrategy(),
  agg: new AggPayStrategy('agg'),
  aggsdk: new AggPayStrategy('aggsdk'),
  aggweblink: new AggWebLinkStrategy(),
  web: new WebPayStrategy(),
}

const textOf = (error: unknown): string => (error instanceof Error ? error.message : String(error))

/** Pays without asking the player how. */
export async function payDirectly({ itemInfo, fail }: PayCallbacks): Promise<void> {
  const { channel } = sdk.core.config
  if (!channel) {
    fail(ErrorCode.PAY_ERROR, '未配置渠道信息')
    return
  }
  try {
    // The item's channel brought us here. Its success is told by the strategy.
    const meta = { method: itemInfo.channel || channel, name: '', icon: '', recommended: false }
    await strategies.sdk.execute({ itemInfo, meta })
  } catch (error) {
    fail(error instanceof PayError ? error.code : ErrorCode.PAY_ERROR, textOf(error))
  }
}

export const payMethods = (): PayMethod[] => sdk.core.config.tovi?.config?.payChannels ?? []

/** The method that is chosen before the player chooses. */
export const firstChoice = (methods: PayMethod[]): PayMethod | undefined =>
  methods.find(({ recommended }) => recommended) ?? methods[0]

/** Pays by the chosen method. The server names the payment code where the method has several. */
export async function payByMethod(context: PayContext): Promise<void> {
  const { itemInfo, meta } = context
  if (!meta.payments) {
    await strategies.sdk.execute(context)
    return
  }
  const { payment_type: usablePayments } = await askServer<{ payment_type: number }>((callbacks) =>
    sdk.api.getPaymentUsable({ payment_types: meta.payments, recharge_id: itemInfo.recharge_id ?? 0, ...callbacks }),
  )
  const apiType = PayChannelMgr.getInstance().getApiType(usablePayments) ?? 'web'
  await strategies[apiType].execute({ ...context, usablePayments })
}

/** The player has confirmed. Whatever goes wrong is shown, and he can try again. */
export async function confirmPayment(context: Omit<PayContext, 'meta'> & { meta?: PayMethod }): Promise<void> {
  let overlay: { hide(): void } | undefined
  try {
    overlay = await sdk.ui.showLoading({ showCancel: true, onCancel: () => sdk.ui.showToast('用户取消支付') })
    if (context.meta) await payByMethod({ ...context, meta: context.meta })
  } catch (error) {
    sdk.ui.showToast(textOf(error))
  } finally {
    overlay?.hide()
  }
}

export const cancelPayment = (): void => sdk.api.notifyPayFail(ErrorCode.PAY_IAP_CANCEL, '用户取消支付')
