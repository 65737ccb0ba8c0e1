import type { Capability } from '../core/sdk-types'

/** How a vendor's SDK differs from the others. */
export interface Vendor {
  /** What the analytics and the payment codes call it. */
  name: string
  offers: Capability[]
  /**
   * Its start: `plain` isn't answered, `logged` is answered but goes on anyway, and `flagged` refuses logins and
   * payments until it has succeeded.
   */
  start: 'plain' | 'logged' | 'flagged'
  /** Of its classes on Android, where that isn't the plug-in's name. */
  folder?: string
  /** What its classes begin with on iOS and macOS. The others serve Android only. */
  applePrefix?: string
  /** The app may end its own process. */
  mayKill?: true
  /** It tells by which way the player came to the app. */
  tracks?: true
  /** Its code for a payment that took too long means nothing special. */
  lacksTimeOut?: true
  lacksSystemInfo?: true
  /** Its calls fail now and then without harm. */
  logLevel?: 'warn'
}

const STORE: Capability[] = ['user', 'pay', 'ads', 'system']

/** By the names that the configuration's plug-ins have. */
export const VENDORS = new Map<string, Vendor>(
  Object.entries<Vendor>({
    alipay: { name: 'alipay', offers: ['pay'], start: 'flagged' },
    honor: {
      name: 'honor',
      offers: ['user', 'pay', 'system'],
      start: 'plain',
      mayKill: true,
      lacksTimeOut: true,
      lacksSystemInfo: true,
    },
    huawei: { name: 'HuaWei', offers: STORE, start: 'plain', tracks: true },
    vivo: { name: 'Vivo', offers: STORE, start: 'plain', folder: 'vivoNet', mayKill: true, logLevel: 'warn' },
    wechat: { name: 'wechat', offers: ['user', 'pay', 'system'], start: 'flagged', applePrefix: 'PluginWechat' },
    xiaomi: { name: 'XiaoMi', offers: STORE, start: 'logged', mayKill: true },
    sentry: { name: 'sentry', offers: ['crash'], start: 'flagged', applePrefix: 'PluginSentry' },
    thinkingdata: { name: 'thinkingdata', offers: ['analytics'], start: 'flagged', applePrefix: 'PluginThinkingData' },
  }),
)
