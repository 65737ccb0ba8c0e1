/*
 * Checks from which moment a quest's reward counts as expired, and that another limit type or a
 * limit of 0 never expires.
 */
import { expect, test } from 'vitest'
import { timeOf } from '../../sdk/http/calendar'
import { isExpired } from './quest-rules'

const at = (day: number, hour: number) => timeOf(`2026-01-${day} ${hour}:00`)

// Updated on the 5th at 15:00, the quest's limit starts at midnight of the 6th; 3600 seconds
// later, at 1:00, it has expired, but not a millisecond earlier.
test.each([
  [1, 3600, at(6, 1) - 1, false],
  [1, 3600, at(6, 1), true],
  [1, 0, at(9, 0), false],
  [0, 3600, at(9, 0), false],
])(
  'a quest of the 5th with limit %i of %i seconds, at %i: expired %s',
  (timeLimitType, timeLimitValue, now, expired) => {
    expect(isExpired({ updateTime: at(5, 15) / 1000, timeLimitType, timeLimitValue }, now)).toBe(expired)
  },
)
