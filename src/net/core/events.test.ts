/*
 * Checks the order and lifetime of signal listeners, then the limits of bit sets and some helpers.
 * The signal tests share one fixture, whose listeners log who was called, with which this and
 * which arguments. Each step in the first test builds on the bindings that the step before it
 * left, so the steps can't be reordered.
 */
import { expect, test } from 'vitest'
import { Bitset } from './bitset'
import { Event } from './events'
import { ut } from './ut'

const a = { name: 'a' }
const b = { name: 'b' }

function emitter() {
  const heard: unknown[][] = []
  function f(this: unknown, ...args: unknown[]) {
    heard.push(['f', this, ...args])
  }
  function g(this: unknown, ...args: unknown[]) {
    heard.push(['g', this, ...args])
  }
  const on = new Event()
  const calls = () => {
    // Empties the array in place, because the tests hold a reference to this same array.
    heard.length = 0
    on.trigger('10002', [1, 2])
    return heard.map(([who]) => who).join('')
  }
  return { on, f, g, heard, calls }
}

test('who hears a signal', () => {
  const { on, f, g, heard, calls } = emitter()
  // The second bindLast replaces f, the only listener so far, so g alone remains.
  on.bindLast(10002, f, a).bindLast(10002, g, b)
  expect(calls()).toBe('g')
  expect(heard).toEqual([['g', b, 1, 2]])
  // Neither call has an effect: f is no longer bound, and bindFirst leaves a name alone that
  // already has g.
  on.off(10002, f, a).bindFirst(10002, f, a)
  expect(calls()).toBe('g')
  on.bind(10002, f, a)
  expect(calls()).toBe('gf')
  on.off(10002, undefined, b)
  expect(calls()).toBe('f')
  on.off(10002).on('all', f, a)
  calls()
  expect(heard).toEqual([['f', a, '10002', [1, 2]]])
  on.off('all').on('10001 10002', f, a, 'key').on({ 10002: g })
  expect(calls()).toBe('fg')
  // Only f has the key, yet g goes too, because offKey drops the whole list of a name.
  on.offKey('key')
  expect(calls()).toBe('')
})

test('what a listener changes counts from the next time on', () => {
  const { on, f, g, calls } = emitter()
  // The running trigger still walks the old list, so f is called once more and g has to wait for
  // the second trigger.
  on.once(10002, () => on.off(10002, f).bind(10002, g))
  on.bind(10002, f)
  expect(calls()).toBe('f')
  expect(calls()).toBe('g')
})

test('a bit set keeps its size', () => {
  const bits = new Bitset(26)
  expect([bits.set(26), bits.set(25), bits.count(), bits.any(), bits.test(26)]).toEqual([-1, 0, 1, true, false])
  // Without an index, set fills exactly the 26 bits, not a full word of 32.
  bits.set()
  expect(bits.count()).toBe(26)
  bits.reset()
  expect(bits.any()).toBe(false)
  expect(() => new Bitset(0)).toThrow()
})

test('utilities', () => {
  const tables = [2, 0, 2, 1].map((chairs, id) => ({ id, getEmptyChairCount: () => chairs }))
  // Tables 0 and 2 both have 2 chairs and keep their order in both directions, so descending isn't
  // simply ascending reversed.
  const ids = (descending: boolean) => ut.sortNew(tables, descending, 'getEmptyChairCount').map((t) => t.id)
  expect([ids(false), ids(true)]).toEqual([
    [1, 3, 0, 2],
    [0, 2, 3, 1],
  ])
  expect(ut.getUint64By32([0xffffffff, 0], 64, false)).toBe(4294967295)
  expect(ut.getUint64By32([0, 1], 64, false)).toBe(2 ** 32)
  expect(ut.getUint64By32([1, 2], 24)).toBe(0)
  expect(ut.getStrLength('ab翻簇')).toBe(6)
  expect(ut.insertArr([1, 2], 1, 9, 2)).toEqual([1, 9, 9, 2])
})
