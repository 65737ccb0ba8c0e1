import { mvc } from '../../net/core/mvc'
import { guarded, reportError } from '../../platform/base/errors'
import { host } from '../../platform/host/host'
import { getTime } from '../account/platform-codes'
import { getMidasBalance } from '../http/endpoints'
import { getAdId, hideAd, preloadAd, showAd } from './ads'
import { loadConfig } from './app-config'
import {
  BRIDGE_EVENT_APP_CONTENT_INIT_SUCCESS,
  BRIDGE_EVENT_PLATFORM_INIT_FAIL,
  BRIDGE_EVENT_PLATFORM_INIT_SUCCESS,
  BRIDGE_EVENT_PLATFORM_LOGOUT_SUCCESS,
  BRIDGE_EVENT_PLATFORM_ON_HIDE,
  BRIDGE_EVENT_PLATFORM_ON_SHOW,
  BRIDGE_EVENT_VERIFY_LOGIN_FAIL,
  BRIDGE_EVENT_VERIFY_LOGIN_SUCCESS,
} from './bridge-events'
import { type BatteryInfo, batteryInfo, isConnected, networkType } from './device-state'
import { storedValue, storeValue } from './local-values'
import { MiniGameHost } from './mini-game-host'
import { type NetworkListener, NetworkStatusHub } from './network-status-hub'
import { loadPluginModules, pluginModules } from './plugins'
import { sdk } from './ports'
import { ErrorCode, type NetworkType, type Severity, WX_LAUNCH_SCENE } from './sdk-defs'
import type {
  AdRequest,
  Capability,
  Fields,
  PayEnd,
  PayItem,
  PayWitness,
  Plugin,
  PluginEntry,
  RenewalCallbacks,
  SdkConfig,
  UserRecord,
} from './sdk-types'
import { ToviComponent } from './tovi-component'

export interface CrashEvent {
  /** Becomes the title of the report. */
  eventName?: string
  errorCode?: string
  level?: `${Severity}`
  tags?: Fields
  eventInfo?: Fields
}

/** The SDK as the app sees it. Most results are sent as events on the bus. */
class Service extends MiniGameHost {
  private static only?: Service
  static instance(): Service {
    Service.only ??= new Service()
    return Service.only
  }

  private userInfo: UserRecord | null = null
  private loading: Promise<{ hide(): void }> | null = null
  /** The callbacks that wait for the result of the present renewal; null while none is under way. */
  private renewal: RenewalCallbacks[] | null = null

  /** Called once, when the app starts. Without a configuration the SDK doesn't start. */
  async init(config?: SdkConfig): Promise<void> {
    const own = config ?? (await loadConfig())
    if (!config && Object.keys(own).length === 0) return
    console.info(`SDK starts on channel ${own.channel}`)
    try {
      await loadPluginModules(own.tovi?.plugins ?? [])
      ToviComponent.init({
        config: own,
        success: () => this.started(own.tovi?.plugins ?? []),
        fail: () => mvc.send(BRIDGE_EVENT_PLATFORM_INIT_FAIL),
      })
    } catch (error) {
      mvc.send(BRIDGE_EVENT_PLATFORM_INIT_FAIL, error)
    }
  }

  private started(plugins: PluginEntry[]): void {
    for (const entry of plugins) createPlugins(entry)
    guarded('plug-ins', () => ToviComponent.initPlugins())
    ToviComponent.onShowCallback = () => mvc.send(BRIDGE_EVENT_PLATFORM_ON_SHOW)
    ToviComponent.onHideCallback = () => mvc.send(BRIDGE_EVENT_PLATFORM_ON_HIDE)
    mvc.send(BRIDGE_EVENT_PLATFORM_INIT_SUCCESS)
  }

