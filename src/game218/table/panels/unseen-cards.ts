import type { CardVO } from '../../rules/card-def'
import { isRank } from './level-label'

/** Stands for the wild cards in `Unseen.count`. The lower values are the ranks from 1 to 13 and the two jokers. */
export const WILD = 16

const HEARTS = 3
const LEVEL_POWER = 15
const DECKS = 2

export interface Unseen {
  /**
   * How many cards with this value the player hasn't seen. For `WILD`, the result is the number of wild cards. Wild
   * cards don't count as cards of their rank.
   */
  count(value: number): number
  /** Whether the cards that the player hasn't seen can still make a straight flush of this suit. */
  canStraightFlush(suit: number): boolean
}

/**
 * Counts the cards that the player hasn't seen. If `toldLevel` isn't a rank, the level is read from a seen card whose
 * power is `LEVEL_POWER`.
 */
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
      // The ace is at both ends, because it can begin or end a straight.
      const isOut = Array.from({ length: 14 }, (_, place) => copies(suit, (place % 13) + 1) > 0)
      return isOut.slice(0, 10).some((_, from) => isOut.slice(from, from + 5).filter(Boolean).length + wilds >= 5)
    },
  }
}
