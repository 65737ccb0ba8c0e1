import type { Capability } from '../core/sdk-types'

/** How a vendor's SDK differs from the others. */
export interface Vendor {
  /** The vendor's name for the analytics and the payment codes. */
  name: string
  nameChinese: string
  offers: Capability[]
  /**
   * How the SDK answers when it is started. `plain`: it doesn't answer. `logged`: its answer is only logged. `flagged`:
   * logins and payments are refused until the SDK has reported a successful start.
   */
  start: 'plain' | 'logged' | 'flagged'
  /** The folder of the vendor's Android classes. If missing, the folder has the plug-in's name. */
  folder?: string
  /** The beginning of the vendor's class names on iOS and macOS. If missing, the vendor supports only Android. */
  applePrefix?: string
  /** Set if the app may end its own process on this vendor's phones. */
  mayKill?: true
  /** The SDK can tell from which advertisement the player has come. */
  tracks?: true
  /**
   * The SDK reports ordinary failures of a payment with the code 5. For all other vendors this code means a time-out.
   */
  lacksTimeOut?: true
  /** The SDK can start and end the app, but gives no access to the device (see `BareSystemAdapter`). */
  lacksSystem?: true
  /** The SDK refuses to check the player's real name. The SDKs of other vendors don't even answer such a request. */
  refusesVerify?: true
  /** 'warn' for a vendor whose calls often fail without harm. The failures of other vendors are logged as errors. */
  logLevel?: 'warn'
  /** The tag of the vendor's lines in the log. If missing, the tag is "NativeBridge". */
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
