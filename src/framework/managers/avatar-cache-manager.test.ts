/*
 * Runs `AvatarCacheManager` against a memory host whose server returns small pictures, large ones,
 * a 404 or a web page, depending on the face id. `asked` holds the downloads and `arrived` the ids
 * announced on the bus. The shared `timer` must run, because the manager delays its batches with
 * it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { mvc } from '../../net/core/mvc'
import { installMemoryHost, type MemoryHost } from '../../platform/host/memory'
import { define } from '../core/define'
import { EVT } from '../core/evt'
import { timer } from '../core/timer'
import { AvatarCacheManager } from './avatar-cache-manager'

let host: MemoryHost
let cache: AvatarCacheManager
let arrived: string[]
/** The face ids that were asked for, with the time. */
let asked: [face: string, time: number][]
const owner = {}

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  host = await installMemoryHost()
  define.customFaceUrl = 'http://faces'
  arrived = []
  asked = []
  host.network.serve('http://faces', ({ url }) => {
    const face = /faces\/(.*)\.png/.exec(url)![1]!
    asked.push([face, host.clock.now()])
    if (face.startsWith('big')) return { body: new Uint8Array(300_000) }
    if (face === 'lost') return { status: 404 }
    return { body: face === 'page' ? '\n<!doctype html>' : new Uint8Array([1, 2, 255]) }
  })
  mvc.on(EVT.SetPlayerAvatar, (face: string) => arrived.push(face), owner)
  timer.start()
  cache = new AvatarCacheManager()
  await cache.init()
})

afterEach(() => {
  // If a tick stayed pending, `start` in the next test would do nothing.
  timer.shutdown()
  mvc.offAll(owner)
})

test('the pictures of a table come in one batch, once, and survive a restart', async () => {
  for (const face of ['a', 'b', 'a', 'c']) cache.cache(face)
  // The delay is at least 500 ms, so nothing may be downloaded yet.
  await host.clock.run(400)
  expect(asked).toEqual([])
  await host.clock.run(1500)
  expect(arrived).toEqual(['a', 'b', 'c'])
  expect(new Set(asked.map(([, time]) => time)).size).toBe(1)
  expect(cache.getUrl('b')).toBe('data:image/png;base64,AQL/')

  const next = new AvatarCacheManager()
  await next.init()
  expect([next.cached('a'), next.cached('z')]).toEqual([true, false])
})

test('a lost picture, or a page in its place, is tried four times and may then be asked for again', async () => {
  for (const face of ['lost', 'page']) cache.cache(face)
  await host.clock.run(10000)
  // Each id gets one try and three retries, which makes eight downloads for two ids. After the
  // last failure the id leaves `requested`, so `cache` accepts it again.
  expect([asked.length, arrived]).toEqual([8, []])
  cache.cache('lost')
  await host.clock.run(2000)
  expect(asked.length).toBe(9)
})

test('of large pictures the device keeps the newest that fit', async () => {
  // 300,000 bytes become 400,000 characters of base64 plus a prefix of 22. Two such texts fit into
  // 1,000,000 characters, three don't, and the newest are stored first.
  const faces = ['big1', 'big2', 'big3']
  for (const face of faces) {
    cache.cache(face)
    await host.clock.run(2000)
  }
  const next = new AvatarCacheManager()
  await next.init()
  expect(faces.map((face) => next.cached(face))).toEqual([false, true, true])
})

test('keeps the two hundred that were fetched last', async () => {
  cache.cache('old')
  await host.clock.run(2000)
  // With 'old' there are now 201 pictures, one more than the capacity, and the oldest is dropped.
  for (let face = 0; face < 200; face++) cache.cache(`${face}`)
  await host.clock.run(2000)
  expect([cache.cached('old'), cache.cached('0'), cache.cached('199')]).toEqual([false, true, true])
})
