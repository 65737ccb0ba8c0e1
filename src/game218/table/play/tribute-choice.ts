import type { CardVO } from '../../rules/card-def'
import { searchFlushStraight } from '../../rules/group-search'
import type { HandCardVO } from '../../rules/out-card-type'

// Candidates are the hand's highest cards in the order of their suits.

const isAmong = (cards: readonly CardVO[], { cardVO }: HandCardVO) => cards.some(({ id }) => id === cardVO.id)

/** The one that breaks no straight flush, or else the weakest. */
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

/** Of several selected cards the one that the player means: the new one beside the lit, or else a candidate. */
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
