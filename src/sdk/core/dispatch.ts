/*
 * Chooses the way for a login or a payment by channel and platform: the app's own screens, the
 * channel's SDK or, for a login, the renewal of the last one. Through a channel, a login goes from
 * the plug-in to the server, but a payment from the server to the plug-in. `setLoginCallback` and
 * `setPayCallback` come before either way starts, because the notices of `sdk.api` end the attempt
 * later. Callbacks wrapped by `forThisLogin` or `forThisPayment` count only while their attempt is
 * the current one.
 */
import { clock } from '../../platform/base/clock'
import { storage } from '../../platform/engine/storage'
import { host } from '../../platform/host/host'
import { LOGIN_TYPE } from '../account/login-types'
import { ToviUser } from '../account/tovi-user'
import { failureText } from '../http/failure-text'
import type { Reply } from '../http/transport'
import { failureOf, NO_ORDER, PayError } from '../pay/pay-error'
import { sendEvent } from './fan-out'
import { PayReport, readPayment } from './pay-report'
import { getPlugin, getPluginByCapability } from './plugins'
import { sdk } from './ports'
import { secondsSince } from './request-timing-stats'
import { ErrorCode } from './sdk-defs'
import type { Fields, LoginCallbacks, PayCallbacks, PayItem, PayWitness, PluginLogin, UserRecord } from './sdk-types'
import { NO_CHANNEL } from './start-plugins'

const isIos = () => host.facts.platform === 'ios'
const isHuaweiHarmony = (channel: string) => channel.toLowerCase() === 'huaweiharmony'

/** The name by which the server knows a channel. */
function platformOf(channel: string): string {
  const name = channel.toLowerCase()
  // 'HuaweiHarmony' gives 'harmony', 'appstore' gives 'ios', and 'Xiaomi' gives 'xiaomi'.
  if (name === 'huaweiharmony') return 'harmony'
  return name === 'appstore' ? 'ios' : name
}

/** Opens the login that fits the channel. `ToviApi` keeps the callbacks and calls them when the login ends. */
export function doLogin(callbacks: LoginCallbacks): void {
  const { channel } = sdk.core.config
  const { autoLogin = false } = callbacks
  if (!channel) {
    callbacks.fail(ErrorCode.AUTH_LOGIN_FAILED, NO_CHANNEL)
    return
  }
  sdk.api.setLoginCallback(callbacks)
  if (autoLogin) sendEvent('tovi_enter_login_page', { tovi_login_method: '自动登录' })
  // iOS and `release` go to the app's screens, whatever login type is stored. Other channels log
  // in at their SDK. So does `huaweiharmony` if no login type is stored or it is that of the
  // channel; any other type leads to `refreshOrThirdLogin`.
  if (isIos() || channel === 'release') sdk.ui.showLogin(callbacks)
  else if (!isHuaweiHarmony(channel)) doThirdLogin(channel, autoLogin)
  else if ((storage.get('harmony_loginType') || LOGIN_TYPE.channel) === LOGIN_TYPE.channel)
    doThirdLogin(channel, autoLogin)
  else refreshOrThirdLogin(channel, autoLogin)
}

/**
 * Logs in on the HarmonyOS channel, usually at the channel's SDK. With `autoLogin`, renews the last login instead if
 * the player had logged in through the app's own screens (`is_harmony` isn't true).
 */
function refreshOrThirdLogin(channel: string, autoLogin: boolean): void {
  const user = autoLogin ? ToviUser.instance.getLoginUser() : null
  if (!user || user.is_harmony === true || !user.refresh_token) {
    doThirdLogin(channel, false)
    return
  }
  sdk.api.showLoginLoading()
  sdk.api.refreshOAuthToken(
    { refresh_token: user.refresh_token },
    sdk.api.forThisLogin(({ code, data }: Reply) => {
      if (code === 200 && data) {
        // Fields that the answer lacks keep their value from the stored user.
        sdk.api.notifyLoginSuccess({ ...user, ...data }, LOGIN_TYPE.refresh)
        return
      }
      sdk.api.hideLoginLoading()
      // A failed renewal isn't a failed login: the channel's SDK gets its turn, without `force`.
      doThirdLogin(channel, false)
    }),
  )
}

/** Logs in at the channel's own SDK, and then at the operator's server with the SDK's answer. */
export function doThirdLogin(channel: string, force = false): void {
  sdk.api.showLoginLoading()
  const plugin = getPlugin(channel.toLowerCase(), 'user')
  if (!plugin) {
    thirdLoginFailed(channel, `平台 ${channel} 未注册登录插件，无法登录`)
    return
  }
  sendEvent('tovi_click_third_login', { tovi_login_name: channel })
  const start = clock.now()
  sendEvent('ozna_start_login', { ozna_name: channel })
  // Covers the stage at the channel's SDK alone. The server's answer to `appLogin` is no part of
  // the time or the result.
  const report = (result: Fields) =>
    sendEvent('ozna_complete_login', {
      ozna_name: channel,
      tovi_third_platform_name: channel,
      ...result,
      ozna_time_consuming: secondsSince(start),
    })

  plugin.login({
    force,
    callback: {
      success: sdk.api.forThisLogin((login: PluginLogin) => {
        // With this answer the login goes on at the app's own screens, so no completed login is
        // reported and the server isn't asked.
        if (isHuaweiHarmony(channel) && login.extra?.isOfficialLogin === true) {
          sdk.ui.showLogin()
          return
        }
        report({ ozna_is_success: true })
        // The second argument repeats the whole login from the channel's SDK on, with the same
        // `force`.
        sdk.api.appLogin(
          {
            ...thirdLoginRequest(channel, login),
            success: sdk.api.forThisLogin((user: UserRecord) => {
              sdk.api.notifyLoginSuccess(user, LOGIN_TYPE.channel, channel)
              sdk.ui.closeLoginUI()
            }),
            fail: sdk.api.forThisLogin((code: number, message: string) =>
              thirdLoginFailed(channel, failureText(code, message)),
            ),
          },
          () => doThirdLogin(channel, force),
        )
      }),
      fail: sdk.api.forThisLogin((_code: number, message: string) => {
        // The SDK's own code is dropped. If this ends the login, the caller gets
        // `AUTH_LOGIN_FAILED` with the SDK's message.
        report({ ozna_is_success: false, ozna_fail_reason: message ?? '' })
        thirdLoginFailed(channel, message)
      }),
    },
  })
}

