/*
 * Checks the calendar functions under device time zones on both sides of UTC, so that a result
 * taken from the device's own zone would show.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { dateText, dayStart, hourOf, monthStart, shortDate, timeOf, weekday, weekStart } from './calendar'

afterEach(() => vi.unstubAllEnvs())

test.each(['America/Los_Angeles', 'Pacific/Kiritimati'])("the days are the operator's, on a device in %s", (zone) => {
  vi.stubEnv('TZ', zone)
  // Sunday 00:30:05 in UTC+8 is still Saturday 16:30:05 in UTC, so a lost shift changes the day.
  const time = Date.parse('2026-03-08T00:30:05+08:00')
  expect([dateText(time), shortDate(time), hourOf(time), weekday(time)]).toEqual([
    '2026-03-08 00:30:05',
    '2026-3-8',
    0,
    7,
  ])
  expect([dayStart(time), dayStart(time, 1), weekStart(time), monthStart(time)]).toEqual(
    ['08', '09', '02', '01'].map((day) => Date.parse(`2026-03-${day}T00:00+08:00`)),
  )
  const texts = ['2026-03-08 00:30:05', '2026/3/8 0:30:05.0', '2026-03-07T16:30:05Z', '']
  expect(texts.map(timeOf)).toEqual([time, time, time, Number.NaN])
})
