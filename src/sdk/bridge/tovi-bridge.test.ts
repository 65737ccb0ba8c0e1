/*
 * Runs the bridge against a fake native app, HarmonyOS's static calls and a browser without any
 * native app. A memory host supplies the clock, which the tests move by hand, so time-outs need no
 * real waiting. A test that uses the bridge calls `start` first, since that sets the platform and
 * replaces `native` and `memory`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { FakeNative } from '../../platform/host/fake-native'
import type { HostFacts } from '../../platform/host/host'
import { installMemoryHost, MemoryDevice, type MemoryHost } from '../../platform/host/memory'
import { sdk } from '../core/ports'
import { setStage } from '../http/quillo'
import { browserName, deviceSign, systemName } from './device-info'
import { ToviBridge } from './tovi-bridge'

const HARMONY = 'entry/src/main/ets/ToviBridge.entry'

let memory: MemoryHost
let native: FakeNative

const start = async (platform: HostFacts['platform'], device = new MemoryDevice()) => {
  native = new FakeNative()
  memory = await installMemoryHost({ native: platform === 'other' ? undefined : native, device, facts: { platform } })
  // The bridge is one shared object, so device information kept by an earlier test would otherwise
  // answer in this one.
  ToviBridge.deviceInfo = null
}

beforeEach(() => {
  Object.assign(sdk, { core: { config: { appVersion: '1.2.3', deviceSalts: { prod: 'p', test: 't' } } } })
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})

// An empty answer still counts as an answer and gives null. Only silence falls back to the
// configured version.
test.each([
  ['an answer', '2.0', '2.0'],
  ['an empty answer', '', null],
  ['no answer', undefined, '1.2.3'],
])('%s about the app version', async (_, answer, version) => {
  await start('android')
  if (answer !== undefined) native.answers.tovi_get_app_version = () => answer
  const asked = ToviBridge.getAppVersion()
  // This is the bridge's default wait for a reply, so a question without an answer times out here.
  await memory.clock.run(3000)
  expect(await asked).toBe(version)
})

test('the first device information answers every question and is kept', async () => {
  await start('android')
  // Both questions are asked before the reply comes, so a single event has to settle both.
  const both = [ToviBridge.getDeviceInfo(), ToviBridge.getDeviceInfo()]
  native.say('tovi_get_device_info', '{"uuid":"u"}')
  expect(await Promise.all(both)).toEqual([{ uuid: 'u' }, { uuid: 'u' }])
  // Empties the record of sent messages, so that the last check proves that the third question
  // never reached the native app.
  native.told.length = 0
  expect(await ToviBridge.getDeviceInfo()).toEqual({ uuid: 'u' })
  expect(native.told).toEqual([])
})

test('unzipping waits for its own archive, or half a minute', async () => {
  await start('android')
  const [first, second] = [ToviBridge.unzipAsset('a.zip', 'to'), ToviBridge.unzipAsset('b.zip')]
  expect(native.told[0]).toEqual({ name: 'tovi_unzip_asset', data: '{"assetPath":"a.zip","destPath":"to"}' })
  native.say('tovi_unzip_asset_callback', '{"assetPath":"a.zip","isSuccess":true,"files":3}')
  // Only `a.zip` got a reply. Running the clock for the whole default wait makes `b.zip` fail by
  // time-out.
  await memory.clock.run(30000)
  expect(await first).toEqual({ assetPath: 'a.zip', isSuccess: true, files: 3 })
  expect(await second).toEqual({ assetPath: 'b.zip', isSuccess: false })
})

test('HarmonyOS answers calls at once and reports through its one function', async () => {
  await start('openharmony')
  native.statics[`${HARMONY}/saveDeviceId`] = (data, now) => (data === '{"deviceId":"D"}' && now ? 'ok' : 'no')
  native.statics[`${HARMONY}/getDeviceInfo`] = () => '{"uuid":"u"}'
  // The events are sent while the static call is still running, so this passes only if the bridge
  // listens before it calls. The reply with the foreign `reqId` must be ignored, and `isSuccess:
  // 1` must come out as `true`.
  native.statics[`${HARMONY}/unzipAsset`] = (data) => {
    const { reqId } = JSON.parse(String(data))
    const say = Reflect.get(globalThis, '__toviOnNativeEvent')
    say('tovi_unzip_asset_callback', '{"reqId":"other","isSuccess":false}')
    say('tovi_unzip_asset_callback', JSON.stringify({ reqId, isSuccess: 1 }))
  }
  expect(await ToviBridge.saveDeviceId('D')).toBe(true)
  expect(await ToviBridge.getDeviceInfo()).toEqual({ uuid: 'u', device_sign: deviceSign('u') })
  expect(await ToviBridge.unzipAsset('a.zip')).toEqual({ isSuccess: true, assetPath: 'a.zip' })
  // Neither call has a static here, so each gives its result for a failed call: a fixed ABI, and
  // null for the device id.
  expect([await ToviBridge.getAbi(), await ToviBridge.getDeviceId()]).toEqual(['arm64-v8a', null])
})

test('a browser keeps its device sign across runs, for each kind of stage', async () => {
  // Shared by all three runs, so the stored uuid stays the same and only the salt changes the
  // sign: `p` for prod, `t` for test.
  const device = new MemoryDevice()
  const signs = []
  for (const stage of ['prod', 'prod', 'test']) {
    await start('other', device)
    setStage(stage)
    signs.push((await ToviBridge.getDeviceInfo())?.device_sign)
  }
  expect(signs[0]).toMatch(/^[0-9a-f]{32}$/)
  expect(signs[1]).toBe(signs[0])
  expect(signs[2]).not.toBe(signs[0])
})

// The Edge agent also contains the marks of Chrome and Safari, so it checks the order of the list.
// `Firefox/` without digits gives the name alone, with no trailing space.
test.each([
  ['Mozilla/5.0 (Windows NT 10.0) Chrome/120.0 Safari/537.36 Edg/120.1', 'Windows', 'Edge 120.1'],
  ['Mozilla/5.0 (Linux; Android 14) Chrome/120.0 Safari/537.36', 'Android', 'Chrome 120.0'],
  ['Mozilla/5.0 (iPhone; CPU iPhone OS 17 like Mac OS X) Version/17.1 Safari/604', 'macOS', 'Safari 17.1'],
  ['Mozilla/5.0 (X11; Linux x86_64) Firefox/', 'Linux', 'Firefox'],
  ['', 'Unknown', 'Unknown'],
])('%s', (agent, system, browser) => {
  expect([systemName(agent), browserName(agent)]).toEqual([system, browser])
})
