/*
 * Runs `CloudKVService` against a small imitation of the cloud that keeps its values per player
 * and records each write. Time is simulated: `wait` advances the service's own counters and the
 * clock on which the network runs. `login` does what a real login does, first for the API and then
 * for the service.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { setUserId } from '../../sdk/http'
import { apiWorld } from '../managers/test-api'
import { CloudKVErrorCode, CloudKVService } from './cloud-kv-service'

const { SUCCESS, INVALID_KEY, INVALID_VALUE, VALUE_TOO_LARGE, NETWORK_ERROR } = CloudKVErrorCode

let world: Awaited<ReturnType<typeof apiWorld>>
let service: CloudKVService
/** The values in the cloud, by player and key. */
let cloud: Record<string, Record<string, string>>
/** The writes that the cloud has received, as "key=value". */
let writes: string[]
let isDown: boolean

beforeEach(async () => {
  for (const method of ['debug', 'warn'] as const) vi.spyOn(console, method).mockImplementation(() => {})
  world = await apiWorld({})
  cloud = { 7: {}, 8: {} }
  writes = []
  isDown = false
  world.network.serve('https://localhost/game/cloud/storage/user/', ({ method, url, headers = [], body = '' }) => {
    // The player is taken from the request's header, so a write sent in the wrong name would land
    // in the wrong player's values.
    const values = cloud[headers.find(([name]) => name === 'x-qz-userid')?.[1] ?? '']
    const keys = decodeURIComponent(new URL(url).pathname.split('/').at(-1)!).split(',')
    // While `isDown` is true, nothing is read or stored, and the request counts as failed.
    if (isDown || !values) return { body: { code: 500, msg: '不行' } }
    if (method === 'GET') {
      const data = keys.filter((key) => key in values).map((key) => ({ data_key: key, data_value: values[key] }))
      return { body: { code: 200, msg: '', data: data.length > 0 ? data : null } }
    }
    values[keys[0]!] = JSON.parse(body).data_value
    writes.push(`${keys[0]}=${values[keys[0]!]}`)
    return { body: { code: 200, msg: '', data: {} } }
  })
  // Without `debounceSeconds`, the service waits 3 seconds, on which the times below depend. The
  // empty part after the last comma is dropped, leaving the keys a and b.
  service = new CloudKVService().init({ keys: 'a, b,' })
})

const login = (uid: number) => {
  // Must come before `onLogin`, which stores the API's current user as the player's account.
  setUserId(String(uid))
  service.onLogin(uid)
  return world.clock.run(10)
}

/** Lets time pass, for the service too. */
const wait = async (seconds: number) => {
  // Two ticks make a second, each of half a second for both the service and the clock.
  for (let tick = 0; tick < seconds * 2; tick++) {
    service.onUpdate(0.5)
    await world.clock.run(500)
  }
}

test('a known value is written once it has been quiet, a new one at once', async () => {
  cloud[7] = { a: '{"n":1}', b: 'plain' }
  await login(7)
  expect([service.getValue('a', 0), service.getValue('b', 0), service.getValue('c', 0)]).toEqual([{ n: 1 }, 'plain', 0])

  service.setValue('c', true)
  service.setValue('a', 1)
  await wait(2.5)
  // This change starts the 3 seconds again. After another 2.5 seconds nothing is written, and half
  // a second later only the 2 is, never the 1.
  service.setValue('a', 2)
  await wait(2.5)
  expect(writes).toEqual(['c=true'])
  await wait(0.5)
  expect(writes).toEqual(['c=true', 'a=2'])

  service.deleteValue('a')
  await wait(3)
  await login(7)
  // A deleted value is stored as an empty text, which reads back as no value.
  expect([cloud[7].a, service.getValue('a', 'none')]).toEqual(['', 'none'])
})

test('a write that fails is repeated with what the value is by then', async () => {
  await login(7)
  isDown = true
  service.setValue('a', 1)
  service.setValue('b', 1)
  await wait(1)
  // The cloud has given no value for b, so its new value is written at once. The failed write of a
  // is repeated only after 3 quiet seconds, so b=2 comes first.
  service.setValue('b', 2)
  isDown = false
  await wait(3)
  expect(writes).toEqual(['b=2', 'a=1'])
})

test('what was changed here wins over what the cloud has', async () => {
  cloud[7] = { a: '1' }
  // The first answer, with the old value, comes after the write is through.
  world.network.decideFate = ({ kind, url }) => (kind === 'reply' && url.includes('a,b') ? 100 : undefined)
  const loaded = login(7)
  // The value isn't loaded yet, so it counts as new and is written at once. The write is confirmed
  // after the load was requested, so the late '1' doesn't replace the 2.
  service.setValue('a', 2)
  await loaded
  await world.clock.run(200)
  expect([service.getValue('a', 0), writes]).toEqual([2, ['a=2']])
})

// The limit applies to the JSON text, including its two quotes. 字 takes 3 bytes in UTF-8, so 340 ×
// 3 + 2 + 2 = 1024 just fits, while 341 × 3 + 2 = 1025 doesn't. SUCCESS is heard first because the
// change already counts on the device; null and an empty key are refused before that.
test.each<[what: string, key: string, value: unknown, codes: CloudKVErrorCode[]]>([
  ['1024 bytes', 'a', `${'字'.repeat(340)}ab`, [SUCCESS]],
  ['1025 bytes', 'a', '字'.repeat(341), [SUCCESS, VALUE_TOO_LARGE]],
  ['a function', 'a', () => 0, [SUCCESS, INVALID_VALUE]],
  ['null', 'a', null, [INVALID_VALUE]],
  ['no key', '', 1, [INVALID_KEY]],
])('the callback hears what becomes of %s', async (_, key, value, codes) => {
  await login(7)
  const heard: CloudKVErrorCode[] = []
  service.setValue(key, value, (code) => heard.push(code))
  await wait(1)
  expect([heard, writes.length]).toEqual([codes, codes.at(-1) === SUCCESS ? 1 : 0])
})

test('who asks with a callback hears what the cloud has', async () => {
  cloud[7] = { x: '5' }
  await login(7)
  const heard: unknown[] = []
  const ask = async (key: string) => {
    const atOnce = service.getValue(key, 0, (...answer) => heard.push(answer))
    await world.clock.run(500)
    return atOnce
  }
  // The first question returns the fallback, and 5 reaches only the callback. By the second, the
  // value is loaded and returned directly. A key without a value still gives SUCCESS, with the
  // fallback.
  expect([await ask('x'), await ask('x'), await ask('y')]).toEqual([0, 5, 0])
  isDown = true
  await ask('z')
  expect(heard).toEqual([
    [SUCCESS, 5],
    [SUCCESS, 5],
    [SUCCESS, 0],
    [NETWORK_ERROR, 0],
  ])
})

test('nothing of a player reaches the next one', async () => {
  cloud[7] = { a: '1' }
  await login(7)
  // Three stages of a write: a has a known value and still waits to become quiet, b is sent at
  // once, and c stands in the queue behind b.
  service.setValue('a', 2)
  service.setValue('b', 'on its way')
  service.setValue('c', 'behind it')
  // The API already sends in the next player's name, while he is still on his way to the lobby.
  setUserId('8')
  // Long enough for a to become due, but the API's user no longer matches the player's account, so
  // neither a nor c may be sent.
  await wait(4)
  await login(8)
  await wait(4)
  expect([cloud[8], service.getValue('a', 0), service.getValue('c', 0)]).toEqual([{}, 0, 0])
})
