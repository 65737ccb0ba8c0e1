/*
 * Checks `entryDecision` at the limits where its answer changes.
 */
import { expect, test } from 'vitest'
import { type Entrant, type EntryDecision, entryDecision } from './gate'

const room = { countsCoins: true, minScore: 50000 }
/**
 * 80000 coins less the price of 30000 leave exactly the room's minimum of 50000, so a single coin
 * less turns the offer into plain entry. Each case below replaces only the fields it names.
 */
const entrant: Entrant = { cardId: 7, cards: 0, coins: 80000, unitPrice: 30000, room }

test.each<[string, Partial<Entrant>, EntryDecision]>([
  ['holds a card, however poor', { cards: 1, coins: 0 }, 'enterWithConsume'],
  ['no card is configured', { cardId: 0 }, 'enterWithConsume'],
  ['would keep just the minimum', {}, 'showBuy'],
  ['would be one coin short', { coins: 79999 }, 'enter'],
  ['no price, and enough for the usual one', { unitPrice: 0, coins: 70000 }, 'showBuy'],
  ['no price, and short of the usual one', { unitPrice: 0, coins: 69999 }, 'enter'],
  ['a room of gold eggs', { room: { ...room, countsCoins: false } }, 'enter'],
  ['no room', { room: null }, 'enter'],
])('%s', (_, change, decision) => {
  expect(entryDecision({ ...entrant, ...change })).toBe(decision)
})
