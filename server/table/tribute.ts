import { CardDef } from '../../src/net/defs/card-def'
import { partnerOf, type TurnOrder } from './seating'

/**
 * After a hand, each loser who owes tribute gives a card to a winner, and each of these winners gives one back. Both
 * lists hold chairs, in the order in which the players finished.
 */
export interface Tribute {
  readonly givers: readonly number[]
  readonly receivers: readonly number[]
}

/** The tribute for the next hand: the last player gives to the first. If the last two are partners, both give. */
export function tributeAfter(ranks: readonly number[], order: TurnOrder): Tribute {
  const [first, second, third, last] = [1, 2, 3, 4].map((rank) => ranks.indexOf(rank)) as [
    number,
    number,
    number,
    number,
  ]
  return partnerOf(order, last) === third
    ? { givers: [third, last], receivers: [first, second] }
    : { givers: [last], receivers: [first] }
}

/** Whether the givers hold both red jokers, which frees them from the tribute. */
export const isResisted = ({ givers }: Tribute, hands: readonly (readonly number[])[]): boolean =>
  givers.flatMap((giver) => hands[giver]!).filter((card) => card === CardDef.CARD_RJOKER).length === 2
