/*
 * Checks the card places and stack heights that `HAND_SPACING` gives in one fixed view.
 */
import { expect, test } from 'vitest'
import { columnPlaces, HAND_SPACING, handHeights, rowPlaces } from './hand-layout'

const view = { width: 1060, height: 300 }

// The padding leaves 1000 pixels. 21 cards squeeze to (1000 - 100) / 20 = 45; ten keep 60 and are
// centred.
test.each([
  [21, 30, 45],
  [10, 210, 60],
  [1, 480, 0],
])('a row of %i begins at %i and steps by %i', (count, first, step) => {
  const wanted = Array.from({ length: count }, (_, card) => ({ x: first + card * step, y: 178 }))
  expect(rowPlaces(count, view, HAND_SPACING)).toEqual(wanted)
})

// Thirteen stacks squeeze from 88 - 6 = 82 to (1000 - 88) / 12 = 76.
test.each([
  [10, 117, 82],
  [13, 30, 76],
])('%i stacks begin at %i and step by %i', (count, first, step) => {
  const places = columnPlaces(Array(count).fill(1), view, HAND_SPACING)
  expect(places.map(({ x }) => x)).toEqual(places.map((_, stack) => first + stack * step))
})

// Seven cards must fit into `maxStackHeight`: (260 - 122) / 6 = 23.
test.each([
  [1, [178]],
  [3, [78, 128, 178]],
  [7, [40, 63, 86, 109, 132, 155, 178]],
])('a stack of %i rests on the bottom and is squeezed when too tall', (count, heights) => {
  expect(columnPlaces([count], view, HAND_SPACING).map(({ y }) => y)).toEqual(heights)
})

// Eight cards count as six: 122 + 5 * 50 = 372. An empty hand counts as one card.
test.each([
  [[8, 4, 1, 1, 2, 3, 2, 1, 1, 2], 272, 222],
  [[2, 1, 1, 1, 1, 1, 1, 8], 372, 122],
  [[], 122, 122],
])('the middle of the stacks %j is %i high, the middle four %i', (stacks, height, center4Height) => {
  expect(handHeights(stacks, HAND_SPACING)).toMatchObject({ height, center4Height })
})
