/*
 * Checks hits and slides on a small hand whose cards overlap both downwards and sideways.
 */
import { expect, test } from 'vitest'
import { boxBetween, cardAt, cardsInBox, Slide } from './hand-touch'

/** A stack of three cards, and to its right a single card that covers 6 pixels of the stack. */
const faces = [
  [0, 0],
  [0, 50],
  [0, 100],
  [82, 100],
].map(([x, y]) => ({ x: x!, y: y!, width: 88, height: 122 }))

// The point (85, 150) lies on cards 2 and 3, and the later drawn one wins. The point (95, 20) is 7
// pixels off card 0, within `NEAR`.
test.each([
  ['the strip of a covered card', 40, 49, 0],
  ['the card in front', 85, 150, 3],
  ['just beside a card', 95, 20, 0],
  ['the felt', 130, 20, -1],
])('a tap on %s', (_, x, y, card) => expect(cardAt(faces, { x, y })).toBe(card))

// In the level box, card 3 covers only 6 of the 78 pixels of card 2, so both are caught.
test.each([
  ['over the last card only', [10, 110, 60, 200], [2]],
  ['up into the strip of the one behind', [10, 200, 60, 95], [1, 2]],
  ['exactly level', [10, 150, 160, 150], [2, 3]],
  ['where the neighbour covers the stack', [83, 110, 87, 200], [3]],
  ['from beside the cards', [300, -40, 50, 10], [0]],
  ['over no card', [100, 0, 300, 90], []],
] as const)('a box %s', (_, [x, y, toX, toY], cards) => {
  expect(cardsInBox(faces, boxBetween({ x, y }, { x: toX, y: toY }))).toEqual(cards)
})

test.each([
  ['selects when its first card was not selected', [1], [[0], [0, 1, 2]], [0, 1, 2]],
  ['deselects when it was', [0, 2, 3], [[0], [0, 1, 2]], [3]],
  ['gives back what it leaves', [2], [[0], [0, 1, 2], [0]], [0, 2]],
  ['is decided by the first card caught, not the leftmost', [0], [[], [2], [0, 1, 2]], [0, 1, 2]],
])('a slide %s', (_, before, boxes, after) => {
  // One `Slide` must take all boxes of a row, because the first card caught fixes whether it
  // selects or deselects. An empty box leaves this open.
  const slide = new Slide(new Set(before))
  expect(boxes.map((cards) => slide.over(cards)).at(-1)).toEqual(new Set(after))
})
