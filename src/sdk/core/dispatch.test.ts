/*
 * Runs logins and payments from `doLogin` and `doPay` to the notice that ends them, with fakes for
 * the server API, the screens and the clock. `channelPlugins` stands in for a channel's SDK: its
 * `login` and `pay` just store the callback, and the test decides when and how the SDK answers.
 * Server answers are given in the same way, through the request that `appLogin` or `appPay`
 * received. That lets a test place late answers and measured delays exactly.
 */
import { expect, test, vi } from 'vitest'
import type { HostFacts } from '../../platform/host/host'
import { UNCONFIRMED } from '../pay/pay-error'
import { ErrorCode } from './sdk-defs'
import type { Callbacks, Plugin, PluginLogin } from './sdk-types'
import { type SdkWorld, sdkWorld } from './test-world'

const callbacks = { success() {}, fail() {} }

/** Registers a channel's plug-ins. The test calls their `answers`. */
function channelPlugins({ sdk }: SdkWorld, name: string, more: Record<string, unknown> = {}) {
  const answers: Callbacks<PluginLogin>[] = []
  const login = vi.fn((request: { callback: Callbacks<PluginLogin> }) => void answers.push(request.callback))
  const pay = vi.fn((_order: unknown, answer: Callbacks) => void answers.push(answer))
  // `more` serves twice: as extra methods of the user plug-in and as the whole system plug-in.
  sdk.core.registerPlugins(name, { user: { login, ...more }, pay: { pay }, system: more } as unknown as Record<
    string,
    Plugin
  >)
  return { login, pay, answers }
}

// `stored` is the login type in the device's storage. Empty counts as the channel's own login, so
// on `huaweiharmony` just the last row, with another type, takes the renewal.
test.each<[platform: HostFacts['platform'], channel: string, stored: string, road: string]>([
  ['other', 'release', '', 'screens'],
  ['ios', 'appstore', '', 'screens'],
  ['android', 'Xiaomi', '', 'channel, forced'],
  ['openharmony', 'huaweiharmony', '', 'channel, forced'],
  ['openharmony', 'huaweiharmony', '账号密码登录', 'renewal'],
])('an automatic login on %s, channel %s, after "%s"', async (platform, channel, stored, road) => {
  const world = await sdkWorld({ config: { channel }, facts: { platform } })
  const { sdk, api, ui, device } = world
  const { ToviUser } = await import('../account/tovi-user')
  // The renewal needs a `refresh_token` and a user without `is_harmony: true`; otherwise the last
  // row would end in a channel login.
  ToviUser.instance.setUser({ user_id: 7, oauth_token: 't', oauth_token_expire: '', refresh_token: 'r' })
  device.texts.set('harmony_loginType', stored)
  const { login } = channelPlugins(world, channel.toLowerCase())
  sdk.core.doLogin({ ...callbacks, autoLogin: true })
  // A road that was not taken leaves a falsy value, which the filter drops. Exactly one name must
  // remain, so a second road taken by mistake would show.
  const roads = [
    ui.showLogin.mock.calls.length && 'screens',
    login.mock.calls.length && (login.mock.calls[0]![0] as { force?: boolean }).force && 'channel, forced',
    api.refreshOAuthToken.mock.calls.length && 'renewal',
  ]
  expect(roads.filter(Boolean)).toEqual([road])
})

test('a login by the channel ends at our server', async () => {
  const world = await sdkWorld({ config: { channel: 'HUAWEI', spm: '9' }, facts: { platform: 'android' } })
  const { sdk, api, ui, events } = world
  const { answers } = channelPlugins(world, 'huawei', {
    getAttributeInfo: () => ({ name: 'n', channel: 'c', deviceId: 'd' }),
    getSystemInfo: () => ({ SDKVersion: '5.0.1' }),
  })
  api.getOsName.mockReturnValue('android')
  sdk.core.doLogin(callbacks)
  answers[0]!.success({ uid: 'u', session: 's', extra: { unionId: 'un' } })
  const request = api.appLogin.mock.calls[0]![0]
  // The server's platform name is in lower case, while `download_channel` keeps the spelling of
  // the configuration. Version '5.0.1' starts with 5, which selects `v5`.
  expect(request).toMatchObject({
    platform: 'huawei',
    action: 'v5',
    body: {
      spm: '9',
      os_type_str: 'android',
      channel_uid: 'u',
      open_id: 'u',
      token: 's',
      download_channel: 'HUAWEI',
      union_id: 'un',
      tracker_type: 'c',
      tracker_mark: 'n',
      tracker_device_id: 'd',
    },
  })
  request.success({ user_id: 1 })
  expect(api.notifyLoginSuccess).toHaveBeenCalledWith({ user_id: 1 }, '第三方平台登录', 'HUAWEI')
  expect(ui.closeLoginUI).toHaveBeenCalled()
  expect(events.map(([name]) => name)).toEqual(['tovi_click_third_login', 'ozna_start_login', 'ozna_complete_login'])
})

