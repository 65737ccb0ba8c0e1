import type { Capability } from '../core/sdk-types'

/** How a vendor's SDK differs from the others. */
export interface Vendor {
  /** What the analytics and the payment codes call it. */
  name: string
  nameChinese: string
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
  /** Its system class can only start and end the app. */
  lacksSystem?: true
  /** It says so when it is asked to check a real name; the others keep silent. */
  refusesVerify?: true
  /** Its calls fail now and then without harm. */
  logLevel?: 'warn'
  /** What the log calls it, where that isn't "NativeBridge". */
  logTag?: string
}

const STORE: Capability[] = ['user', 'pay', 'ads', 'system']

/** By the names that the configuration's plug-ins have. */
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
