import { type CardGroup, CardVO, GROUP_TYPE } from './card-def'
import { type HandCardVO, OutCardType } from './out-card-type'
import { FLUSH_POWER, FOUR_KING_POWER } from './play-order'

export const getVoFromHand = (hands: readonly HandCardVO[]): CardVO[] => hands.map((hand) => hand.cardVO)

/** The type of a play as the server numbers it. */
export function groupTypeToSvrDef({ type, straight, power }: CardGroup): OutCardType {
  switch (type) {
    case GROUP_TYPE.ONE:
      return straight >= 5 ? OutCardType.Link : OutCardType.Single
    case GROUP_TYPE.PAIR:
      return straight >= 3 ? OutCardType.DoubleLink : OutCardType.Pairs
    case GROUP_TYPE.TRIPLE:
      return straight >= 2 ? OutCardType.TripleLink : OutCardType.Three
    case GROUP_TYPE.BOMBER:
      return power === FOUR_KING_POWER ? OutCardType.FourKings : OutCardType.Bomb
    case GROUP_TYPE.FLUSH_STRAIGHT:
      return OutCardType.SameColorLink
    case GROUP_TYPE.TRIPLE_ADD2:
      return OutCardType.Hulu
    default:
      return OutCardType.Null
  }
}

/**
 * The `keyCard` that the server's messages name beside the type of a play: the card byte for singles, pairs and
 * triples, otherwise the rank that decides whether the play beats another one of its type.
 */
export function getMaxPowerCard(group: CardGroup, wireType: OutCardType): number {
  switch (wireType) {
    case OutCardType.FourKings:
      return 16
    case OutCardType.Single:
    case OutCardType.Pairs:
    case OutCardType.Three:
      return group.keyCard
    case OutCardType.SameColorLink:
      return group.power - FLUSH_POWER
    default:
      return group.power % 100
  }
}

/**
 * Sorts a run with `width` cards of each rank as a hand shows it: highest rank first, wild cards where cards are
 * missing.
 */
export function sortStraightInternals<T extends CardVO | HandCardVO>(list: T[], width: number): void {
  const voOf = (card: T): CardVO => (card instanceof CardVO ? card : card.cardVO)
  const wilds = list.filter((card) => voOf(card).isWild)
  const naturals = list.filter((card) => !voOf(card).isWild)
  if (naturals.length === 0) return

  // A run that holds a card from two to five can't reach up to the king, so its ace counts as 1.
  const aceIsLow = naturals.some((card) => voOf(card).value > 1 && voOf(card).value < 6)
  const ranks = new Map<number, T[]>()
  for (const card of naturals) {
    const { value } = voOf(card)
    const rank = value === 1 && !aceIsLow ? 14 : value
    ranks.set(rank, [...(ranks.get(rank) ?? []), card])
  }

  const sorted: T[] = []
  let above = 0
  for (const [rank, cards] of [...ranks].sort(([a], [b]) => b - a)) {
    if (above > 0) sorted.push(...wilds.splice(0, (above - rank - 1) * width))
    sorted.push(...cards.sort((a, b) => voOf(b).color - voOf(a).color))
    sorted.push(...wilds.splice(0, Math.max(0, width - cards.length)))
    above = rank
  }
  list.splice(0, list.length, ...sorted, ...wilds)
}
