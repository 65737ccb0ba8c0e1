/*
 * Drives the SDK's service through start-up, consent, login, renewal, stored values and battery on
 * a host in memory. `sdkWorld` reloads the modules for each world, so singletons carry no state
 * from one to the next. Results are mostly read from `bus`, the record of events sent, while `api`
 * plays the server and `native` the phone. Waits are ended by moving the time with `clock.run`.
 */
import { expect, test, vi } from 'vitest'
import {
  BRIDGE_EVENT_PLATFORM_INIT_FAIL,
  BRIDGE_EVENT_PLATFORM_INIT_SUCCESS,
  BRIDGE_EVENT_PLATFORM_ON_HIDE,
  BRIDGE_EVENT_VERIFY_LOGIN_FAIL,
  BRIDGE_EVENT_VERIFY_LOGIN_SUCCESS,
} from './bridge-events'
import { readBatteryInfo } from './device-state'
import { ErrorCode } from './sdk-defs'
import type { LoginCallbacks } from './sdk-types'
import { sdkWorld } from './test-world'

const packaged = { 'resources/appconfig/appconfig.json': { channel: 'release', tovi: { appName: '翻簇' } } }

test('starts with the configuration of the phone and the plug-ins that it names', async () => {
  const { service, native, clock, device, bus, host, sdk, pluginModules, warnings, api } = await sdkWorld({
    assets: packaged,
    isNative: true,
    facts: { platform: 'android' },
  })
  const init = vi.fn()
  class Part {
    init = init
  }
  pluginModules.set('wechat', { user: Part as never, crash: Part as never })
  // The registry holds no `ads` for wechat, so that module is skipped. `Wechat` differs from the
  // registered name only in its capital; the lookup is exact, so the entry gets a warning and no
  // instances. Neither stops the start.
  const plugins = [
    { name: 'wechat', modules: ['user', 'ads', 'crash'], params: { spm: 'x', key: 1 } },
    { name: 'Wechat' },
  ]
  native.answers.tovi_get_app_config = () => JSON.stringify({ spm: '9', tovi: { plugins } })
  native.answers.tovi_get_device_info = () => '{"uuid":"u"}'
  native.answers.tovi_save_device_id = () => 'ok'
  device.texts.set('tovi_compliance_agreed', 'true')
  api.getDeviceId.mockImplementation((_request, reply) => reply({ code: 200, data: { device_id: 'D7' } }))

  // `init` and the clock run side by side, because awaiting `init` alone would hang on any wait
  // that needs the clock.
  await Promise.all([service.init(), clock.run(9000)])

  expect(bus).toEqual([[BRIDGE_EVENT_PLATFORM_INIT_SUCCESS]])
  expect(sdk.core.config.tovi).toEqual({ appName: '翻簇', plugins })
  // `user` gets the entry's own params. For `crash`, the channel and spm of the configuration are
  // laid over them, so `spm` turns from 'x' into '9' while `key` stays 1.
  expect(init.mock.calls).toEqual([[{ spm: 'x', key: 1 }], [{ channel: 'release', spm: '9', key: 1 }]])
  expect(sdk.core.getPlugin('wechat', 'ads')).toBeUndefined()
  expect(warnings).toHaveBeenCalledWith('plug-in Wechat is not in the registry')
  expect(native.told).toContainEqual({ name: 'tovi_save_device_id', data: 'D7' })

  host.setShown(false)
  expect(service.inShow()).toBe(false)
  expect(bus.at(-1)).toEqual([BRIDGE_EVENT_PLATFORM_ON_HIDE])
})

test('asks for consent first, and fails where it cannot', async () => {
  const asked = await sdkWorld({ assets: packaged })
  let agree = () => {}
  asked.sdk.compliance.mountToRoot = async () => ({
    addComplianceAgreedListener: (listener) => {
      agree = listener
    },
  })
  await asked.service.init()
  // Consent has no time limit: after a minute there is neither success nor failure.
  await asked.clock.run(60000)
  expect(asked.bus).toEqual([])
  agree()
  await asked.clock.run(9000)
  expect(asked.bus).toEqual([[BRIDGE_EVENT_PLATFORM_INIT_SUCCESS]])

  vi.spyOn(console, 'error').mockImplementation(() => {})
  const broken = await sdkWorld({ assets: packaged })
  broken.sdk.compliance.mountToRoot = () => Promise.reject(new Error('no package'))
  await broken.service.init()
  await broken.clock.run(1)
  // The event carries no reason, because the service drops the code and message that start-up
  // hands it.
  expect(broken.bus).toEqual([[BRIDGE_EVENT_PLATFORM_INIT_FAIL]])
})

