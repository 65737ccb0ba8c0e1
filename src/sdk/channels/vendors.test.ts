/*
 * Drives the vendors' adapters against a fake native app and a clock that is moved by hand. A test
 * starts an adapter, calls a method, lets the fake app reply and then compares the native calls
 * and the callbacks with what is expected. The tables run the same steps for several vendors, so
 * that their differences show as single exceptions. The last test goes through the whole SDK
 * instead of a single adapter.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import type { HandClock } from '../../platform/base/hand-clock'
import { useNativeBridge } from '../../platform/host/bridge'
import { FakeNative } from '../../platform/host/fake-native'
import { host } from '../../platform/host/host'
import { installMemoryHost } from '../../platform/host/memory'
import { AdType, ErrorCode } from '../core/sdk-defs'
import type { Capability, Fields, PluginOf } from '../core/sdk-types'
import { sdkWorld } from '../core/test-world'
import { vendorModule } from './vendor-module'

const TEXT = 'Ljava/lang/String;'

let native: FakeNative
let clock: HandClock
let heard: unknown[][]

/**
 * Kept in a variable because the iOS test reads what was logged.
 */
const errors = vi.spyOn(console, 'error').mockImplementation(() => {})
vi.spyOn(console, 'warn').mockImplementation(() => {})

/**
 * Writes each callback down as one entry, so a callback that runs twice shows up as an extra
 * entry. `ErrorCode[code]` turns the number back into its name.
 */
const callback = {
  success: (reply: { action?: string; uid?: string }) => void heard.push(['ok', reply.uid ?? reply.action]),
  fail: (code: number, message: string) => void heard.push([ErrorCode[code], message]),
}
const say = (event: string, reply: Fields) => native.say(event, JSON.stringify(reply))
/**
 * The target is the class and the method joined by a dot. The arguments begin with the signature,
 * so a method's own arguments start at index 2 of this list.
 */
const lastCall = () => [native.called.at(-1)?.target, ...(native.called.at(-1)?.args ?? [])]

/**
 * Creates and starts an adapter, and answers the start in the vendor's name. By default the answer
 * is the code 0, a success. With null the start stays unanswered.
 */
function started<C extends Capability>(name: string, capability: C, code: number | null = 0): PluginOf[C] {
  const adapter = new (vendorModule(name)![capability]!)() as PluginOf[C]
  adapter.init({ key: 'secret' })
  if (code !== null) say(capability, { action: 'init', code, plugin: name })
  return adapter
}

// Also sets the platform back to Android, which the iOS test changes.
beforeEach(async () => {
  native = new FakeNative()
  heard = []
  clock = (await installMemoryHost({ native, facts: { platform: 'android' } })).clock
})

/**
 * vivo is the one vendor here whose folder differs from its plug-in name.
 */
const classOf = (name: string, role: string) => `com/qzgame/ozna/${name === 'vivo' ? 'vivoNet' : name}/${role}`

describe.each(['honor', 'huawei', 'vivo', 'wechat', 'xiaomi'])('%s', (name) => {
  test.each([
    [
      'succeeds, twice',
      [
        { code: 2, uid: 'a' },
        { code: 2, uid: 'b' },
      ],
      ['ok', 'a'],
    ],
    ['is cancelled', [{ code: 4 }], ['AUTH_LOGIN_CANCEL', '用户取消登录']],
    ['fails', [{ code: 9, msg: '无网络' }], ['AUTH_LOGIN_FAILED', '无网络']],
    [
      'hears only others',
      [
        { code: 2, plugin: 'oppo' },
        { code: 2, action: 'logout' },
      ],
      ['AUTH_LOGIN_FAILED', '登录超时'],
    ],
  ])('a login that %s ends once', async (_, replies, end) => {
    started(name, 'user').login({ force: false, callback })
    expect(lastCall()).toEqual([`${classOf(name, 'UserAdapter')}.staticLogin`, '()V'])
    // None of these is a record: two can't be parsed and one is null. They must neither throw nor
    // end the login.
    for (const torn of ['{', 'null', '']) native.say('user', torn)
    // Stops one second short of the limit of 120000 ms, so the replies still count.
    await clock.run(119000)
    for (const reply of replies) say('user', { action: 'login', ...reply })
    // Reaches the limit. Only the login that has heard nothing of its own ends here, with a
    // time-out.
    await clock.run(1000)
    say('user', { action: 'login', code: 2, uid: 'late' })
    expect(heard).toEqual([end])
  })

  test('ends the app', () => {
    const system = started(name, 'system')
    expect(lastCall()).toEqual([`${classOf(name, 'SystemAdapter')}.staticInit`, '()V'])
    system.exitProgram()
    expect(lastCall()).toEqual([`${classOf(name, 'SystemAdapter')}.staticExitProgram`, '()V'])
    // huawei and wechat have no `mayKill`, so they give false.
    expect(system.canKillAppProcess?.()).toBe(!['huawei', 'wechat'].includes(name))
  })
})

