/*
 * Checks which card is offered first as the tribute, and which of several selected cards is taken
 * as the tribute.
 */
import { expect, test } from 'vitest'
import { logCards } from '../../rules/card-def'
import { bytesOf, levelSeven } from '../../rules/cards-model-fixture'
import { HandCardVO } from '../../rules/out-card-type'
import { defaultTribute, narrowed } from './tribute-choice'

const rules = levelSeven()
const cards = (names: string) => rules.idToCards(bytesOf(names))
const held = (names: string) => cards(names).map((card) => new HandCardVO(card))
const nameOf = (card?: HandCardVO) => (card ? logCards(card.cardVO) : '')

// In the last row both aces belong to a straight flush. The one in clubs runs only from ace to
// five, so it is the weaker and gives up its ace.
test.each([
  ['the lowest suit', '♦A ♠A', '♣3', '♦A'],
  ['what breaks no straight flush', '♥A ♠A', '♥K ♥Q ♥J ♥T', '♠A'],
  ['what breaks the weakest', '♦A ♣A', '♦K ♦Q ♦J ♦T ♣2 ♣3 ♣4 ♣5', '♣A'],
])('the tribute offered first is %s', (_, candidates, rest, first) => {
  expect(nameOf(defaultTribute(held(candidates), cards(`${candidates} ${rest}`)))).toBe(first)
})

// In the first row ♣8 wins without being a candidate, because it differs from the lit card.
test.each([
  ['♠A ♣8', '♠A', '♣8'],
  ['♠A ♠A', '♠A', '♠A'],
  ['♥A ♠A ♣8', '', '♠A'],
  ['♣8 ♣9', '', ''],
])('%s with "%s" lit is narrowed to "%s"', (selected, lit, meant) => {
  expect(nameOf(narrowed(held(selected), held('♥A ♠A'), held(lit)[0]))).toBe(meant)
})
