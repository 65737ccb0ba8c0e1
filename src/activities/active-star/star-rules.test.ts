import { afterEach, expect, test, vi } from 'vitest'
import { liveSetAt, minutesText } from './star-rules'

afterEach(() => vi.unstubAllEnvs())

test.each(['Asia/Shanghai', 'America/New_York'])(
  'the sets take turns by calendar days in %s, summer time or not',
  (zone) => {
    vi.stubEnv('TZ', zone)
    const at = (day: number, hour = 0) => new Date(2025, 0, 1 + day, hour).getTime()
    for (let day = -3; day < 400; day++)
      for (const hour of [0, 23]) expect(liveSetAt(at(0), at(day, hour)), `day ${day}`).toBe(day % 2 ? 'odd' : 'even')
  },
)

test('minutes are not turned into hours', () => {
  expect([5400, 62].map(minutesText)).toEqual(['90:00', '01:02'])
})
