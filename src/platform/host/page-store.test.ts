/*
 * Checks that texts, secrets and files survive a browser storage that is absent, full or hanging.
 * The first two tests put a store in place that refuses writes and read the values back through
 * the public functions. The others use `slowDatabase`, whose opening and transaction the test
 * completes by hand, and move the time with a `HandClock`.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { useClock } from '../base/clock'
import { HandClock } from '../base/hand-clock'
import { Files } from '../engine/files'
import { pageDatabase, pageFiles, pageSecrets, pageTexts } from './page-store'

afterEach(() => vi.unstubAllGlobals())

const full = {
  getItem: (key: string) => (key === 'old' ? 'kept' : null),
  setItem() {
    throw new DOMException('full', 'QuotaExceededError')
  },
  removeItem() {},
}

test.each([
  ['a web view without one', null, null],
  ['one that is full', full, 'kept'],
])('texts last as long as the page with %s', (_name, store, old) => {
  // Must come before `pageTexts()`, which looks up `localStorage` once and keeps what it finds.
  vi.stubGlobal('localStorage', store)
  const texts = pageTexts()
  texts.set('user', '7')
  expect([texts.get('user'), texts.get('old'), texts.keys().includes('user')]).toEqual(['7', old, true])
  texts.remove('user')
  expect(texts.get('user')).toBeNull()
})

test('secrets outlast starts on a full disk, and new ones the page', async () => {
  const rows = new Map<string, unknown>()
  let isFull = false
  // One map serves all tables, with the table's name before the key: the token is at
  // "secretstoken", the encryption key at "keyssecrets".
  const table = (name: string) => ({
    get: (key: string) => ({ result: rows.get(name + key) }),
    put: (value: unknown, key: string) => rows.set(name + key, value),
  })
  // Reading still works on the full disk. Only writing transactions fail.
  const database: Parameters<typeof pageSecrets>[0] = async (mode, work) => {
    if (isFull && mode === 'readwrite') throw new DOMException('full', 'QuotaExceededError')
    return work(((name: string) => table(name)) as never)()
  }
  vi.spyOn(console, 'error').mockReturnValue()

  await (await pageSecrets(database)).set('token', 'old')
  isFull = true
  const next = await pageSecrets(database)
  expect(await next.get('token')).toBe('old')
  await next.set('token', 'new')
  expect(await next.get('token')).toBe('new')

  // Now the encryption key is gone too and a new one can't be saved, so the secret lives only in
  // memory.
  rows.clear()
  const first = await pageSecrets(database)
  await first.set('token', 'first')
  expect(await first.get('token')).toBe('first')
})

/** A database that opens, and completes its transaction, only when the test calls `onsuccess` and `oncomplete`. */
function slowDatabase() {
  const table = { getAllKeys: () => ({ result: [] }), getAll: () => ({ result: [] }) }
  const transaction = { objectStore: () => table, oncomplete() {} }
  const connection = { transaction: () => transaction, close: vi.fn() }
  const request = { result: connection, onsuccess() {} }
  const open = vi.fn(() => request)
  vi.stubGlobal('indexedDB', { open })
  const time = new HandClock()
  useClock(time)
  return { open, request, connection, transaction, time }
}

test.each(['opening', 'transaction'])('the app does without a database that hangs at its first %s', async (hangs) => {
  const { open, request, connection, time } = slowDatabase()
  vi.spyOn(console, 'error').mockReturnValue()
  const files = new Files()
  const failed = vi.fn()
  files.open(pageFiles(pageDatabase())).catch(failed)
  if (hangs === 'transaction') request.onsuccess()
  await time.run(10_000)
  expect(failed).toHaveBeenCalled()

  for (const name of ['a', 'b']) files.writeText(`/files/${name}`, name)
  expect(await files.saved()).toBe(false)
  // Once the wait is over, later transactions fail before they try to connect, so the two writes
  // open nothing.
  expect(open).toHaveBeenCalledTimes(1)

  // The late answer of the opening arrives after the app has given up. The connection must then be
  // closed.
  request.onsuccess()
  await time.run(0)
  expect(connection.close).toHaveBeenCalled()
})

test('a device that sleeps while the database opens still loads its files', async () => {
  const { request, transaction, time } = slowDatabase()
  const loaded = pageFiles(pageDatabase()).load()
  // The jump uses up only the first 5 of the 10 seconds of patience. The second 5 begin when that
  // timer runs, which leaves time for the answer.
  time.skip(60_000)
  await time.run(0)
  request.onsuccess()
  // Lets the code go on to set its own `oncomplete`. Called earlier, the empty one would run and
  // `loaded` would never settle.
  await time.run(0)
  transaction.oncomplete()
  expect(await loaded).toEqual([])
})
