/*
 * Checks which perks an app gets at the edges of version, channel and end time, and how long each
 * day's reward must wait.
 */
import { expect, test } from 'vitest'
import { daysUntil, matchWelfare } from './perks-rules'

/**
 * Months count from 0, so 5 is June, and this is the very moment at which the second entry ends.
 */
const END = Date.UTC(2026, 5, 1)
/**
 * The entries are out of version order on purpose. The last has an unreadable date, which parses
 * to NaN and so never matches.
 */
const all = [
  { mallId: 2, hotUpdateVersion: '4.0', channel: ['XiaoMi'] },
  { mallId: 1, hotUpdateVersion: '3.12.40', channel: ['all'], endTime: '2026-06-01' },
  { mallId: 3, hotUpdateVersion: '1', channel: ['all'], endTime: '即将' },
]

test.each([
  ['3.12.39', 'honor', END - 1, undefined],
  ['3.12.40', 'honor', END - 1, 1],
  ['4.1', 'xiaomi_store', END - 1, 1],
  ['4.1', 'xiaomi_store', END, 2],
  ['4.1', 'honor', END, undefined],
])('version %s on %s at %i gets %s', (version, channel, now, mallId) => {
  expect(matchWelfare(all, { version, channel, now })?.mallId).toBe(mallId)
})

test.each([
  [0, false, [0, 1, 2]],
  [1, true, [-1, 1, 2]],
  [1, false, [-1, 0, 1]],
])('with %i signed, today %s, the days are due in %j', (signed, isSignedToday, waits) => {
  expect([1, 2, 3].map((day) => daysUntil(day, signed, isSignedToday))).toEqual(waits)
})
