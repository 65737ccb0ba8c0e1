/*
 * Runs the arranging search to its end on written-out and shuffled hands, then compares the
 * returned groups with expected text or with the rules. Hands start as card bytes or a shuffled
 * deck, and results come back through `logCards` as two characters a card, which `sorted` relies
 * on. The last test covers only the check of configured budgets.
 */
import { expect, test } from 'vitest'
import { seeded } from '../../platform/base/random'
import { type ArrangeResult, EW_LAIZI_DEFAULT, sortGen, validateWildBudgets, type WildBudgets } from './arrange'
import { type CardVO, logCards } from './card-def'
import { bytesOf, levelSeven, shuffledDeck } from './cards-model-fixture'

function arrange(cards: readonly CardVO[], budgets?: Partial<WildBudgets>): ArrangeResult {
  // With a limit of 11, a pair of jacks (power 11) joins a triple, while queens (12) and the level
  // rank (15) stay apart.
  const search = sortGen(cards, 11, budgets)
  for (;;) {
    // Yielded values are only the best so far; the final result is the return value, which a
    // `for...of` loop would drop.
    const { done, value } = search.next()
    if (done) return value
  }
}

const WIDE: WildBudgets = { flush: 8, bomb: 8, straight: 2, board: 2, steel: 2, three_two: 1 }

test.each<[string, string, string, string]>([
  ['three linked pairs stay natural', '♠3 ♦3 ♠4 ♦4 ♠5 ♦5 ♥7', '', '♥7 ♦5♠5♦4♠4♦3♠3'],
  ['a wild card makes a bomb of a triple', '♠K ♦K ♣K ♥7 ♠9', '♥7♣K♦K♠K', '♠9'],
  ['the four jokers stand first', '♠4 ♦4 ♣4 ♥4 ●B ●R ●B ●R', '●R●R●B●B ♥4♣4♦4♠4', ''],
  ['two jokers of a kind are a pair', '●B ●R ●R', '', '●R●R ●B'],
  ['an ace closes a run at either end', '♠A ♦2 ♠3 ♣4 ♠5 ♠T ♦J ♠Q ♠K ♣A', '', '♠A♠K♠Q♦J♠T ♣A♠5♣4♠3♦2'],
  ['a queen is too good to go with a triple', '♠8 ♦8 ♣8 ♠Q ♦Q', '', '♦Q♠Q ♣8♦8♠8'],
  ['so is the level', '♠8 ♦8 ♣8 ♠7 ♦7', '', '♦7♠7 ♣8♦8♠8'],
  ['a jack is not', '♠8 ♦8 ♣8 ♠J ♦J', '', '♦J♠J♣8♦8♠8'],
  ['four wild cards are a bomb, the fifth joins it', '♠7 ♠7 ♥7 ♥7 ♣7', '♣7♥7♥7♠7♠7', ''],
])('%s: %s', (_, cards, bombs, others) => {
  const rules = levelSeven(cards.includes('♣7'))
  // Only cards inside a group are sorted, so the order of the groups is tested too.
  const show = (groups: ArrangeResult['bombs']) => groups.map((group) => sorted(logCards(...group.cards))).join(' ')
  const result = arrange(rules.idToCards(bytesOf(cards)), WIDE)
  const wanted = (text: string) => text.split(' ').map(sorted).join(' ')
  expect([show(result.bombs), show(result.others)]).toEqual([wanted(bombs), wanted(others)])
})

/** The order of equal ranks inside a group does not matter. */
const sorted = (group: string) => (group.match(/../g) ?? []).sort().join('')

test('every card stands in one group, and every group is a play', () => {
  for (let seed = 0; seed < 24; seed++) {
    const rules = levelSeven(seed % 2 === 1)
    const hand = shuffledDeck(rules, seeded(seed)).slice(0, 27)
    const { bombs, others } = arrange(hand, WIDE)
    const cards = [...bombs, ...others].flatMap((group) => group.cards)
    // Comparing the sorted text of all cards reveals a lost card as well as one used twice.
    expect(sorted(logCards(...cards)), `seed ${seed}`).toBe(sorted(logCards(...hand)))
    for (const group of [...bombs, ...others]) {
      expect(rules.check(group.cards), `seed ${seed}: ${logCards(...group.cards)}`).not.toBeNull()
    }
  }
})

test('only complete budgets of 0 to 8 wild cards count', () => {
  // The extra key disappears because only the six known kinds are copied.
  expect(validateWildBudgets({ ...WIDE, note: 'kept out' })).toEqual(WIDE)
  const { steel: _, ...incomplete } = EW_LAIZI_DEFAULT
  for (const value of [undefined, null, 8, incomplete, { ...WIDE, flush: 9 }, { ...WIDE, flush: 1.5 }]) {
    expect(validateWildBudgets(value)).toBeNull()
  }
})
