import { CardDef } from '../../src/net/defs/card-def'
import { type Order, partnerOf } from './seating'

/** Who gives his best card, and who gets it and gives one back; who finished first stands first. */
export interface Tribute {
  readonly givers: readonly number[]
  readonly receivers: readonly number[]
}

/** What the last hand's places cost: the last pays the first, and partners who both came last pay both others. */
export function tributeAfter(ranks: readonly number[], order: Order): Tribute {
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

/** Both red jokers among those who would have to give free them from it. */
export const isResisted = ({ givers }: Tribute, hands: readonly (readonly number[])[]): boolean =>
  givers.flatMap((giver) => hands[giver]!).filter((card) => card === CardDef.CARD_RJOKER).length === 2
