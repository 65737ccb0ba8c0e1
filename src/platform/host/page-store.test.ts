import { afterEach, expect, test, vi } from 'vitest'
import { pageTexts } from './page-store'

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