test.each([
  ['release', ErrorCode.AUTH_LOGIN_FAILED],
  ['release', ErrorCode.AUTH_LOGIN_CANCEL],
  ['xiaomi', ErrorCode.AUTH_LOGIN_FAILED],
])('a login that fails on %s with %i is told to the app', async (channel, code) => {
  const { service, api, bus } = await sdkWorld({ config: { channel } })
  service.login()
  const callbacks = api.setLoginCallback.mock.calls[0]![0] as LoginCallbacks
  callbacks.fail(code, '不行')
  expect(bus).toEqual([[BRIDGE_EVENT_VERIFY_LOGIN_FAIL, '不行']])
})

test('a renewed login reaches the user record', async () => {
  const { service, api, bus, clock } = await sdkWorld({ config: { channel: 'release' } })
  service.reLogin()
  expect(bus.pop()).toEqual([BRIDGE_EVENT_VERIFY_LOGIN_FAIL, '无 lastUserId'])

  // Imported after `sdkWorld`, because that resets the modules; a static import would give a
  // `ToviUser` other than the one the SDK uses.
  const { ToviUser } = await import('../account/tovi-user')
  const user = { user_id: 7, oauth_token: 'old', oauth_token_expire: '2026-01-02 00:00:00', refresh_token: 'r' }
  ToviUser.instance.setUser(user)
  service.login()
  api.setLoginCallback.mock.calls[0]![0].success(user)
  api.refreshOAuthToken.mockImplementation((_request, reply) => reply({ code: 200, data: { oauth_token: 'new' } }))
  service.reLogin()
  await clock.run(1)
  expect(bus.pop()).toEqual([BRIDGE_EVENT_VERIFY_LOGIN_SUCCESS, { oauth_token: 'new' }])
  expect(service.getUserInfo()).toEqual({ ...user, oauth_token: 'new' })

  api.refreshOAuthToken.mockImplementation(() => {})
  service.reLogin()
  service.reLogin()
  // One call is from the renewal above and one from this pair, as the second `reLogin` only joins
  // the waiting list.
  expect(api.refreshOAuthToken).toHaveBeenCalledTimes(2)
  const late = api.refreshOAuthToken.mock.lastCall![1]
  // Logging out empties the waiting list and forgets the renewal, so the late reply sends no event
  // and leaves the user record alone.
  service.logout()
  bus.length = 0
  late({ code: 200, data: { oauth_token: 'late' } })
  expect([bus, service.getUserInfo()?.oauth_token]).toEqual([[], 'new'])
})

test('values come back as their default asks', async () => {
  const { service, memory } = await sdkWorld()
  const float = (value: number) => ({ __type__: 'float', value })
  // The fallback decides the type that is read. A stored 218 comes back as the text '218' for a
  // plain 0, but a float wrapper gives a number. An object is parsed for a null fallback and stays
  // JSON text for undefined. An empty text counts as missing; a stored false doesn't.
  const cases: [value: unknown, fallback: unknown, read: unknown][] = [
    [undefined, float(0.5), 0.5],
    [undefined, { music: true }, { music: true }],
    ['', 'none', 'none'],
    [false, true, false],
    [218, 0, '218'],
    [float(0.4), float(1), 0.4],
    [{ a: [1] }, null, { a: [1] }],
    [{ a: 1 }, undefined, '{"a":1}'],
  ]
  for (const [value, fallback, read] of cases) {
    service.setLocalStorage('key', value)
    expect(await service.getLocalStorage('key', fallback)).toEqual(read)
  }
  // Written straight to the device, past `setLocalStorage`. Broken JSON rejects instead of giving
  // the fallback.
  memory.device.texts.set('key', 'torn{')
  await expect(service.getLocalStorage('key', {})).rejects.toThrow()
})

test('the battery: what the phone says, or full when it is silent', async () => {
  expect(readBatteryInfo('{"level":150,"isCharging":"true"}')).toEqual({ level: 100, isCharging: true })
  // A level that isn't a number, or an answer that can't be parsed, counts as 0, unlike a silent
  // phone, which counts as 100.
  expect(readBatteryInfo('{"level":"abc"}')).toEqual({ level: 0, isCharging: false })
  expect(readBatteryInfo('torn{')).toEqual({ level: 0, isCharging: false })

  const { service, native, clock } = await sdkWorld({ isNative: true, facts: { platform: 'android' } })
  const answers: unknown[] = []
  service.getBatteryInfo().then((info) => answers.push(info))
  await clock.run(1999)
  expect(answers).toEqual([])
  await clock.run(1)
  // The two seconds are over, so this answer comes too late and the full battery stands.
  native.say('tovi_get_battery_info', '{"level":3}')
  expect(answers).toEqual([{ level: 100, isCharging: false }])
})
