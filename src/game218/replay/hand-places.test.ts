/*
 * Checks how the cards of an open hand are grouped and where each card of the four hands is
 * placed.
 */
import { expect, test } from 'vitest'
import { ViewId } from '../client/global-def'
import { logCards } from '../rules/card-def'
import { createCardRules } from '../rules/card-rules'
import { groupByPower, mainHandPlaces, otherHandPlaces } from './hand-places'

test('groups go from the jokers down, the level before the aces, spades first', () => {
  const rules = createCardRules()
  // Makes five the level, so the fives come before the ace but after the joker.
  rules.setGameWild(0x35)
  const groups = groupByPower(rules.idToCards([0x15, 0x21, 0x5e, 0x45, 0x35, 0x12]))
  expect(groups.map((group) => logCards(...group))).toEqual(['●B', '♠5♥5♦5', '♣A', '♦2'])
})

const room = { width: 500, height: 140 }

// In the second row, columns are 100 - 8 = 92 apart and 192 wide together, so the left one starts
// at (500 - 192) / 2 = 154. Its upper card lies 55 higher, at -55.
test.each([
  ['one own card', mainHandPlaces([1], room), '200,0'],
  ['own columns', mainHandPlaces([2, 1], room), '154,-55 154,0 246,0'],
  ['own columns with little room', mainHandPlaces([1, 1, 1], { ...room, width: 200 }), '8,0 50,0 92,0'],
  ['the partner', otherHandPlaces([2, 1], room, ViewId.TOP), '191,0 191,32 245,0'],
  ['the right', otherHandPlaces([2, 1], room, ViewId.RIGHT), '412,0 436,0 436,29'],
  ['the left', otherHandPlaces([2, 1], room, ViewId.LEFT), '0,0 24,0 0,29'],
])('places of %s', (_, places, expected) => {
  expect(places.map(({ x, y }) => `${x},${y}`).join(' ')).toBe(expected)
})
