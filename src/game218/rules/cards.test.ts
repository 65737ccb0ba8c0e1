/*
 * Checks three steps that build on each other: bytes become card objects, `FoldCards` groups these
 * by rank, and `sortStraightInternals` lays out a run. All tests share one `rules` object with the
 * wild card set up front.
 */
import { expect, test } from 'vitest'
import { type CardVO, logCards } from './card-def'
import { createCardRules } from './card-rules'
import { sortStraightInternals } from './card-type-util'
import { bytesOf } from './cards-model-fixture'
import { FoldCards } from './fold-cards'

const rules = createCardRules()
rules.setGameWild(0x37)

/** "♠5 ♥T ●R" to cards; the level is 7, so ♥7 is wild. */
const cards = (text: string): CardVO[] => rules.idToCards(bytesOf(text))

test('every card has one shared object and its second copy an equal one of its own', () => {
  const [first, second] = rules.idToCards([0x37, 0x37])
  expect(first).toBe(rules.CARD_VOS.get(0x37))
  expect(second).not.toBe(first)
  expect(second).toEqual(first)
  expect(first).toMatchObject({ id: '55', power: 15, isWild: true })
})

// Aces and twos sit in `link` twice, but `line` is built from index 3 up, so `length` counts them
// once and gives 7.
test('folding orders the ranks by strength and keeps aces at both ends', () => {
  const fold = new FoldCards(cards('♠A ♣2 ●B ♠7 ♥A ♥7 ●R'))
  expect(fold.line.map((bucket) => logCards(...bucket))).toEqual(['●R', '●B', '♠7♥7', '♠A♥A', '♣2'])
  expect(fold.link[1]).toEqual(fold.link[14])
  expect([fold.length, fold.numGroups(2), fold.wilds.length]).toEqual([7, 2, 1])
})

// Wild cards stand where a rank is missing: in the second row ♥7 fills the gap of the 4 between ♣5
// and ♦3.
test.each<[string, number, string]>([
  ['♣3 ♦4 ♠5 ♥6 ♥7', 1, '♥6♠5♦4♣3♥7'],
  ['♠A ♥2 ♦3 ♣5 ♥7', 1, '♣5♥7♦3♥2♠A'],
  ['♠T ♠J ♥Q ♦K ♣A', 1, '♣A♦K♥Q♠J♠T'],
  ['♥5 ♠5 ♣6 ♥7 ♥7 ♥7', 2, '♣6♥7♠5♥5♥7♥7'],
  ['♠A ♥A ♦A ♠2 ♥2 ♦2', 3, '♠2♥2♦2♠A♥A♦A'],
])('a run in the hand: %s', (given, width, shown) => {
  // The sort changes `list` in place, so the array is kept for the check.
  const list = cards(given)
  sortStraightInternals(list, width)
  expect(logCards(...list)).toBe(shown)
})