  ios(): boolean {
    return host.facts.platform === 'ios'
  }
  android(): boolean {
    return host.facts.platform === 'android'
  }
  harmony(): boolean {
    return host.facts.platform === 'openharmony'
  }
  os(): 'android' | 'ios' | 'harmony' | 'pc' {
    const { platform } = host.facts
    if (platform === 'openharmony') return 'harmony'
    return platform === 'android' || platform === 'ios' ? platform : 'pc'
  }
  channel(): string {
    return ToviComponent.config.channel || 'release'
  }
  getLaunchOptions(): { query: Record<string, string>; scene?: number } {
    return { query: { ...host.facts.launchQuery } }
  }
  /** Removes a value from the launch link and returns it, so that the link acts only once and for one player. */
  takeLaunchQuery(key: string): string | undefined {
    const { [key]: value, ...rest } = host.facts.launchQuery
    host.facts.launchQuery = rest
    if (value !== undefined) host.actions.dropFromAddress(key)
    return value
  }
  fromProfileOrDesktop(): boolean {
    const { scene } = this.getLaunchOptions()
    const own = this.ios() ? WX_LAUNCH_SCENE.PROFILE_PULL : WX_LAUNCH_SCENE.DESKTOP
    const scenes = [WX_LAUNCH_SCENE.MY_MINI_PROGRAM_BAR, WX_LAUNCH_SCENE.MY_MINI_PROGRAM_LIST, own]
    return scene !== undefined && scenes.includes(scene)
  }
  /** Whether the app is in the foreground. */
  inShow(): boolean {
    return ToviComponent.inShow
  }
  inNet(): boolean {
    return isConnected()
  }
  getNetworkType(): NetworkType {
    return networkType()
  }
  onNetworkStatusChange(listener: NetworkListener): void {
    NetworkStatusHub.instance().on(listener)
  }
  offNetworkStatusChange(listener: NetworkListener): void {
    NetworkStatusHub.instance().off(listener)
  }
  getBatteryInfo(): Promise<BatteryInfo> {
    return batteryInfo()
  }

  /** The player who is logged in. If nobody is, the player who logged in last on this device, or null. */
  getUserInfo(): UserRecord | null {
    return this.userInfo ?? ToviComponent.getLastUserInfo()
  }
  clearUserInfo(): void {
    this.userInfo = null
    ToviComponent.clearLastUserInfo()
  }
  /**
   * Logs in. The result comes as an event, after the login screens have closed. So after a failure, the app has to show
   * a screen of its own.
   */
  login(autoLogin = false): void {
    ToviComponent.doLogin({
      autoLogin,
      success: (user) => {
        this.userInfo = user
        mvc.send(BRIDGE_EVENT_VERIFY_LOGIN_SUCCESS, user)
      },
      fail: (_code, message) => mvc.send(BRIDGE_EVENT_VERIFY_LOGIN_FAIL, message),
    })
  }
  /** Renews the login without asking the player. The result comes as an event. */
  reLogin(): void {
    this.renewToken({
      success: (data) => mvc.send(BRIDGE_EVENT_VERIFY_LOGIN_SUCCESS, data),
      fail: (_code, message) => mvc.send(BRIDGE_EVENT_VERIFY_LOGIN_FAIL, message),
    })
  }
  /**
   * Renews the login and calls `callbacks`, unless the player logs out meanwhile. If a renewal is already going on,
   * `callbacks` get the result of that renewal, because a server may accept a refresh token only once.
   */
  renewToken(callbacks: RenewalCallbacks): void {
    if (this.renewal) {
      this.renewal.push(callbacks)
      return
    }
    const waiting = [callbacks]
    this.renewal = waiting
    const tell = (hear: (each: RenewalCallbacks) => void) => {
      if (this.renewal === waiting) this.renewal = null
      for (const each of waiting) hear(each)
    }
    ToviComponent.refreshToken({
      success: (data) => {
        if (this.renewal === waiting && this.userInfo) this.userInfo = { ...this.userInfo, ...data } as UserRecord
        tell((each) => each.success(data))
      },
      fail: (code, message) => tell((each) => each.fail(code, message)),
      refused: () => tell((each) => each.refused?.()),
    })
  }
  /**
   * Cancels a login, or a renewal of the login, that is still going on, because the server's answer would log the
   * player in again.
   */
  logout(): void {
    this.renewal?.splice(0)
    this.renewal = null
    sdk.api.abandonLogin()
    this.closeUserCenterView()
  }
  showUserCenterView(): void {
    sdk.ui.showUserCenter({ onLogout: () => mvc.send(BRIDGE_EVENT_PLATFORM_LOGOUT_SUCCESS) })
  }
  /** Also closes the payment screen, which would cover the app's alerts. */
  closeUserCenterView(): void {
    sdk.ui.cancelPay()
    sdk.ui.closeUserCenter()
  }

  bRecharge(): boolean {
    return true
  }
  pay(item: PayItem, callbacks: Partial<PayEnd> & { cancel?(message: string): void }, witness?: PayWitness): void {
    ToviComponent.doPay({
      itemInfo: item,
      witness,
      handedOver: () => callbacks.handedOver?.(),
      success: (result) => callbacks.success?.(result),
      fail: (code, message) => {
        if (code === ErrorCode.PAY_IAP_CANCEL) callbacks.cancel?.(message)
        else callbacks.fail?.(code, message)
      },
    })
  }
  getBalance(): Promise<number> {
    return new Promise((resolve) =>
      getMidasBalance({}, ({ code, data }) => {
        const { balance = 0 } = (data ?? {}) as { balance?: number }
        resolve(code === 200 ? balance * 0.1 : 0)
      }),
    )
  }

