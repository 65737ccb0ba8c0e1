/*
 * Tests the hints for playing cards in three ways. A table runs fixed hands through `CardsModel`
 * and compares the hints and their order as text. Seeded random hands are then checked against a
 * search through every subset of the hand, which shows both missing hints and hints that don't
 * win. The last test calls `TipHelper` directly for straight flushes grouped by suit.
 */
import { expect, test } from 'vitest'
import { seeded } from '../../platform/base/random'
import { type CardGroup, logCards } from './card-def'
import { CardsModel } from './cards-model'
import { bytesOf, levelSeven, shuffledDeck, textOf } from './cards-model-fixture'
import { compare } from './play-order'
import { TipHelper } from './tip-helper'

// Each row has a name, the hand, the last play and the expected hints in order. In "a bomb before
// a broken pair", no stack is a single card, so the four fives are the only whole stack that beats
// ♠8, and the nines stay together.
test.each<[string, string, string, string]>([
  ['a hand that is one play', '♠9 ♦9 ♣9 ♠4 ♦4', '', '♠9♦9♣9♠4♦4'],
  ['weak stacks first', '♠K ♠9 ♦9 ♠8 ♦8 ♣8 ♥8 ♠4', '', '♠4 ♠K ♠9♦9 ♠8♦8♣8♥8'],
  ['jokers only as the four of them', '●R ●R ●B ●B ♠9 ♠5', '', '♠5 ♠9 ●R●R●B●B'],
  ['a wild card not alone', '♠7 ♥7 ♠9 ♦4', '', '♦4 ♠9 ♠7'],
  ['a straight flush among loose cards', '♠9 ♠8 ♥7 ♠6 ♠5 ♦3', '', '♦3 ♠5 ♠6 ♠8 ♠9 ♠5♠6♥7♠8♠9'],
  ['a bomb before a broken pair', '♠9 ♦9 ♠5 ♦5 ♣5 ♥5', '♠8', '♠5♦5♣5♥5'],
  ['a broken pair when nothing else wins', '♠9 ♦9 ♠5', '♠8', '♦9'],
  ['a natural level card before the wild one', '♠7 ♥7 ♠9 ♦4', '♠A', '♠7'],
  ['natural level cards before the wild one', '♠7 ♥7 ♦7 ♦4', '♠A ♦A', '♠7♦7'],
  ['no wild card in a pair that is there', '♠9 ♦9 ♣9 ♥7', '♠8 ♦8', '♦9♣9 ♠9♦9♣9♥7'],
  [
    'a three with two by a wild card where the natural one loses',
    '♠K ♦K ♠4 ♦4 ♠3 ♦3 ♣3 ♥7',
    '♠8 ♦8 ♣8 ♠5 ♦5',
    '♠K♦K♥7♠4♦4 ♠K♦K♥7♦3♣3 ♠3♦3♣3♥7',
  ],
  [
    'a three with two before the bomb that a triple makes with a pair of wild cards',
    '♥7 ♥7 ♠A ♦A ♠3 ♦3 ♣3',
    '♠K ♦K ♣K ♠2 ♦2',
    '♠A♦A♥7♦3♣3 ♠3♦3♣3♥7 ♠A♦A♥7♥7 ♠3♦3♣3♥7♥7',
  ],
  ['a broken pair before the wild card, and that before a bomb', '♥7 ♠9 ♦9 ♠5 ♦5 ♣5 ♥5', '♠8', '♦9 ♥7 ♠5♦5♣5♥5'],
  ['a broken triple before a pair with the wild card', '♠K ♦K ♣K ♥7 ♠9', '♠8 ♦8', '♦K♣K ♠9♥7 ♠K♦K♣K♥7'],
  ['a broken triple', '♠9 ♦9 ♣9 ♠5', '♠8 ♦8', '♦9♣9'],
  ['singles as a straight', '♠9 ♦8 ♦7 ♠6 ♠5 ♠4', '♠3 ♦4 ♠5 ♦6 ♠7', '♠4♠5♠6♦7♦8 ♠5♠6♦7♦8♠9'],
  ['a triple with each pair', '♠9 ♦9 ♣9 ♠6 ♦6 ♠4 ♦4', '♠8 ♦8 ♣8 ♠3 ♦3', '♠9♦9♣9♠4♦4 ♠9♦9♣9♠6♦6'],
  [
    'only stronger bombs against a straight flush',
    '♠9 ♦9 ♣9 ♥9 ♠8 ♦8 ♣8 ♥8 ♥7 ♥7',
    '♠2 ♠3 ♠4 ♠5 ♠6',
    '♠8♦8♣8♥8♥7♥7 ♠9♦9♣9♥9♥7♥7',
  ],
  ['nothing against the four jokers', '♠9 ♦9 ♣9 ♥9 ♠5', '●R ●R ●B ●B', ''],
])('hints: %s', (_, hand, last, hints) => {
  const model = new CardsModel(levelSeven())
  model.setCards(bytesOf(hand))
  // Rows without a last play pass -1 and so test the hints for a player who leads.
  model.setMaxOuts(bytesOf(last), last === '' ? -1 : 1)
  expect(model.resetTip()).toBe(hints !== '')
  expect(textOf(model.getTips())).toBe(hints)
})

