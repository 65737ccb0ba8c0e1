/*
 * Runs `favour` on four hands with 0, 2, 3 and 1 wild cards and compares the new counts. It also
 * checks that no card is lost and that each joker stays in place.
 */
import { expect, test } from 'vitest'
import { favour } from './deck'

const [WILD, JOKER] = [0x12, 0x5f]

test.each([
  ['from who has most', [0], [1, 2, 2, 1]],
  ['not from one who has paid too', [2, 3], [0, 0, 4, 2]],
  ['while the others have any', [1, 2, 3], [0, 2, 3, 1]],
])('a wild card comes %s', (_, chairs, counts) => {
  const hands = [0, 2, 3, 1].map((wilds) => [JOKER, 0x13, 0x14, 0x15, 0x16].fill(WILD, 1, 1 + wilds))
  const deck = hands.flat().sort()
  favour(hands, chairs, [WILD])
  expect(hands.map((hand) => hand.filter((card) => card === WILD).length)).toEqual(counts)
  expect([hands.flat().sort(), hands.map(([first]) => first)]).toEqual([deck, Array(4).fill(JOKER)])
})