// The code 5 shows the exception for honor, whose `lacksTimeOut` makes it an ordinary failure. The
// reply in the name of oppo is ignored, so that payment ends by its time limit.
describe.each(['alipay', 'honor', 'huawei', 'vivo', 'wechat', 'xiaomi'])('%s', (name) => {
  test.each([
    [{ code: 2 }, ['ok', 'pay']],
    [{ code: 4 }, ['PAY_IAP_CANCEL', '支付取消']],
    [{ code: 5 }, name === 'honor' ? ['PAY_ERROR', '支付失败'] : ['PAY_IAP_OZNA_TIME_OUT', '支付超时']],
    [{ code: 7, msg: '余额不足' }, ['PAY_ERROR', '余额不足']],
    [{ code: 2, plugin: 'oppo' }, ['PAY_IAP_OZNA_TIME_OUT', '支付超时']],
  ])('a payment that is answered %j ends once', async (reply, end) => {
    started(name, 'pay').pay({ no: 1 }, callback)
    expect(lastCall()).toEqual([`${classOf(name, 'IAPAdapter')}.staticPay`, `(${TEXT})V`, '{"no":1}'])
    // The second reply comes after the first has removed the listener, and must change nothing.
    for (const _ of [1, 2]) say('pay', { action: 'pay', ...reply })
    // By now the time limit has passed as well, so neither it nor the success below may add an
    // entry.
    await clock.run(60000)
    say('pay', { action: 'pay', code: 2 })
    expect(heard).toEqual([end])
  })
})

test.each(['huawei', 'vivo', 'xiaomi'])('an ad of %s rewards once, and only for itself', (name) => {
  const ads = started(name, 'ads')
  ads.showAds({ adUnitId: 'v', adType: AdType.rewarded, adInfo: { scenes: 'x' }, callback })
  expect(lastCall()).toEqual([
    `${classOf(name, 'AdsAdapter')}.staticShowAds`,
    `(${TEXT}I${TEXT})V`,
    'v',
    0,
    '{"scenes":"x"}',
  ])
  // Names another ad, so it is dropped and no 'complete' appears among the results.
  say('ads', { action: 'complete', adUnitId: 'other' })
  // These replies name no ad and count for 'v'. The second 'reward' and the second 'close' are
  // repetitions.
  for (const action of ['show', 'reward', 'reward', 'close', 'close']) say('ads', { action })
  // Replaces the listener of 'v'. The error that follows gets the code for banners, because the
  // type is taken from the new request.
  ads.showAds({ adUnitId: 'b', adType: AdType.banner, callback })
  expect(lastCall().slice(2)).toEqual(['b', 1, ''])
  say('ads', { action: 'error', adUnitId: 'b' })
  expect(heard).toEqual([
    ['ok', 'show'],
    ['ok', 'reward'],
    ['ADS_REWARD_VIDEO_CLOSED', '关闭广告'],
    ['ADS_BANNER_RENDER_FAILED', '广告错误'],
  ])
})

// Each vendor has its own bridge, so both listen to the event 'pay' at once and only the name in a
// reply separates them. The start of alipay is answered with 1, which isn't a success, so its
// payment is refused.
test('two vendors on one event keep apart', () => {
  const wechat = started('wechat', 'pay', null)
  const alipay = started('alipay', 'pay', 1)
  say('pay', { action: 'init', code: 0, plugin: 'wechat' })
  for (const each of [alipay, wechat]) each.pay({}, callback)
  say('pay', { action: 'pay', code: 2, plugin: 'alipay' })
  // The single entry is the refusal of alipay. The reply in its name hasn't ended the payment that
  // wechat is waiting for.
  expect(heard).toEqual([['PAY_ERROR', '未初始化']])
  say('pay', { action: 'pay', code: 2, plugin: 'wechat' })
  expect(heard.at(-1)).toEqual(['ok', 'pay'])
})

test('a start may be answered late, and the phone’s app may connect late', async () => {
  const user = started('wechat', 'user', null)
  await clock.run(20000)
  user.login({ force: false, callback })
  // Carries no plug-in name, so it counts for every plug-in. The login before it was refused, and
  // the one after it goes through.
  say('user', { action: 'init', code: 0 })
  user.login({ force: false, callback })
  say('user', { action: 'login', code: 2, uid: 'a' })

  // There is no native app while alipay starts. It is back before the clock moves, and a success
  // reported 200 ms later must still count.
  useNativeBridge(null)
  const alipay = started('alipay', 'pay', null)
  useNativeBridge(native)
  await clock.run(200)
  say('pay', { action: 'init', code: 0 })
  alipay.pay({}, callback)
  say('pay', { action: 'pay', code: 2 })
  expect(heard).toEqual([
    ['AUTH_LOGIN_FAILED', '未初始化'],
    ['ok', 'a'],
    ['ok', 'pay'],
  ])
})