function thirdLoginRequest(channel: string, { uid, session, extra }: PluginLogin) {
  const platform = platformOf(channel)
  const config = sdk.core.config
  const body: Fields = {
    spm: config.spm ?? '',
    os_type_str: sdk.api.getOsName(),
    channel_uid: uid,
    open_id: uid,
    token: session,
    download_channel: config.channel ?? 'release',
  }
  if (extra?.unionId) body.union_id = extra.unionId
  // The tracker fields and `action` are for 'huawei' alone; 'harmony' stops here like the other
  // platforms.
  if (platform !== 'huawei') return { platform, body }
  const tracker = getPlugin(platform, 'user')?.getAttributeInfo?.()
  if (tracker) {
    body.tracker_type = tracker.channel
    body.tracker_mark = tracker.name
    body.tracker_device_id = tracker.deviceId
  }
  return { platform, body, action: huaweiAction(platform) }
}

/**
 * The version of the server's check for a Huawei login: 'v5' if the channel's SDK has version 5 or later, else 'v2'.
 */
function huaweiAction(platform: string): 'v5' | 'v2' {
  // The major version is compared as a number: '5.0.1' gives 5 and '10.1' gives 10, so both mean
  // 'v5', while '4.9' means 'v2'. Without a system plug-in, or with a version that isn't a string,
  // the result is 'v2'.
  const version = getPlugin(platform, 'system')?.getSystemInfo().SDKVersion
  return typeof version === 'string' && Number.parseInt(version, 10) >= 5 ? 'v5' : 'v2'
}

/**
 * Shows the message on the open login screen, where the player can try again. If no login screen is open, ends the
 * login.
 */
function thirdLoginFailed(channel: string, message?: string): void {
  if (sdk.ui.isLoginUIShowing()) {
    sdk.api.hideLoginLoading()
    sdk.ui.showToast(message || '登录失败，请稍后再试。')
  } else {
    sdk.api.notifyLoginFail(ErrorCode.AUTH_LOGIN_FAILED, message || '登录失败', LOGIN_TYPE.channel, channel)
  }
}

/**
 * Starts a payment. Channels other than `release`, and iOS with any channel, pay through the
 * channel's plug-in; `release` elsewhere opens the pay screen. Without a channel it fails before
 * `sdk.api` has taken the callbacks.
 */
export function doPay(callbacks: PayCallbacks): void {
  const { channel } = sdk.core.config
  if (!channel) {
    callbacks.fail(ErrorCode.PAY_ERROR, '未配置渠道信息，无法支付')
    return
  }
  sdk.api.setPayCallback(callbacks)
  const { itemInfo, witness } = callbacks
  if (channel !== 'release' || isIos()) {
    doThirdPay(channel, itemInfo, witness)
    return
  }
  const [plugin, ...others] = getPluginByCapability('pay')
  // With exactly one pay plug-in, its name becomes the item's channel, unless the item has one
  // already. With none or several, nothing is filled in.
  const only = others.length === 0 ? plugin?.pluginName?.() : undefined
  sdk.ui.showPay({ ...callbacks, itemInfo: { ...itemInfo, channel: itemInfo.channel ?? only } })
}

/** Creates the payment at the operator's server, and lets the channel's own SDK take the money. */
export function doThirdPay(channel: string, item: PayItem, witness?: PayWitness): void {
  const plugin = getPlugin(channel.toLowerCase(), 'pay')
  if (!plugin) {
    sdk.api.notifyPayFail(ErrorCode.PAY_ERROR, `平台 ${channel} 未注册支付插件，无法支付`)
    return
  }
  const report = new PayReport(item, channel)
  // These two guard just the notice to the caller. The plug-in's answer goes to `report` even if
  // another payment has begun meanwhile.
  const paid = sdk.api.forThisPayment((result: unknown) => sdk.api.notifyPaySuccess(result))
  const failed = sdk.api.forThisPayment((code: number, message: string) => sdk.api.notifyPayFail(code, message))
  sdk.api.appPay({
    platform: platformOf(channel),
    body: { platform: sdk.api.getPlatform(), ...item },
    success: sdk.api.forThisPayment((payment: unknown) => {
      report.paymentCreated(payment)
      // Comes before `plugin.pay`, so that the witness knows the order number if a failure makes
      // `failureOf` consult it.
      witness?.created(readPayment(payment).recharge_order_no)
      report.pluginStarted()
      plugin.pay(payment, {
        success: (result) => {
          report.pluginPaid()
          report.completed()
          paid(result)
        },
        fail: async (code, message) => {
          report.pluginFailed(message)
          // A failure of the plug-in doesn't prove that no money was taken. If the witness finds
          // that it was, `failureOf` gives no failure, and the payment ends as a success with an
          // empty result.
          const failure = await failureOf(new PayError(code, message), witness)
          if (failure) failed(failure.code, failure.msg)
          else paid({})
        },
      })
    }),
    fail: (code: number, message: string) => {
      // The plug-in hasn't been called at this point, so no witness is asked.
      report.paymentRefused(message)
      failed(code, failureText(code, message, NO_ORDER))
    },
  })
}
