import { serverNow } from '../../net/core/server-clock'
import { isNative } from '../../platform/host/bridge'
import { host } from '../../platform/host/host'
import { ToviBridge } from '../bridge/tovi-bridge'
import { PayReport, readPayment } from '../core/pay-report'
import { getPlugin } from '../core/plugins'
import { sdk } from '../core/ports'
import { ErrorCode, PAID_LINK } from '../core/sdk-defs'
import { PayChannelMgr } from './pay-channel-mgr'
import { PayError, UNCONFIRMED } from './pay-error'
import { createPayment, type PayContext, type Payment, payByPlugin, paymentBody, succeed } from './pay-steps'

/**
 * One way to pay. `execute` resolves when the payment is made or goes on outside the app, and fails with a `PayError`.
 */
export interface PayStrategy {
  execute(context: PayContext): Promise<unknown>
}

/** Creates the payment at the operator; the channel's own SDK takes the money. */
export class OznaPayStrategy implements PayStrategy {
  async execute(context: PayContext) {
    const { itemInfo, meta, usablePayments } = context
    const report = new PayReport(itemInfo, meta.method, usablePayments)
    const payment = await createPayment(context, report, (callbacks) =>
      sdk.api.appPay({ platform: meta.method, body: paymentBody(itemInfo), ...callbacks }),
    )
    return payByPlugin(context, report, meta.method, payment)
  }
}

async function aggregatedPayment(context: PayContext) {
  const { itemInfo, usablePayments = 0 } = context
  const platform = PayChannelMgr.getInstance().getPlatform(usablePayments)
  const report = new PayReport(itemInfo, platform, usablePayments)
  const payment = await createPayment(context, report, (callbacks) =>
    sdk.api.aggPay({ platform, body: paymentBody(itemInfo, { payment_type: usablePayments }), ...callbacks }),
  )
  return { report, payment }
}

/** A browser opens only web pages. A native app also passes links on to other apps. */
function paymentLink(payment: Payment): string {
  const link = String(payment.url ?? payment.html ?? payment.prePayTn).trim()
  // A link without a scheme, such as "//host/path", leads to a web page too.
  if (link.startsWith('/')) return new URL(link, host.facts.address).href
  const isLink = isNative() ? /^[\w+.-]+:/ : /^https?:/i
  if (!isLink.test(link)) throw new PayError(ErrorCode.PAY_IAP_AGG_PAY_FAILED, '未获取到支付链接')
  return link
}

/**
 * Shows the web page on which the player pays. Not every page reports a payment to the app. If the player closes the
 * page without such a report, `witness` is asked whether the money has arrived.
 */
async function payOnPage(context: PayContext, report: PayReport, payment: Payment, url: string) {
  const { witness, signal } = context
  witness?.expect()
  const isReported = await new Promise<boolean>((end) =>
    sdk.ui.showWebScene({ url, signal, onClose: () => end(false), paySuccessed: () => end(true) }),
  )
  if (isReported || (await witness?.findOut())) return succeed(context, report, payment)
  throw new PayError(ErrorCode.PAY_IAP_AGG_PAY_FAILED, UNCONFIRMED)
}

/**
 * Creates the payment at an aggregator, a service that bundles ways to pay. With the type 'aggsdk', the player pays in
 * an SDK if the app has the plug-in for it. Otherwise he pays on the aggregator's web page.
 */
export class AggPayStrategy implements PayStrategy {
  constructor(private readonly apiType: 'agg' | 'aggsdk') {}

  async execute(context: PayContext) {
    const { report, payment } = await aggregatedPayment(context)
    const channel = PayChannelMgr.getInstance().getChannel(context.usablePayments ?? 0)
    if (this.apiType === 'aggsdk' && getPlugin(channel, 'pay')) return payByPlugin(context, report, channel, payment)
    return payOnPage(context, report, payment, paymentLink(payment))
  }
}

/**
 * Creates the payment at an aggregator, a service that bundles ways to pay, and opens its web page outside the app.
 * The app isn't told whether the player pays there.
 */
export class AggWebLinkStrategy implements PayStrategy {
  async execute(context: PayContext) {
    const { payment } = await aggregatedPayment(context)
    const url = paymentLink(payment)
    context.witness?.expect()
    ToviBridge.openUrl(url)
    sdk.api.notifyPayHandedOver()
    context.comp?.dispose()
  }
}

/** Creates the payment at the operator, whose web page takes the money. */
export class WebPayStrategy implements PayStrategy {
  async execute(context: PayContext) {
    const { itemInfo, meta, usablePayments } = context
    if (!meta.payUrl) throw new PayError(ErrorCode.PAY_ERROR, '未配置支付链接')
    const report = new PayReport(itemInfo, meta.method, usablePayments)
    const payment = await createPayment(context, report, (callbacks) =>
      sdk.api.webOrder({ body: paymentBody(itemInfo), ...callbacks }),
    )
    return payOnPage(context, report, payment, payPage(meta.payUrl, payment))
  }
}

function payPage(payUrl: string, payment: Payment): string {
  const user = sdk.core.getLastUserInfo()
  const values = {
    order_no: readPayment(payment).recharge_order_no,
    t: serverNow(),
    userId: user?.user_id ?? 0,
    token: user?.oauth_token ?? '',
    appid: sdk.core.config.appId,
    scheme: PAID_LINK,
  }
  const query = Object.entries(values).map(([name, value]) => `${name}=${encodeURIComponent(String(value ?? ''))}`)
  return `${payUrl}?${query.join('&')}`
}
