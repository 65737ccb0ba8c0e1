export type Fields = Record<string, unknown>

export interface PluginEntry {
  name: string
  modules?: string[]
  params?: Fields
}

export interface PayMethod {
  method: string
  name: string
  icon: string
  recommended?: boolean
  /** The payment codes from which the server chooses one; absent for a method that pays through its own plug-in. */
  payments?: number[]
  payUrl?: string
}

export interface PermissionRow {
  name: string
  title?: string
  desc: string
}

export interface UserCenterLabel {
  icon: string
  name: string
  /** The page of the user centre that a tap opens, or "service" for customer service. */
  page?: string
}

/** The configuration of the SDK. Keys that the SDK doesn't know are kept as they are. */
export interface SdkConfig {
  appId?: number
  channel?: string
  spm?: string
  stage?: string
  mshost?: string
  appVersion?: string
  resVersion?: string
  tovi?: {
    appType?: string
    appName?: string
    plugins?: PluginEntry[]
    config?: {
      permissions?: PermissionRow[]
      payChannels?: PayMethod[]
      userCenterLabels?: UserCenterLabel[]
    }
  }
  userAgreementUrl?: string
  privacyPolicyUrl?: string
  childrenPrivacyPolicyUrl?: string
  parentalSupervisionAgreementUrl?: string
  forgetPasswordUrl?: string
  customServiceUrl?: string
  [key: string]: unknown
}

/** The result of a login. The account store keeps all of its fields. */
export interface UserRecord extends Fields {
  user_id: number
  oauth_token: string
  /** Date and time as text, in the operator's time zone (UTC+8). */
  oauth_token_expire: string
  refresh_token?: string
  open_id?: string
  is_register?: boolean
  nick_name?: string
  username?: string
  is_harmony?: boolean
  is_real_name?: boolean
}

export type Fail = (code: number, message: string) => void

export interface LoginCallbacks {
  autoLogin?: boolean
  success(user: UserRecord): void
  fail: Fail
}

/** What the player pays for. The SDK sends these fields to the server as they are. */
export interface PayItem extends Fields {
  recharge_id?: number
  item_name?: string
  amount?: number
  open_scenes?: string
  buy_scenes?: string
  recharge_jump_reason?: string
  /** The channel that takes the payment, filled in by `doPay`. */
  channel?: string
}

/**
 * Tells whether a payment has been made. Web pages and links take money without telling the SDK, so the app has to find
 * out whether the money has arrived.
 */
export interface PayWitness {
  /**
   * Called when the server has created a payment with this number, before the page or SDK that takes the money opens.
   */
  created(number: unknown): void
  /** Called when the player may pay without the SDK noticing, for example just before a web page or a link opens. */
  expect(): void
  /**
   * Finds out within a few seconds whether the payment is known to be made. If it isn't, the player may have paid all
   * the same: tell him so.
   */
  findOut(): Promise<boolean>
  /**
   * Called when the player no longer wants to wait. Gives whether he has been where he could pay, also for an earlier
   * payment from the same window. Then he may have paid: tell him so.
   */
  givenUp(): boolean
  /** Resolves when the payment has been made, however late. */
  readonly paid: Promise<void>
}

export interface PayEnd extends Callbacks {
  /** Called when the payment goes on outside the app. The SDK won't learn how it ends. */
  handedOver?(): void
}

export interface PayCallbacks extends PayEnd {
  itemInfo: PayItem
  witness?: PayWitness
}

export interface RenewalCallbacks extends Callbacks<Partial<UserRecord>> {
  /**
   * Called after `fail` if the server has refused the renewal for good, so that trying again is useless. Not called if
   * the server couldn't be reached.
   */
  refused?(): void
}

export interface Callbacks<T = unknown> {
  success(result: T): void
  fail: Fail
}

/** The result of a login at a channel's SDK. */
export interface PluginLogin {
  uid: string
  session: string
  extra?: { unionId?: string; isOfficialLogin?: boolean }
}

export interface AdData {
  /** Where in the app the ad is shown. */
  scenes?: string
  instanceId?: string
  bannerId?: string
  bannerPosition?: unknown
}

export interface AdRequest {
  adId: string
  adType?: number
  adData?: AdData
}

export interface PluginAdRequest {
  adUnitId: string
  adType?: number
  adInfo?: AdData
  callback: Callbacks<{ action?: string }>
}

export interface Plugin {
  init(params: Fields): unknown
  pluginName?(): string
  pluginVersion?(): string
}

export interface UserPlugin extends Plugin {
  login(request: { force: boolean; callback: Callbacks<PluginLogin> }): void
  getAttributeInfo?(): { name: string; channel: string; deviceId: string } | null | undefined
  /** Checks the player's real name. Only some channels have such a check of their own. */
  verify?(record: Fields, callbacks: Callbacks): void
}

export interface PayPlugin extends Plugin {
  pay(order: unknown, callbacks: Callbacks): void
}

export interface SystemPlugin extends Plugin {
  canKillAppProcess?(): boolean
  exitProgram(): void
  getSystemInfo(): { SDKVersion?: unknown }
}

export interface AdsPlugin extends Plugin {
  preloadAds(request: PluginAdRequest): void
  showAds(request: PluginAdRequest): void
  hideAds(adId: string): void
}

export interface AnalyticsPlugin extends Plugin {
  login(userId: string): void
  logEventWithJsonString(name: string, json: string): void
  setShareProperties(record: Fields): void
  setUserProperties(record: Fields): void
  getDistinctId(): string | null | undefined
}

export interface CrashPlugin extends Plugin {
  reportEvent(record: Fields): void
  setUserInfo(record: Fields): void
  setTags(record: Fields): void
}

/** The interface of a plug-in for each capability. */
export interface PluginOf {
  user: UserPlugin
  pay: PayPlugin
  system: SystemPlugin
  ads: AdsPlugin
  analytics: AnalyticsPlugin
  crash: CrashPlugin
}

export type Capability = keyof PluginOf
