import type { CardVO } from '../../rules/card-def'
import { searchFlushStraight } from '../../rules/group-search'
import type { HandCardVO } from '../../rules/out-card-type'

// The candidates for the tribute are the highest cards of the hand, ordered by suit.

const isAmong = (cards: readonly CardVO[], { cardVO }: HandCardVO) => cards.some(({ id }) => id === cardVO.id)

/**
 * The candidate that is offered first: a card that breaks no straight flush, or else a card of the weakest straight
 * flush.
 */
export function defaultTribute(candidates: readonly HandCardVO[], hand: readonly CardVO[]): HandCardVO | undefined {
  const flushes = searchFlushStraight(hand)
    .flat()
    .sort((a, b) => a.power - b.power)
  return (
    candidates.find((card) => !flushes.some(({ cards }) => isAmong(cards, card))) ??
    candidates.find((card) => isAmong(flushes[0]?.cards ?? [], card)) ??
    candidates[0]
  )
}

/**
 * Decides which of several selected cards is the tribute. If a card was chosen before (`lit`), the tribute is the card
 * that the player has selected in addition. If no card was chosen before, the tribute is the last selected card that is
 * a candidate.
 */
export function narrowed(
  selected: readonly HandCardVO[],
  candidates: readonly HandCardVO[],
  lit: HandCardVO | undefined,
): HandCardVO | undefined {
  const cards = candidates.map(({ cardVO }) => cardVO)
  return (
    (lit && selected.find(({ cardVO }) => cardVO.id !== lit.cardVO.id)) ??
    selected.findLast((card) => isAmong(cards, card))
  )
}
