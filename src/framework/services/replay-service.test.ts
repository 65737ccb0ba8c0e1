/*
 * Takes `ReplayService` through a download in two requests, first for the file's address and then
 * for the file, and on to the provider's parser. `token` and `file` hold what the two requests get
 * as answers, and `world.asked` records the requests in order. The tests change these answers to
 * cause a failure, and `beforeEach` sets them again along with a new service, so no cached file
 * passes from one test to the next.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { mvc } from '../../net/core/mvc'
import { CMD } from '../core/cmd'
import { EVT } from '../core/evt'
import { laterSingletons } from '../core/later-singletons'
import { apiWorld } from '../managers/test-api'
import { ReplayService } from './replay-service'

const failed = vi.fn()
let world: Awaited<ReturnType<typeof apiWorld>>
let service: ReplayService
let token: object
let file: { status?: number; body?: Uint8Array }

beforeEach(async () => {
  for (const method of ['debug', 'warn'] as const) vi.spyOn(console, method).mockImplementation(() => {})
  failed.mockClear()
  world = await apiWorld({ 'GET /oss/file/download/token': () => token })
  token = { code: 200, data: { download_token: { private_download_url: 'https://files/r?key=1' } } }
  file = { body: new Uint8Array([5, 6]) }
  world.network.serve('https://files', () => {
    world.asked.push('file')
    return file
  })
  mvc.on(EVT.ReplayEnterFailed, failed, world)
  // The providers are static and outlive the service, so from the second test on this replaces the
  // earlier one and logs a warning. The parser throws on an empty file, which stands for a damaged
  // one.
  ReplayService.registerProviderStatic(218, {
    isSupported: () => true,
    buildDownloadOptions: (id) => ({ params: { file_id: id }, header: { version: 'v3.2' } }),
    parseReplay(bytes, uid) {
      if (bytes.length === 0) throw new RangeError('readUint8: no more data')
      return { bytes: [...bytes], uid }
    },
  })
  service = new ReplayService()
})

// The bus is shared by the tests, so the listener of this `world` has to go before the next one is
// added.
afterEach(() => mvc.offAll(world))

/**
 * A failure comes back as the error itself, so that the tests can compare it like a result.
 */
const load = (gameId = 218) => world.settle(service.getReplayData(gameId, 'r', 7)).catch((error) => error)

test('a recording is downloaded once', async () => {
  expect([await load(), await load()]).toEqual(Array(2).fill({ bytes: [5, 6], uid: 7 }))
  expect(world.asked).toEqual(['GET /oss/file/download/token', 'file'])
  service.clearCache(218, 'r')
  await load()
  // Two requests for the first load and two after `clearCache`, because the address is asked for
  // again too.
  expect(world.asked.length).toBe(4)
})

test.each<[what: string, prepare: () => void, gameId: number, reason: string]>([
  ['without a provider', () => {}, 1, '[ReplayService] 未注册 gameId=1 的 provider'],
  ['the server refuses', () => (token = { code: 500, msg: '没有录像' }), 218, '没有录像'],
  ['no address', () => (token = { code: 200, data: {} }), 218, '[ReplayService] 回放文件下载路径错误！'],
  ['no file', () => (file = { status: 404 }), 218, '[ReplayService] 回放文件下载失败, HTTP 404'],
  [
    'no answer',
    () => (world.network.decideFate = ({ url }) => (url.includes('token') ? 'cut' : undefined)),
    218,
    '网络异常，请稍后重试',
  ],
  [
    'no network',
    () => (world.network.decideFate = ({ url }) => (url.includes('files') ? 'cut' : undefined)),
    218,
    '[ReplayService] 网络错误',
  ],
  ['a damaged file', () => (file = { body: new Uint8Array() }), 218, 'readUint8: no more data'],
])('a failure is told and can be tried again: %s', async (_, prepare, gameId, reason) => {
  const intact = [token, file] as const
  prepare()
  expect(await load(gameId)).toMatchObject({ message: reason })
  expect(failed.mock.calls).toEqual([[{ gameId, replayId: 'r', reason }]])
  world.network.decideFate = null
  ;[token, file] = intact
  // The same service must recover. The damaged file was cached before it was parsed, so without
  // the delete in the `catch` its empty bytes would be parsed again here.
  expect(await load()).toEqual({ bytes: [5, 6], uid: 7 })
})

test('opens and leaves a replay once', async () => {
  const handle = vi.fn()
  Object.assign(laterSingletons, { logic: { handle } })
  const replayCtx = { uuid: 'r', mainUid: 7 }
  // Nothing is open yet, so this must send no `ExitReplay`; the same goes for the second exit
  // below.
  service.exitReplay()
  await service.openReplay(218, replayCtx)
  expect(service.isInReplayScene).toBe(true)
  service.exitReplay()
  service.exitReplay()
  expect(handle.mock.calls).toEqual([[CMD.EnterReplay, { gameId: 218, replayCtx }], [CMD.ExitReplay]])
})