test('a failed channel login ends the login, or stays at an open login screen', async () => {
  const world = await sdkWorld({ config: { channel: 'xiaomi' }, facts: { platform: 'android' } })
  const { sdk, api, ui } = world
  // No plug-in is registered, so the login fails at once, and as no login screen is open, that
  // ends it.
  sdk.core.doLogin(callbacks)
  const missing = '平台 xiaomi 未注册登录插件，无法登录'
  const failed = [ErrorCode.AUTH_LOGIN_FAILED, missing, '第三方平台登录', 'xiaomi']
  expect(api.notifyLoginFail.mock.calls).toEqual([failed])
  ui.isLoginUIShowing.mockReturnValue(true)
  sdk.core.doThirdLogin('wechat')
  expect(ui.showToast).toHaveBeenCalledWith('平台 wechat 未注册登录插件，无法登录')
  // Still the one call from before: with the login screen open, the failure is just shown there.
  expect(api.notifyLoginFail).toHaveBeenCalledTimes(1)
})

test('a late answer does not end the next login', async () => {
  const world = await sdkWorld({ config: { channel: 'xiaomi' }, facts: { platform: 'android' } })
  const { sdk, api } = world
  const { answers } = channelPlugins(world, 'xiaomi')
  sdk.core.doLogin(callbacks)
  // The second login replaces the first as the current one, so `forThisLogin` drops both late
  // answers. Otherwise the late success would reach `appLogin` with the wrong uid.
  sdk.core.doLogin(callbacks)
  answers[0]!.fail(1, 'late')
  answers[0]!.success({ uid: 'late', session: 's' })
  answers[1]!.success({ uid: 'u', session: 's' })
  expect(api.notifyLoginFail).not.toHaveBeenCalled()
  expect(api.appLogin.mock.calls.map(([request]) => request.body.channel_uid)).toEqual(['u'])
})

test('a payment by the channel: order, plug-in, report', async () => {
  const world = await sdkWorld({ config: { channel: 'xiaomi' }, facts: { platform: 'android' } })
  const { sdk, api, events, clock } = world
  const { pay, answers } = channelPlugins(world, 'xiaomi')
  api.getPlatform.mockReturnValue('android')
  sdk.core.doPay({ ...callbacks, itemInfo: { recharge_id: 3, amount: 6 } })
  const request = api.appPay.mock.calls[0]![0]
  expect(request).toMatchObject({ platform: 'xiaomi', body: { platform: 'android', recharge_id: 3, amount: 6 } })
  // The two advances give the measured times: 1.5 s for the order, 0.25 s for the plug-in, and
  // 1.75 s for both together.
  clock.advance(1500)
  const order = { data: { recharge_order_no: 'A1', price: 6 } }
  request.success(order)
  expect(pay.mock.calls[0]![0]).toBe(order)
  clock.advance(250)
  answers[0]!.success('paid' as never)
  expect(api.notifyPaySuccess).toHaveBeenCalledWith('paid')
  // Events with `common` carry no order number; `bought` adds the one from the server's answer,
  // and the sum.
  const common = { recharge_id: 3, tovi_payment_type_name: 'xiaomi' }
  const bought = { ...common, payment_order_id: 'A1', tovi_recharge_num: 6 }
  expect(events).toEqual([
    ['tovi_send_create_order_request', common],
    [
      'tovi_receive_create_order_result',
      { ...bought, tovi_request_time_consuming: 1.5, tovi_request_is_success: true },
    ],
    ['tovi_initiate_payment_order', common],
    ['ozna_start_recharge', bought],
    ['ozna_complete_recharge', { ...bought, ozna_is_success: true, ozna_time_consuming: 0.25 }],
    ['tovi_complete_recharge', { ...bought, tovi_time_consuming: 1.75, tovi_is_success: true }],
  ])
})

test.each([
  ['has come', true, 'notifyPaySuccess', [{}]],
  ['can’t be seen', false, 'notifyPayFail', [ErrorCode.PAY_IAP_OZNA_TIME_OUT, UNCONFIRMED]],
] as const)('a channel that does not answer in time, when the money %s', async (_, isPaid, heard, end) => {
  const world = await sdkWorld({ config: { channel: 'xiaomi' }, facts: { platform: 'android' } })
  const { sdk, api, clock } = world
  const { answers } = channelPlugins(world, 'xiaomi')
  const created = vi.fn()
  const paid = new Promise<void>(() => {})
  // Only the result of `findOut` differs between the two cases. `paid` never settles, so it can't
  // decide the outcome.
  const witness = { created, expect() {}, findOut: async () => isPaid, givenUp: () => true, paid }
  sdk.core.doPay({ ...callbacks, itemInfo: {}, witness })
  api.appPay.mock.calls[0]![0].success({ data: { recharge_order_no: 'A1' } })
  expect(created.mock.calls).toEqual([['A1']])
  answers[0]!.fail(ErrorCode.PAY_IAP_OZNA_TIME_OUT, '支付超时')
  // The plug-in's `fail` waits for `failureOf`, so the notice comes after `fail` has returned.
  await clock.run(10)
  expect(api[heard].mock.calls).toEqual([end])
})

test('on "release" the pay screen gets the only pay plug-in as the channel', async () => {
  const world = await sdkWorld({
    config: { channel: 'release', tovi: { plugins: [{ name: 'alipay', modules: ['pay'] }] } },
  })
  const { sdk, ui } = world
  sdk.core.doPay({ ...callbacks, itemInfo: { recharge_id: 3 } })
  // The item names no channel, so the name of the one pay plug-in fills it in. With two of them it
  // would stay undefined.
  expect(ui.showPay.mock.calls[0]![0].itemInfo).toEqual({ recharge_id: 3, channel: 'alipay' })
})
