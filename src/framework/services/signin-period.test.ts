import { expect, test } from 'vitest'
import { timeOf as at } from '../../sdk/http/calendar'
import { dayOfPeriod, isPeriodOver, SignPeriodType } from './signin-period'

const { NONE, WEEK, MONTH, DAY, CIRCULATE_DAY } = SignPeriodType

// 1 January 2026 is a Thursday.
test.each<[type: SignPeriodType, length: number, flags: number[], last: string, now: string, isOver: boolean]>([
  [NONE, 1, [1], '2025-01-01T10:00', '2026-01-01T10:00', false],
  [WEEK, 0, [1], '2026-01-04T23:59', '2026-01-05T00:00', true],
  [WEEK, 0, [1], '2025-12-29T00:00', '2026-01-04T23:59', false],
  [WEEK, 0, [1], '2025-12-23T10:00', '2025-12-30T10:00', true],
  [MONTH, 0, [1], '2025-12-31T10:00', '2026-01-01T10:00', true],
  [MONTH, 0, [1], '2026-01-01T10:00', '2026-01-31T10:00', false],
  [DAY, 3, [1, 1, 1], '2026-01-01T10:00', '2026-01-01T23:00', false],
  [DAY, 3, [1, 1, 1], '2026-01-01T10:00', '2026-01-02T00:00', true],
  [DAY, 3, [1, 1], '2026-01-01T10:00', '2026-01-09T00:00', false],
  [CIRCULATE_DAY, 3, [0, 1, 0], '2026-01-02T10:00', '2026-01-03T23:00', false],
  [CIRCULATE_DAY, 3, [0, 1, 0], '2026-01-02T10:00', '2026-01-04T00:00', true],
  [CIRCULATE_DAY, 0, [1], '2026-01-02T10:00', '2026-01-09T00:00', false],
])('period %i of length %i, flags %j: from %s to %s a new one: %s', (type, length, flags, last, now, isOver) => {
  const record = { total: flags.filter(Boolean).length, flags, last: at(last) }
  expect(isPeriodOver(type, length, record, at(now))).toBe(isOver)
})

test.each([
  [NONE, 10],
  [WEEK, 6],
  [MONTH, 10],
  [DAY, 3],
  [CIRCULATE_DAY, 4],
  [99 as SignPeriodType, 10],
])('the number of 10 January in period %i is %i', (type, day) => {
  const record = { total: 2, flags: [1, 0, 1, 0], last: at('2026-01-09T10:00') }
  expect(dayOfPeriod(type, at('2026-01-01T12:00'), record, at('2026-01-10T01:00'))).toBe(day)
})
