import type { CardVO } from '../../rules/card-def'
import { isRank } from './level-label'

/** Where the wild cards are counted, after the values 1 to 13 and the two jokers. */
export const WILD = 16

const HEARTS = 3
const LEVEL_POWER = 15
const DECKS = 2

export interface Unseen {
  /** How many of a value, or of `WILD`, are still out there. Wild cards don't count as their rank. */
  count(value: number): number
  /** Whether five in a row of that suit can still come together. */
  canStraightFlush(suit: number): boolean
}

/** What the player hasn't seen yet. Where the level isn't told, a card that was seen may give it away. */
export function unseenCards(seen: readonly CardVO[], toldLevel: number, isEightWilds: boolean): Unseen {
  const level = isRank(toldLevel) ? toldLevel : seen.find((card) => card.power === LEVEL_POWER)?.value
  const naturals = seen.filter((card) => !card.isWild)
  const wilds = (isEightWilds ? 4 * DECKS : DECKS) - (seen.length - naturals.length)

  const copies = (suit: number, value: number): number => {
    if (value === level && (isEightWilds || suit === HEARTS)) return 0
    return DECKS - naturals.filter((card) => card.color === suit && card.value === value).length
  }

  return {
    count(value) {
      if (value === WILD) return wilds
      if (!isRank(value)) return DECKS - naturals.filter((card) => card.value === value).length
      return [1, 2, 3, 4].reduce((sum, suit) => sum + copies(suit, value), 0)
    },
    canStraightFlush(suit) {
      // The ace stands at both ends.
      const isOut = Array.from({ length: 14 }, (_, place) => copies(suit, (place % 13) + 1) > 0)
      return isOut.slice(0, 10).some((_, from) => isOut.slice(from, from + 5).filter(Boolean).length + wilds >= 5)
    },
  }
}
