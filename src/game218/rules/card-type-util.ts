import { type CardGroup, CardVO, GROUP_TYPE } from './card-def'
import { type HandCardVO, OutCardType } from './out-card-type'
import { FLUSH_POWER, FOUR_KING_POWER } from './play-order'

export const getVoFromHand = (hands: readonly HandCardVO[]): CardVO[] => hands.map((hand) => hand.cardVO)

/** The server's name for a play. */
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

/** The key card of a play as the server takes it. */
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

/** Puts a run with `width` cards a rank into the order in which a hand shows it: top rank first, wild cards in gaps. */
export function sortStraightInternals<T extends CardVO | HandCardVO>(list: T[], width: number): void {
  const voOf = (card: T): CardVO => (card instanceof CardVO ? card : card.cardVO)
  const wilds = list.filter((card) => voOf(card).isWild)
  const naturals = list.filter((card) => !voOf(card).isWild)
  if (naturals.length === 0) return

  // The two to the five never stand in a run with the ace above the king.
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
