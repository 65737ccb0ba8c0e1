/*
 * Checks that the set changes at the edge of a calendar day, and that minutes beyond 60 stay
 * minutes.
 */
import { expect, test } from 'vitest'
import { DAY, HOUR } from '../../sdk/http/calendar'
import { liveSetAt, minutesText } from './star-rules'

test("the sets take turns at the operator's midnight, also before their first day", () => {
  const begin = 1735660800000
  // `-DAY - 1` falls two calendar days before `begin`, which gives 'even' again, while -1 falls
  // one day before and gives 'odd'.
  const sets = [-DAY - 1, -1, 0, 23 * HOUR, DAY].map((later) => liveSetAt(begin, begin + later))
  expect(sets).toEqual(['even', 'odd', 'even', 'even', 'odd'])
})

test('minutes are not turned into hours', () => {
  expect([5400, 62].map(minutesText)).toEqual(['90:00', '01:02'])
})
