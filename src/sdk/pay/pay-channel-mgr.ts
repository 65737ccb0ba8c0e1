/**
 * How the player pays. 'sdk': in a channel's SDK. 'web': on the operator's own page. The other types go through an
 * aggregator, a service that bundles ways to pay: 'agg' on its page, 'aggsdk' in its SDK, 'aggweblink' by a link.
 */
export type PayApiType = 'sdk' | 'agg' | 'aggsdk' | 'aggweblink' | 'web'

export interface PayChannelData {
  /** The payment code, which is the server's number for a way to pay. */
  mcode: number
  channel: string
  /** The server's name for the provider at which the payment is created. */
  platform: string
  name: string
  apiType: PayApiType
}

const ROWS: [mcode: number, channel: string, platform: string, name: string, apiType: PayApiType][] = [
  [2, 'alipay', 'alipay', '支付宝', 'sdk'],
  [15, 'wechat', 'wechat', '微信支付', 'sdk'],
  [24, 'ios', 'ios', '苹果支付', 'sdk'],
  [26, 'huawei', 'huawei', '华为支付', 'sdk'],
  [27, 'oppo', 'oppo', 'Oppo支付', 'sdk'],
  [28, 'vivo', 'vivo', 'Vivo支付', 'sdk'],
  [29, 'xiaomi', 'xiaomi', '小米支付', 'sdk'],
  [64, 'fuiou_alipay', 'fuiou', '富友_支付宝', 'agg'],
  [65, 'fuiou_wechat', 'fuiou', '富友_微信支付', 'agg'],
  [66, 'fuiou_jsapi', 'fuiou', '富友_公众号支付', 'agg'],
  [67, 'fuiou_fwc', 'fuiou', '富友_支付宝小程序', 'agg'],
  [68, 'fuiou_letpay', 'fuiou', '富友_微信小程序', 'agg'],
  [69, 'yop_wechat_mini_program', 'yoppay', '易宝-微信小程序', 'agg'],
  [70, 'yop_wechat_user_scan', 'yoppay', '易宝-微信扫码', 'agg'],
  [71, 'yop_wechat_offiaccount', 'yoppay', '易宝-微信公众号', 'agg'],
  [72, 'yop_alipay_user_scan', 'yoppay', '易宝-支付宝扫码', 'agg'],
  [75, 'chinaums', 'chinaums', '银联-微信App', 'aggsdk'],
  [76, 'chinaums_h5_pay', 'chinaums', '银联-微信H5', 'agg'],
  [77, 'chinaums_mini_program_pay', 'chinaums', '银联-微信小程序', 'agg'],
  [78, 'yoppay', 'yoppay', '易宝sdk-微信', 'aggsdk'],
  [93, 'fuiou', 'fuiou', '富友小程序-微信', 'aggsdk'],
  [103, 'sumapay', 'sumapay', '丰付支付', 'aggweblink'],
  [108, 'wechat_h5', 'wechat', '微信H5支付', 'web'],
  [111, 'fubei_alipay', 'fubei', '付呗SDK支付', 'aggsdk'],
  [112, 'fubei_h5', 'fubei', '付呗H5支付', 'aggweblink'],
  [115, 'furuyun_alipay_h5', 'furuyun', '付如云支付宝H5', 'aggweblink'],
  [118, 'furuyun_wechat_h5', 'furuyun', '付如云微信H5', 'aggweblink'],
  [120, 'bill99', '99bill', '快钱微信小程序', 'aggsdk'],
]

/** Finds a way to pay by its payment code or its channel. */
export class PayChannelMgr {
  private static readonly instance = new PayChannelMgr()
  private readonly byCode = new Map<number, PayChannelData>()
  private readonly byChannel = new Map<string, PayChannelData>()

  private constructor() {
    for (const [mcode, channel, platform, name, apiType] of ROWS) {
      const row = { mcode, channel, platform, name, apiType }
      this.byCode.set(mcode, row)
      this.byChannel.set(channel, row)
    }
  }

  static getInstance(): PayChannelMgr {
    return PayChannelMgr.instance
  }

  getChannel(code: number): string {
    return this.byCode.get(code)?.channel ?? ''
  }

  getApiType(code: number): PayApiType | undefined {
    return this.byCode.get(code)?.apiType
  }

  getPlatform(code: number): string {
    return this.byCode.get(code)?.platform ?? ''
  }

  getByChannel(name: string): PayChannelData | undefined {
    return this.byChannel.get(name)
  }
}
