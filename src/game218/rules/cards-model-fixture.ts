import { type CardVO, logCards } from './card-def'
import { createCardRules } from './card-rules'
import type { HandCardVO } from './out-card-type'
import type { CardRules } from './types'

/** Rules for tests at level 7: both ♥7 are wild, or all eight sevens. */
export function levelSeven(eightWilds = false): CardRules {
  const rules = createCardRules()
  rules.setGameWild(...(eightWilds ? [0x17, 0x27, 0x37, 0x47] : [0x37]))
  return rules
}

/** Turns a text such as "♠5 ♥T ●R" into card bytes. */
export const bytesOf = (text: string): number[] =>
  text
    .split(' ')
    .filter((card) => card !== '')
    .map((card) => ('●♦♣♥♠'.indexOf(card[0]!) || 5) * 16 + 'A23456789TJQKBR'.indexOf(card[1]!) + 1)

/** Turns cards into a text such as "♠5♥T ●R", with a blank between two stacks. */
export const textOf = (stacks: readonly (readonly HandCardVO[])[]): string =>
  stacks.map((stack) => logCards(...stack.map((card) => card.cardVO))).join(' ')

/** Two decks together, shuffled. */
export function shuffledDeck(rules: CardRules, chance: () => number): CardVO[] {
  const deck = [...rules.CARD_VOS.keys()]
  return rules
    .idToCards([...deck, ...deck])
    .map((card) => ({ card, at: chance() }))
    .sort((a, b) => a.at - b.at)
    .map(({ card }) => card)
}
