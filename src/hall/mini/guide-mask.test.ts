/*
 * Checks that no piece of the mask has a negative size and that the pieces' areas add up to the
 * layer without the hole.
 */
import { expect, test } from 'vitest'
import { maskAround } from './guide-mask'

// The corner hole spans y 70 to 110, but the layer ends at 80, so 10 remain.
test.each([
  ['inside', { x: 10, y: 20, width: 30, height: 40 }, 30 * 40],
  ['over a corner', { x: -10, y: 70, width: 30, height: 40 }, 20 * 10],
  ['over everything', { x: -10, y: -10, width: 300, height: 300 }, 100 * 80],
  ['outside', { x: 200, y: 200, width: 30, height: 40 }, 0],
])('a hole %s leaves clear only what it has of the layer', (_, hole, clear) => {
  const pieces = Object.values(maskAround(hole, { width: 100, height: 80 }))
  expect(pieces.filter(({ width, height }) => width < 0 || height < 0)).toEqual([])
  expect(pieces.reduce((sum, { width, height }) => sum + width * height, 0)).toBe(100 * 80 - clear)
})
