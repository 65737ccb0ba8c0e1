/*
 * Checks which extra reward comes next and how many videos it still takes. The first is due at 3
 * videos left, so 6 left gives 6 - 3 = 3 missing; the second is due at 0.
 */
import { expect, test } from 'vitest'
import { nextExtra } from './extra-reward'

test.each([
  [6, [false, false], { mallId: 1, missing: 3 }],
  [3, [false, false], { mallId: 1, missing: 0 }],
  [0, [false, false], { mallId: 1, missing: 0 }],
  [2, [true, false], { mallId: 2, missing: 2 }],
  [0, [true, false], { mallId: 2, missing: 0, isTaken: false }],
  [0, [true, true], { mallId: 2, isTaken: true }],
  [2, [true], { mallId: 1, isTaken: true }],
])('with %i videos left and %j taken', (left, taken, next) => {
  // The ids follow the position, so `mallId` 1 is the first reward and 2 the second.
  const extras = taken.map((isTaken, i) => ({ mallId: i + 1, isTaken }))
  // Only the fields named in a row are compared, so a row can leave out `isTaken` or `missing`.
  expect(nextExtra(left, extras)).toMatchObject(next)
})
