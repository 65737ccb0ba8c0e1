/*
 * Checks the corner that `safeSize` computes for a menu, and the places that it rejects.
 */
import { expect, test } from 'vitest'
import { safeSize } from './menu-safe-comp'

const capsule = (left: number) => ({ left, right: left + 150, bottom: 80, width: 150, height: 60 })

// In the wide window the scale is 0.768: 200 * 0.768 + 20 = 173.6. With `left` at 1500, 500 *
// 0.768 = 384 exceeds the limit of 300.
test.each([
  ['a wide window', 1800, 2000, { width: expect.closeTo(173.6), height: expect.closeTo(61.44) }],
  ['a narrow window', 800, 1000, { width: expect.closeTo(292.8), height: expect.closeTo(109.12) }],
  ['not measured yet', 0, 2000, null],
  ['too far from the corner', 1500, 2000, null],
])('the corner that a host covers: %s', (_, left, width, size) => {
  expect(safeSize(capsule(left), { width, height: 1000 })).toEqual(size)
})
