/*
 * Pins the switch to days at 86400 seconds; leftover seconds are dropped, not rounded.
 */
import { expect, test } from 'vitest'
import { formatTime2Str } from './pass-time'

test.each([
  [90000, '1天1时'],
  [86399, '23时:59分'],
  [3599, '0时:59分'],
])('%i seconds of a pass read %s', (seconds, text) => {
  expect(formatTime2Str(seconds)).toBe(text)
})
