/*
 * Times how the rules recognise 10,000 selections of cards, beside copying the same cards through
 * JSON. The selections are made before the clock starts and come from a fixed seed, so they stay
 * the same from one run of the bench to the next.
 */
import type { CardVO } from '../src/game218/rules/card-def'
import { createCardRules } from '../src/game218/rules/card-rules'
import { seeded } from '../src/platform/base/random'

const HANDS = 200
const SELECTIONS = 50

/** The median of several runs, in milliseconds. */
function median(run: () => void): number {
  const times = Array.from({ length: 9 }, () => {
    const start = performance.now()
    run()
    return performance.now() - start
  })
  return times.sort((a, b) => a - b)[4]!
}

/** Selections of 1 to 8 neighbours in sorted hands of 27 cards, as a finger slides over them; 0 to 8 wild cards a hand. */
function selections(): { check: (cards: CardVO[]) => unknown; cards: CardVO[] }[] {
  // One generator serves all hands, so an extra draw anywhere changes everything after it.
  const chance = seeded(27)
  const below = (count: number) => Math.floor(chance() * count)
  return Array.from({ length: HANDS }, (_, round) => {
    const rules = createCardRules()
    const level = 1 + below(13)
    // The card of this level is wild in each of the four suits: level 7 gives 23, 39, 55 and 71.
    rules.setGameWild(...[1, 2, 3, 4].map((suit) => suit * 16 + level))
    // Two full sets of cards, shuffled by sorting on random numbers.
    const deck = rules
      .idToCards([1, 2].flatMap(() => [...rules.CARD_VOS.keys()]))
      .map((card) => ({ card, at: chance() }))
      .sort((a, b) => a.at - b.at)
      .map(({ card }) => card)
    const wildCount = round % 9
    const hand = [
      ...deck.filter((card) => card.isWild).slice(0, wildCount),
      ...deck.filter((card) => !card.isWild).slice(0, 27 - wildCount),
    ].sort((a, b) => b.power - a.power)
    return Array.from({ length: SELECTIONS }, () => {
      const count = 1 + below(8)
      const start = below(27 - count)
      const wilds = hand.filter((card) => card.isWild).slice(0, below(4))
      const others = hand.filter((card) => !wilds.includes(card)).slice(start, start + count)
      // The cut takes from the front, so the wild cards stay: 8 neighbours and 3 wild cards become
      // 5 and 3.
      return { check: rules.check, cards: [...others, ...wilds].slice(-8) }
    })
  }).flat()
}

export function rulesBench(): { name: string; ms: number; yardstick: string; yardstickMs: number }[] {
  const all = selections()
  return [
    {
      name: `recognise ${all.length} selections`,
      ms: median(() => {
        for (const { check, cards } of all) check(cards)
      }),
      yardstick: 'copy the same cards through JSON',
      yardstickMs: median(() => {
        for (const { cards } of all) JSON.parse(JSON.stringify(cards))
      }),
    },
  ]
}
