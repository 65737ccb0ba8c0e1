/*
 * Holds the SDK's configuration and foreground state and joins the login, payment, analytics and
 * plug-in functions into one object. `init` has to come first: it stores the configuration,
 * follows the stage's show and hide events and hands over to `startUp`, which reports through the
 * caller's callbacks. The remaining methods read that shared state, often to choose between the
 * channel's system plug-in and a built-in way.
 */
import { STAGE_EVENT, stage } from '../../platform/engine/stage'
import { host } from '../../platform/host/host'
import { ToviUser } from '../account/tovi-user'
import { ToviBridge } from '../bridge/tovi-bridge'
import { endsLogin } from '../http/ending'
import { quillo, setToken, setTokenExpireTime } from '../http/quillo'
import { AppManager } from '../update/app-manager'
import { doLogin, doPay, doThirdLogin, doThirdPay } from './dispatch'
import {
  logEventWithJsonString,
  sendCrashEvent,
  sendEvent,
  setCrashTags,
  setCrashUser,
  setShareProperties,
  setUserProperties,
} from './fan-out'
import { getPlugin, getPluginByCapability, registerPlugins } from './plugins'
import { sdk } from './ports'
import { RequestTimingStats } from './request-timing-stats'
import { ErrorCode } from './sdk-defs'
import type { Fail, RenewalCallbacks, SdkConfig, UserRecord } from './sdk-types'
import { initPlugins, NO_CHANNEL } from './start-plugins'
import { startUp } from './start-up'

/**
 * These defaults hold until `init`, which replaces the whole object and merges nothing. A
 * configuration without a channel therefore leaves the channel unset, not 'release'.
 */
let config: SdkConfig = { appId: 0, spm: '', channel: 'release', mshost: '', stage: 'prod' }
let inShow = true
let unzipped: ((isSuccess: boolean, assetPath: string) => void) | null = null

/**
 * The channel is lowered before the lookup, so 'Xiaomi' finds a plug-in registered as 'xiaomi'.
 */
const systemPlugin = () => getPlugin((config.channel ?? '').toLowerCase(), 'system')

/** The core of the SDK: its configuration and plug-ins, login and payment, and the end of the app. */
export const ToviComponent = {
  onShowCallback: null as (() => void) | null,
  onHideCallback: null as (() => void) | null,

  // A getter, because `init` assigns a new object; a plain property would keep showing the
  // defaults.
  get config(): SdkConfig {
    return config
  },

  /** Whether the app is in the foreground. */
  get inShow(): boolean {
    return inShow
  },

  init(options: { config: SdkConfig; success(): void; fail: Fail }): void {
    // Set before `startUp`, which reads the plug-in list from the configuration at once.
    config = options.config
    const accounts = ToviUser.instance.loadFromStorage()
    RequestTimingStats.instance.start()
    // The flag changes before the callback runs, so the callback already sees the new state. The
    // callback is looked up at each event, so it may be set after `init`; until then only the flag
    // changes.
    stage.on(STAGE_EVENT.show, () => {
      inShow = true
      ToviComponent.onShowCallback?.()
    })
    stage.on(STAGE_EVENT.hide, () => {
      inShow = false
      ToviComponent.onHideCallback?.()
    })
    // Not awaited: `init` returns while consent or the device id may still be pending, and the
    // outcome comes through `success` or `fail`.
    startUp(accounts, options)
  },

  registerPlugins,
  getPlugin,
  getPluginByCapability,
  initPlugins,

  doLogin,
  doThirdLogin,
  doPay,
  doThirdPay,

  logEventWithJsonString,
  sendEvent,
  setUserProperties,
  setShareProperties,
  sendCrashEvent,
  setCrashUser,
  setCrashTags,

  /** Renews the login of the last user. */
  refreshToken({ success, fail, refused }: RenewalCallbacks): void {
    const users = ToviUser.instance
    const id = users.lastUserId
    // `fail` is called for every refusal, and `refused` after it only when the refusal is final. A
    // missing user or refresh token is final without asking the server; for a server's reply,
    // `endsLogin` decides.
    const refuse = (message: string, isFinal = true) => {
      fail(ErrorCode.AUTH_REFRESH_TOKEN_FAILED, message)
      if (isFinal) refused?.()
    }
    if (!id) {
      console.warn('no user whose login could be renewed')
      refuse('无 lastUserId')
      return
    }
    const refresh_token = users.getUser(id)?.refresh_token
    if (!refresh_token) {
      refuse('用户无 refresh_token')
      return
    }
    sdk.api.refreshOAuthToken({ refresh_token }, (reply) => {
      const { code, msg, data } = reply
      // A reply with code 200 but no data also counts as a failure.
      if (code !== 200 || !data) {
        refuse(msg, endsLogin(reply))
        return
      }
      const renewed = data as Partial<UserRecord>
      // If another player has logged in meanwhile, keep his token.
      if (!quillo.userid || quillo.userid === id) {
        setToken(renewed.oauth_token ?? '')
        // If the expiry is a date in text form, `Number` gives NaN. The app then uses the token until the server
        // refuses it.
        setTokenExpireTime(Number(renewed.oauth_token_expire))
      }
      success(renewed)
    })
  },

  getLastUserInfo: (): UserRecord | null => ToviUser.instance.getLoginUser() ?? null,

  clearLastUserInfo: (): void => ToviUser.instance.endLogin(),

  canKillAppProcess(): boolean {
    // On these platforms and on the release channel the answer is no, without asking a plug-in.
    // Elsewhere a missing plug-in or method also means no.
    if (['ios', 'openharmony'].includes(host.facts.platform) || config.channel === 'release') return false
    return systemPlugin()?.canKillAppProcess?.() ?? false
  },

  exitProgram(): void {
    // The order matters: without a channel there is only a message, and release ends the stage
    // itself except on iOS. Everything else, including release on iOS, goes to the channel's
    // system plug-in, and nothing happens if there is none.
    if (!config.channel) sdk.ui.showToast(NO_CHANNEL)
    else if (config.channel === 'release' && host.facts.platform !== 'ios') stage.end()
    else systemPlugin()?.exitProgram()
  },

  setBackPressedListener: (listener: () => void): void => ToviBridge.setBackPressedListener(listener),
  copyToClipboard: (text: string): Promise<boolean> => ToviBridge.copyToClipboard(text),

  checkUpdate(options: Parameters<typeof AppManager.instance.checkUpdate>[0]): void {
    AppManager.instance.checkUpdate(options)
  },

  setUnzipAssetCallback(listener: (isSuccess: boolean, assetPath: string) => void): void {
    // There is one listener at a time; a new one replaces the last.
    unzipped = listener
  },

  async unzipAsset(assetPath: string, destPath: string): Promise<void> {
    const result = await ToviBridge.unzipAsset(assetPath, destPath)
    // The listener is read after the wait, so one set while unzipping still gets the result.
    // Without a listener the result is dropped.
    unzipped?.(result.isSuccess, result.assetPath)
  },
}
