import { afterEach, expect, test, vi } from 'vitest'
import { pageSecrets, pageTexts } from './page-store'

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
  const table = (name: string) => ({
    get: (key: string) => ({ result: rows.get(name + key) }),
    put: (value: unknown, key: string) => rows.set(name + key, value),
  })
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

  rows.clear()
  const first = await pageSecrets(database)
  await first.set('token', 'first')
  expect(await first.get('token')).toBe('first')
})