/**
 * Adding 1 to the mask skips the empty subset: mask 4 becomes binary 101 and takes the first and
 * third cards. Nine cards already give 511 subsets, so lists must stay short.
 */
const subsets = <T>(list: readonly T[]): T[][] =>
  Array.from({ length: 2 ** list.length - 1 }, (_, mask) => list.filter((_card, index) => (mask + 1) & (1 << index)))

test('there is a hint whenever some of the cards win, and every hint wins', () => {
  for (let seed = 0; seed < 300; seed++) {
    // The seed alone decides the shuffle, so a failure can be repeated from the seed in its
    // message.
    const chance = seeded(seed)
    const rules = levelSeven(seed % 2 === 1)
    // Few ranks, so that small hands hold every kind of play.
    const deck = shuffledDeck(rules, chance).filter((card) => card.value > 13 || (card.value > 4 && card.value < 11))
    const plays = subsets(deck.slice(0, 9)).flatMap((cards) => rules.check(cards) ?? [])
    // Keeps one play for each pair of type and `straight`, the last one found, which limits how
    // often the costly subset search below runs.
    const kinds = new Map<string, CardGroup>(plays.map((play) => [`${play.type} ${play.straight}`, play]))
    const hand = deck.slice(9, 18).sort((a, b) => b.power - a.power)
    const model = new CardsModel(rules)
    model.setCards(hand)
    for (const last of kinds.values()) {
      // The type is passed along because some cards can be read as linked pairs or as linked
      // triples. `wins` uses the same type, so both sides read the cards alike.
      model.setMaxOuts(last.cards, 1, last.type)
      const wins = (cards: typeof hand) => compare(rules.check(cards, last.type), last)
      const name = `seed ${seed}: ${logCards(...hand)} against ${logCards(...last.cards)}`
      expect(model.resetTip(), name).toBe(subsets(hand).some(wins))
      for (const tip of model.getTips()) {
        // A set compares objects, so this fails if a hint uses one card twice, but allows two
        // equal cards of the hand.
        expect(new Set(tip).size, name).toBe(tip.length)
        expect(wins(tip.map((card) => card.cardVO)), `${name}: ${textOf([tip])}`).toBe(true)
      }
    }
  }
})

test('straight flushes by suit, the arranged one first and once', () => {
  const rules = levelSeven()
  const model = new CardsModel(rules)
  model.setCards(bytesOf('♠9 ♠8 ♥7 ♠6 ♠5 ♠T ♠4 ♥9 ♥8 ♥6 ♥5'))
  // Arranges the first five cards as a group, which the last expected line shows highest first,
  // unlike the flushes found by searching.
  model.clearUpSelected(model.flattenAllStacks().filter((card) => card.initIndex < 5))
  const bySuit = new TipHelper(rules).searchTongHuaSorted(model.getSortHandCards())
  // The wild ♥7 fills the gap in each spade run, and the hint is filed under the suit of its first
  // natural card. The search finds ♠5 to ♠9 again, but its card ids match the arranged group, so
  // it is dropped.
  expect([1, 2, 3, 4].map((suit) => textOf(bySuit.get(suit)!))).toEqual([
    '',
    '',
    '♥5♥6♥7♥8♥9',
    '♠9♠8♥7♠6♠5 ♠4♠5♠6♥7♠8 ♠6♥7♠8♠9♠T',
  ])
})
