/*
 * Checks on which tick `Timer` calls its entries and which place in its list an entry gets. Most
 * tests call `update` themselves, so no clock is needed; one lets a `HandClock` drive the ticks
 * through `start`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { useClock } from '../../platform/base/clock'
import { HandClock } from '../../platform/base/hand-clock'
import { Timer } from './timer'

const warn = vi.spyOn(console, 'warn')
beforeEach(() => {
  warn.mockReset().mockImplementation(() => {})
})

const ticks = (timer: Timer, count: number) => {
  for (let i = 0; i < count; i++) timer.update(16)
}

// An entry counts up by 16 while it is below its interval and is called on the tick after that.
// For 500 ms, 32 ticks reach 512, so tick 33 calls it and tick 66 does so again.
test.each([
  { set: 'setInterval', ms: 0, first: 1, second: 2 },
  { set: 'setInterval', ms: 16, first: 2, second: 4 },
  { set: 'setInterval', ms: 500, first: 33, second: 66 },
  { set: 'setTimeout', ms: 200, first: 14, second: Number.POSITIVE_INFINITY },
] as const)('$set of $ms ms fires on tick $first, then on tick $second', ({ set, ms, first, second }) => {
  const timer = new Timer()
  const fired: number[] = []
  let tick = 0
  timer[set](() => fired.push(tick), {}, ms)
  for (tick = 1; tick <= 80; tick++) timer.update(16)
  expect([fired[0], fired[1] ?? Number.POSITIVE_INFINITY]).toEqual([first, second])
})

test('runs by the clock until it is shut down, and late ticks count in full', () => {
  const clock = new HandClock()
  useClock(clock)
  const timer = new Timer()
  const owner = { seen: [] as unknown[] }
  function note(this: typeof owner, elapsed?: number) {
    this.seen.push(elapsed)
  }
  expect(timer.setTimeout(note, owner, 0)).toBe('')
  timer.start()
  timer.start()
  timer.setInterval(note, owner, 100)
  // Seven ticks count 112 ms, so the eighth, at 128 ms, calls `note` with 16. The `undefined`
  // comes from the delay of 0, which bypasses the ticks.
  clock.advance(16 * 8)
  expect(owner.seen).toEqual([undefined, 16])
  timer.shutdown()
  clock.advance(1000)
  expect(owner.seen).toHaveLength(2)
})

test('refuses a second registration of the same callback and owner while the first lives', () => {
  const timer = new Timer()
  const run = vi.fn()
  const owner = {}
  const id = timer.setTimeout(run, owner, 10, 3)
  expect(timer.setInterval(run, owner, 10)).toBe('')
  expect(timer.setInterval(run, null as never, 10)).toBe('')
  expect(warn).toHaveBeenCalledTimes(2)
  ticks(timer, 20)
  expect(run).toHaveBeenCalledTimes(3)
  timer.clear(id)
  // The refused calls used up no number, so the id after 'o1' is 'i2'.
  expect(timer.setInterval(run, owner, 10)).toBe('i2')
})

test('an entry that clears itself and takes its place again keeps its full count', () => {
  const timer = new Timer()
  const next = vi.fn()
  const id = timer.setTimeout(
    () => {
      // This frees place 0, and `next` takes it at once. `fire` must notice the change, or it
      // would count this call against `next`.
      timer.clear(id)
      timer.setTimeout(next, {}, 16, 2)
      throw new Error('stops nobody')
    },
    {},
    16,
  )
  const other = vi.fn()
  timer.setTimeout(other, {}, 16)
  ticks(timer, 10)
  expect(warn).toHaveBeenCalledOnce()
  expect(other).toHaveBeenCalledOnce()
  expect(next).toHaveBeenCalledTimes(2)
})

test.each([
  { live: 20, place: 20 },
  { live: 31, place: 0 },
])('after half a minute with $live of 60 places taken, a new entry runs in place $place', ({ live, place }) => {
  const timer = new Timer()
  const order: string[] = []
  const ids = Array.from({ length: 60 }, () => timer.setInterval(() => order.push('old'), {}, 0))
  for (const id of ids.slice(0, 60 - live)) timer.clear(id)
  // This tick only fills up the 30000 ms; the following one may contract. With 20 live, 60 > 40
  // removes the free places and the new entry goes to the end. With 31 live, 60 < 62 keeps them,
  // so it takes place 0.
  timer.update(30000)
  timer.update(16)
  timer.setInterval(() => order.push('new'), {}, 0)
  order.length = 0
  timer.update(16)
  expect(order.indexOf('new')).toBe(place)
})
