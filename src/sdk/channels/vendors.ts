import type { Capability } from '../core/sdk-types'

/** How a vendor's SDK differs from the others. */
export interface Vendor {
  /** The vendor's name for the analytics and the payment codes. */
  name: string
  nameChinese: string
  offers: Capability[]
  /**
   * How the SDK answers its start. `plain`: not at all. `logged`: the answer is only logged. `flagged`: logins and
   * payments are refused until it has reported success.
   */
  start: 'plain' | 'logged' | 'flagged'
  /** The folder of its Android classes, if that isn't the plug-in's name. */
  folder?: string
  /** How its class names begin on iOS and macOS. Vendors without a prefix support only Android. */
  applePrefix?: string
  /** The app may end its own process. */
  mayKill?: true
  /** The SDK can tell from which advertisement the player has come. */
  tracks?: true
  /** Code 5 of a payment is an ordinary failure. With the other vendors it is a time-out. */
  lacksTimeOut?: true
  /** The SDK can start and end the app, but gives no access to the device (see `BareSystemAdapter`). */
  lacksSystem?: true
  /** Asked to check the player's real name, the SDK refuses. The SDKs of the other vendors don't answer at all. */
  refusesVerify?: true
  /** Its calls fail now and then without harm, so their failures are only logged as warnings. */
  logLevel?: 'warn'
  /** The tag of its log lines, if that isn't "NativeBridge". */
  logTag?: string
}

const STORE: Capability[] = ['user', 'pay', 'ads', 'system']

/** The vendors by the names of their plug-ins in the configuration. */
export const VENDORS = new Map<string, Vendor>(
  Object.entries<Vendor>({
    alipay: { name: 'alipay', nameChinese: '支付宝', offers: ['pay'], start: 'flagged' },
    honor: {
      name: 'honor',
      nameChinese: '荣耀',
      offers: ['user', 'pay', 'system'],
      start: 'plain',
      mayKill: true,
      lacksTimeOut: true,
      lacksSystem: true,
    },
    huawei: { name: 'HuaWei', nameChinese: '华为', offers: STORE, start: 'plain', tracks: true },
    vivo: {
      name: 'Vivo',
      nameChinese: 'Vivo',
      offers: STORE,
      start: 'plain',
      folder: 'vivoNet',
      mayKill: true,
      logLevel: 'warn',
    },
    wechat: {
      name: 'wechat',
      nameChinese: '微信',
      offers: ['user', 'pay', 'system'],
      start: 'flagged',
      applePrefix: 'PluginWechat',
    },
    xiaomi: { name: 'XiaoMi', nameChinese: '小米', offers: STORE, start: 'logged', mayKill: true, refusesVerify: true },
    sentry: {
      name: 'sentry',
      nameChinese: '哨兵',
      offers: ['crash'],
      start: 'flagged',
      applePrefix: 'PluginSentry',
      logTag: 'Sentry',
    },
    thinkingdata: {
      name: 'thinkingdata',
      nameChinese: '数数',
      offers: ['analytics'],
      start: 'flagged',
      applePrefix: 'PluginThinkingData',
      logTag: 'ThinkingData',
    },
  }),
)