  getAdId(): string {
    return getAdId()
  }
  getAdPlatform(): string {
    return this.channel()
  }
  /** Always false. Whether there are ads is decided by the app's own setting (`AppAds`). */
  isSupportAd(): boolean {
    return false
  }
  preloadAd(ad: AdRequest): void {
    preloadAd(ad)
  }
  showAd(ad: AdRequest): void {
    showAd(ad)
  }
  hideAd(adId: string): void {
    hideAd(adId)
  }

  dataEvent(name: string, fields: Fields = {}): void {
    ToviComponent.sendEvent(name, fields)
  }
  userSet(properties: Fields): void {
    ToviComponent.setUserProperties(properties)
  }
  setSharedProperties(properties: Fields): void {
    ToviComponent.setShareProperties(properties)
  }
  /** Never throws, because reporting a fault must not cause another one. */
  sendCrashEvent({ eventName, errorCode, level, tags, eventInfo }: CrashEvent): void {
    guarded('crash event', () =>
      ToviComponent.sendCrashEvent({ message: eventName, errorCode, level, tags, extra: eventInfo }),
    )
  }
  setCrashUser(user: Fields): void {
    ToviComponent.setCrashUser(user)
  }
  setCrashTags(tags: Fields): void {
    ToviComponent.setCrashTags(tags)
  }

  openService(options?: { url?: string }): void {
    sdk.ui.showCustomerService(options?.url)
  }
  openWebView(url: string): void {
    sdk.ui.showWebScene({ url })
  }
  showSystemLoading(): void {
    if (this.loading) return
    const forget = () => {
      if (this.loading === loading) this.loading = null
    }
    const loading: Promise<{ hide(): void }> = sdk.ui.showLoading({ showCancel: true, onCancel: forget })
    this.loading = loading
    loading.catch((error) => {
      reportError(error, 'system loading')
      forget()
    })
  }
  hideSystemLoading(): void {
    this.loading?.then(
      (indicator) => indicator.hide(),
      () => {},
    )
    this.loading = null
  }

  setLocalStorage(key: string, value: unknown): void {
    storeValue(key, value)
  }
  async getLocalStorage<T>(key: string, fallback?: T): Promise<T> {
    return storedValue(key, fallback)
  }
  /** Resolves to whether the text is on the clipboard now. */
  copyToClipboard(text: string): Promise<boolean> {
    return ToviComponent.copyToClipboard(text)
  }
  addBackPressCallback(listener: () => void): void {
    ToviComponent.setBackPressedListener(listener)
  }
  canKillAppProcess(): boolean {
    return ToviComponent.canKillAppProcess()
  }
  exit(): void {
    ToviComponent.exitProgram()
  }
  exitMiniProgram(): void {
    this.exit()
  }

  checkUpdate(options: Parameters<typeof ToviComponent.checkUpdate>[0]): void {
    ToviComponent.checkUpdate(options)
  }
  addUnzipAssetCallback(listener: (isSuccess: boolean, assetPath: string) => void): void {
    ToviComponent.setUnzipAssetCallback(listener)
  }
  /** The result goes to the listener of `addUnzipAssetCallback`. */
  unzipAsset(assetPath: string, destPath = ''): void {
    ToviComponent.unzipAsset(assetPath, destPath)
  }
  initAppContent(_options?: unknown): void {
    mvc.send(BRIDGE_EVENT_APP_CONTENT_INIT_SUCCESS)
  }

  /** Converts a date and time in the operator's time zone (UTC+8) to milliseconds. */
  getTime(text: unknown): number {
    return getTime(text)
  }
  queryToJson(text?: string | null): Record<string, string | undefined> {
    const pairs = (text ?? '').split('&').map((piece) => piece.split('=') as [string, string?])
    return Object.fromEntries(pairs.filter(([key]) => key).map(([key, value]) => [key, value]))
  }
}

/** Creates a plug-in's instances: one for each module that the configuration lists and the plug-in has. */
function createPlugins({ name, modules = [] }: PluginEntry): void {
  const offered = pluginModules.get(name)
  if (!offered) {
    console.warn(`plug-in ${name} is not in the registry`)
    return
  }
  const instances: Partial<Record<string, Plugin>> = {}
  for (const module of modules) {
    const PluginClass = offered[module as Capability]
    if (!PluginClass) continue
    guarded(`plug-in ${name} ${module}`, () => {
      instances[module] = new PluginClass()
    })
  }
  ToviComponent.registerPlugins(name, instances)
}

export const TOVI = { Service }
