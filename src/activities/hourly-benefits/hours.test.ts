/*
 * Checks `computeState` and `claimOf` as a chain, the way the module uses them, for a reward that
 * runs from 10 to 14 o'clock.
 */
import { expect, test } from 'vitest'
import { claimOf, computeState } from './hours'

// Hour 10 is already inside and hour 14 already outside. Null means that no video is possible, so
// at 13 a taken free reward gives 'received' instead of 'receiveAd'.
test.each([
  [9, false, false, 'timeToReceive'],
  [10, false, false, 'receive'],
  [13, true, false, 'receiveAd'],
  [13, true, true, 'received'],
  [13, true, null, 'received'],
  [14, true, false, 'received'],
  [14, false, true, 'received'],
  [14, false, null, 'expired'],
])('from 10 to 14: at %i, free one taken %s, video taken %s', (hour, freeClaimed, adClaimed, claim) => {
  expect(claimOf(computeState(hour, 10, 14), { freeClaimed, adClaimed })).toBe(claim)
})
