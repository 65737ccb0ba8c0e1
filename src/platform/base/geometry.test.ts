/*
 * Checks when `centredX` keeps a picture centred and when it shifts it.
 */
import { expect, test } from 'vitest'
import { centredX, type VisiblePart } from './geometry'

// Fourth row: the middle, -512, gives way to 1024 - 1706 = -682.
test.each<[place: number, scale: number, keep: VisiblePart | undefined, begin: number]>([
  [1364, 1, undefined, -342],
  [1364, 1, [462, 966], -342],
  [1024, 1, [462, 966], -462],
  [1024, 1, [1430, 1706], -682],
  [1024, 0.5, [462, 966], 0],
  [1500, 0.5, undefined, 238],
])('something 2048 wide in a place of %i, scaled by %f, with %j in sight', (place, scale, keep, begin) => {
  expect(centredX(place, 2048, scale, keep)).toBe(begin)
})
