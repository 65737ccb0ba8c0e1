import { serverNow } from '../../net/core/server-clock'
import { ToviBridge } from '../bridge/tovi-bridge'
import { PayReport, readOrder } from '../core/pay-report'
import { getPlugin } from '../core/plugins'
import { sdk } from '../core/ports'
import { ErrorCode } from '../core/sdk-defs'
import { PayChannelMgr } from './pay-channel-mgr'
import { PayError, UNCONFIRMED } from './pay-error'
import { createOrder, type Order, orderBody, type PayContext, payByPlugin, succeed } from './pay-steps'

/** One way to pay. It ends when the purchase is done or handed over, or fails with a `PayError`. */
export interface PayStrategy {
  execute(context: PayContext): Promise<unknown>
}

/** An order at the operator, paid by the channel's own SDK. */
export class OznaPayStrategy implements PayStrategy {
  async execute(context: PayContext) {
    const { itemInfo, meta, usablePayments } = context
    const report = new PayReport(itemInfo, meta.method, usablePayments)
    const order = await createOrder(context, report, (callbacks) =>
      sdk.api.appPay({ platform: meta.method, body: orderBody(itemInfo), ...callbacks }),
    )
    return payByPlugin(context, report, meta.method, order)
  }
}

async function aggregatedOrder(context: PayContext) {
  const { itemInfo, usablePayments = 0 } = context
  const platform = PayChannelMgr.getInstance().getPlatform(usablePayments)
  const report = new PayReport(itemInfo, platform, usablePayments)
  const order = await createOrder(context, report, (callbacks) =>
    sdk.api.aggPay({ platform, body: orderBody(itemInfo, { payment_type: usablePayments }), ...callbacks }),
  )
  return { report, order }
}

function paymentLink(order: Order): string {
  const link = order.url ?? order.html ?? order.prePayTn
  if (!link) throw new PayError(ErrorCode.PAY_IAP_AGG_PAY_FAILED, '未获取到支付链接')
  return String(link)
}

/**
 * A page that is closed without a word may have been paid: an aggregator's never tells, and a browser doesn't see
 * where the operator's goes.
 */
async function payOnPage(context: PayContext, report: PayReport, order: Order, url: string) {
  const { witness, signal } = context
  witness?.expect()
  const isReported = await new Promise<boolean>((end) =>
    sdk.ui.showWebScene({ url, signal, onClose: () => end(false), paySuccessed: () => end(true) }),
  )
  const isPaid = isReported || (witness ? await witness.findOut() : false)
  if (isPaid) return succeed(context, report, order)
  throw new PayError(ErrorCode.PAY_IAP_AGG_PAY_FAILED, isPaid === false ? order.msg || '支付失败' : UNCONFIRMED)
}

/** An order at an aggregator, paid by its SDK where there is one, else on its web page. */
export class AggPayStrategy implements PayStrategy {
  constructor(private readonly apiType: 'agg' | 'aggsdk') {}

  async execute(context: PayContext) {
    const { report, order } = await aggregatedOrder(context)
    const channel = PayChannelMgr.getInstance().getChannel(context.usablePayments ?? 0)
    if (this.apiType === 'aggsdk' && getPlugin(channel, 'pay')) return payByPlugin(context, report, channel, order)
    return payOnPage(context, report, order, paymentLink(order))
  }
}

/** An order at an aggregator whose page opens outside the app; nobody reports how it ends. */
export class AggWebLinkStrategy implements PayStrategy {
  async execute(context: PayContext) {
    const { order } = await aggregatedOrder(context)
    const url = paymentLink(order)
    context.witness?.expect()
    ToviBridge.openUrl(url)
    sdk.api.notifyPayHandedOver()
    context.comp?.dispose()
  }
}

/** Where the operator's pay page goes when the order is paid. */
const RETURN_LINK = 'qzgame://paySuccessed'

/** An order at the operator, paid on its web page. */
export class WebPayStrategy implements PayStrategy {
  async execute(context: PayContext) {
    const { itemInfo, meta, usablePayments } = context
    if (!meta.payUrl) throw new PayError(ErrorCode.PAY_ERROR, '未配置支付链接')
    const report = new PayReport(itemInfo, meta.method, usablePayments)
    const order = await createOrder(context, report, (callbacks) =>
      sdk.api.webOrder({ body: orderBody(itemInfo), ...callbacks }),
    )
    return payOnPage(context, report, order, payPage(meta.payUrl, order))
  }
}

function payPage(payUrl: string, order: Order): string {
  const user = sdk.core.getLastUserInfo()
  const values = {
    order_no: readOrder(order).recharge_order_no,
    t: serverNow(),
    userId: user?.user_id ?? 0,
    token: user?.oauth_token ?? '',
    appid: sdk.core.config.appId,
    scheme: RETURN_LINK,
  }
  const query = Object.entries(values).map(([name, value]) => `${name}=${encodeURIComponent(String(value ?? ''))}`)
  return `${payUrl}?${query.join('&')}`
}
