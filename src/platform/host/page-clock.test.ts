/*
 * Checks, with fake timers, that the page's time ignores a device clock that is set back and
 * follows one that jumps forward.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { pageClock } from './page-clock'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const MINUTE = 60000

// The numbers are the change of the device's clock, the time that passes and the expected gain.
// -500 stays under `JUMP`, so only the 16 count.
test.each([
  ['set back', -MINUTE, 16, 16],
  ['set forward', 60 * MINUTE, 16, 60 * MINUTE + 16],
  ['corrected by a little', -500, 16, 16],
  ['right after a sleep that the browser has not counted', MINUTE, 0, MINUTE],
])("goes on when the device's clock is %s", (_case, correction, passed, expected) => {
  vi.useFakeTimers()
  vi.stubGlobal('document', { hidden: false, addEventListener() {} })
  const clock = pageClock()
  const before = clock.now()

  vi.setSystemTime(Date.now() + correction)
  vi.advanceTimersByTime(passed)
  expect(clock.now() - before).toBe(expected)
  expect(clock.date?.()).toBe(Date.now())
  vi.advanceTimersByTime(1000)
  expect(clock.now() - before).toBe(expected + 1000)
})
