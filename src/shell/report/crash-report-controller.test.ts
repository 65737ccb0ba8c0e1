/*
 * Checks which script errors get reported and when, on a memory host whose clock moves only when a
 * test advances it. The spies on the service collect the crash events in `sent` and the data
 * events in `traced`, and `isBroken` makes the crash service throw. The tests can look at the
 * results without waiting, because a flush does its work before it returns.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { installMemoryHost, type MemoryHost } from '../../platform/host/memory'
import { type CrashEvent, TOVI } from '../../sdk/core/service'
import { CrashReportController, fingerprint } from './crash-report-controller'

let host: MemoryHost
let reports: CrashReportController
let sent: unknown[]
let traced: unknown[]
let isBroken: boolean

beforeEach(async () => {
  for (const method of ['debug', 'info', 'warn', 'error'] as const)
    vi.spyOn(console, method).mockImplementation(() => {})
  host = await installMemoryHost()
  sent = []
  traced = []
  isBroken = false
  const service = TOVI.Service.instance()
  // Throws before it notes the message, so `sent` holds only what got through.
  vi.spyOn(service, 'sendCrashEvent').mockImplementation(({ eventInfo }: CrashEvent) => {
    if (isBroken) throw new Error('no crash service')
    sent.push(eventInfo?.message)
  })
  vi.spyOn(service, 'dataEvent').mockImplementation((_name, fields) => void traced.push(fields))
  // Comes after the host is installed, because the constructor already starts a timer.
  reports = new CrashReportController()
})

afterEach(() => reports.destroy())

const fail = (...messages: string[]) => {
  for (const message of messages) reports.handleError({ message, errorType: 'js' })
}

test('an error is known by its message, its place and the first line of its stack', () => {
  // The hashed text is "abc||", since the empty stack and location still leave their separators.
  expect(fingerprint({ message: 'abc' })).toBe('1j4qqq')
  expect(fingerprint({ message: 'a', stack: 'at x\nat y' })).toBe(fingerprint({ message: 'a', stack: 'at x\nat z' }))
})

test('the same error is reported again only after ten minutes', () => {
  fail('a', 'a')
  // Exactly 600000 ms later the error still counts as repeated; one more millisecond ends the
  // silence. The skipped error in between doesn't prolong it.
  host.clock.advance(600000)
  fail('a')
  expect([sent, traced.length]).toEqual([['a'], 1])
  host.clock.advance(1)
  fail('a')
  expect([sent, traced.length]).toEqual([['a', 'a'], 2])
})

test('an error without a message is reported, too', () => {
  reports.handleError({})
  expect(sent).toEqual(['Unknown error'])
  expect(traced).toMatchObject([{ exception_code: 'C30000000', exception_type: 'unknown', stack_trace: '' }])
})

test('errors in quick succession go out together, the oldest of too many not at all', () => {
  fail('first')
  // "first" goes out at once and the burst has to wait. The queue holds 50, so the 51st entry
  // pushes out "e0".
  const burst = Array.from({ length: 51 }, (_, index) => `e${index}`)
  fail(...burst)
  expect([sent, reports.getStats().queueLength]).toEqual([['first'], 50])
  host.clock.advance(30000)
  expect(sent).toEqual(['first', ...burst.slice(1)])
})

test('a hundred errors are known; one more makes the first one new again', () => {
  fail(...Array.from({ length: 101 }, (_, index) => `e${index}`))
  // `traced` counts here because data events don't wait for a flush. "e100" is still known, while
  // "e0" had to make room for it.
  traced = []
  fail('e100', 'e0')
  expect(traced).toHaveLength(1)
})

test('after three failures in a row reporting rests for a minute', () => {
  isBroken = true
  // The flushes fail at 0, 1000 and 2000 ms, so the pause lasts until 62000. After the loop it is
  // 3000, and 58000 more make 61000: still paused.
  for (const message of ['a', 'b', 'c']) {
    fail(message)
    host.clock.advance(1000)
  }
  isBroken = false
  fail('d')
  host.clock.advance(58000)
  expect([sent, reports.getStats().circuitBreakerOpen]).toEqual([[], true])
  host.clock.advance(1000)
  expect([sent, reports.getStats().circuitBreakerOpen]).toEqual([['d'], false])
})