test('on iOS methods are selectors, and a call that fails is logged without its arguments', () => {
  host.facts.platform = 'ios'
  // The name has two colons, one for the settings and one for the signature. `staticLogin` has no
  // arguments, so its name ends with one colon.
  native.statics['PluginWechatUserAdapter.staticInit::'] = (_signature, params) => {
    // Quotes the parameters in the error, so the test would notice if the bridge logged the error
    // itself.
    throw new Error(`bad ${params}`)
  }
  // Drops the lines of earlier tests, because the checks below read everything that was logged.
  errors.mockClear()
  started('wechat', 'user').login({ force: false, callback })
  expect(lastCall()).toEqual(['PluginWechatUserAdapter.staticLogin:', '()V'])
  expect(String(errors.mock.calls)).toMatch('[NativeBridge] callStatic PluginWechatUserAdapter.staticInit')
  expect(String(errors.mock.calls)).not.toMatch('secret')
})

// Shows the defaults for an empty event, `event_id` in place of a missing message, and `errorCode`
// replacing a tag of the same name.
test.each([
  [{}, ['', 'info', '', '']],
  [{ event_id: 'e', errorCode: 'C1' }, ['e', 'info', '', '{"error.code":"C1"}']],
  [
    { message: 'm', level: 'fatal', extra: { a: 1 }, errorCode: 'C1', tags: { b: '2', 'error.code': 'x' } },
    ['m', 'fatal', '{"a":1}', '{"b":"2","error.code":"C1"}'],
  ],
])('the crash event %j', (event, sent) => {
  // The start stays unanswered, and the event must be sent all the same.
  started('sentry', 'crash', null).reportEvent(event)
  expect(lastCall()).toEqual([`${classOf('sentry', 'CrashAdapter')}.staticSendEvent`, `(${TEXT.repeat(4)})V`, ...sent])
})

test.each([
  [undefined, 'user_set'],
  ['2', 'user_add'],
  ['user_append', 'user_append'],
  [99, 'user_set'],
])('the action %j on a property of the player is %s', (action, sent) => {
  started('thinkingdata', 'analytics').setUserProperties({ gold: 1, action })
  expect(lastCall().slice(2)).toEqual([sent, JSON.stringify({ gold: 1, action })])
})

// Each row gives the vendor, the capability, the method, its arguments and the last native call.
// `getUserInfo` reads the token after the user ID, so the token is last. For xiaomi `canPay` stops
// at the question whether the SDK is ready. For honor `openLink` does nothing, so the start
// remains the last call.
test.each<[string, Capability, string, unknown[], unknown[]]>([
  ['vivo', 'user', 'setRoleInfo', [{ a: 1 }], ['UserAdapter.staticSetRoleInfo', `(${TEXT})V`, '{"a":1}']],
  ['huawei', 'user', 'getUserInfo', [], ['UserAdapter.staticGetAccessToken', `()${TEXT}`]],
  ['xiaomi', 'pay', 'canPay', [], ['SDKWrapper.staticIsInited', '()Z']],
  ['alipay', 'pay', 'canPay', [], ['IAPAdapter.staticCanPay', '()Z']],
  ['wechat', 'system', 'openLink', ['u'], ['SystemAdapter.staticOpenLink', `(${TEXT})V`, 'u']],
  ['honor', 'system', 'openLink', ['u'], ['SystemAdapter.staticInit', '()V']],
  ['sentry', 'crash', 'reportException', ['e'], ['CrashAdapter.staticReportException', `(${TEXT}${TEXT})V`, 'e', '']],
])('the last that the host hears of %s’s %s.%s', (name, capability, operation, args, [target, ...sent]) => {
  const adapter = started(name, capability)
  // Finds the method by the name in the table, and passes the adapter as `this`.
  Reflect.get(adapter, operation).apply(adapter, args)
  expect(lastCall()).toEqual([classOf(name, String(target)), ...sent])
})

test('the SDK finds the adapters that its configuration names, and logs in by them', async () => {
  const plugins = [
    { name: 'huawei', modules: ['user', 'system'] },
    { name: 'thinkingdata', modules: ['analytics'] },
  ]
  const world = await sdkWorld({ config: { channel: 'huawei', tovi: { plugins } }, isNative: true })
  // From here on `say` and `lastCall` must use the native app of this world, not the one from
  // `beforeEach`.
  native = world.native
  native.statics[`${classOf('huawei', 'SystemAdapter')}.staticGetSystemInfo`] = () => '{"SDKVersion":"5.0.1"}'
  native.statics[`${classOf('huawei', 'UserAdapter')}.staticGetAttributeDeviceId`] = () => 'oaid'
  await world.clock.run(9000)
  world.service.login()
  say('user', { action: 'login', code: 2, uid: 'u', session: 'token-1' })
  // The uid of the reply arrives as `open_id` and its session as `token`. The device ID comes from
  // the native method set above, which is asked because huawei has `tracks`.
  expect(world.api.appLogin.mock.lastCall?.[0]).toMatchObject({
    platform: 'huawei',
    action: 'v5',
    body: { open_id: 'u', token: 'token-1', tracker_type: 'huawei', tracker_device_id: 'oaid' },
  })
  // Index 0 holds the signature, so index 1 is the first argument of a method.
  expect(native.called.map(({ args }) => args[1])).toContain('ozna_complete_login')
  // The session may go to the server, but must not appear in any call to the native app.
  expect(JSON.stringify(native.called)).not.toMatch('token-1')
})
