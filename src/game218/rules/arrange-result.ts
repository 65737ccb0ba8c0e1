import type { ArrangeBuilder } from './arrange-build'
import type { Arrangement } from './arrange-draft'
import { CardGroup, copyCard, GROUP_TYPE } from './card-def'

export interface ArrangeResult {
  /** First the four jokers, then the straight flushes, then the bombs, those with the most cards first. */
  bombs: CardGroup[]
  others: CardGroup[]
}

const SHAPES: Record<keyof Arrangement, readonly [type: GROUP_TYPE, ranks: number]> = {
  kings: [GROUP_TYPE.BOMBER, 1],
  flushes: [GROUP_TYPE.FLUSH_STRAIGHT, 5],
  bombs: [GROUP_TYPE.BOMBER, 0],
  straights: [GROUP_TYPE.ONE, 5],
  boards: [GROUP_TYPE.PAIR, 3],
  steels: [GROUP_TYPE.TRIPLE, 2],
  threeTwos: [GROUP_TYPE.TRIPLE_ADD2, 1],
  triples: [GROUP_TYPE.TRIPLE, 1],
  pairs: [GROUP_TYPE.PAIR, 1],
  singles: [GROUP_TYPE.ONE, 1],
}

const OTHERS = ['straights', 'boards', 'steels', 'threeTwos', 'triples', 'pairs', 'singles'] as const

/**
 * The number by which groups of the same type are sorted: the power of the group's first natural card, plus one for
 * each wild card before that card.
 */
function weight(group: CardGroup): number {
  const first = group.cards.findIndex((card) => !card.isWild)
  return first < 0 ? group.cards[0]!.power : group.cards[first]!.power + first
}

const byWeight = (a: CardGroup, b: CardGroup) => weight(b) - weight(a)

/** Turns an arrangement, which stores the cards of its groups as bits, into groups with copies of the cards. */
export function splitArrangeResult(builder: ArrangeBuilder, arrangement: Arrangement): ArrangeResult {
  const groupsOf = (name: keyof Arrangement) =>
    arrangement[name].map((draft) => {
      const [type, ranks] = SHAPES[name]
      const cards = [
        ...builder.wilds.filter((_, index) => draft.wilds & (1 << index)),
        ...builder.naturals.filter((_, index) => draft.naturals & (1 << index)),
      ]
      cards.sort((a, b) => b.power - a.power)
      return new CardGroup(type, cards.map(copyCard), draft.power, ranks || draft.size)
    })
  const bombs = groupsOf('bombs')
  return {
    bombs: [
      ...groupsOf('kings'),
      ...groupsOf('flushes').sort((a, b) => b.power - a.power),
      ...bombs
        .filter((bomb) => bomb.cards.length > 4)
        .sort((a, b) => b.cards.length - a.cards.length || byWeight(a, b)),
      ...bombs.filter((bomb) => bomb.cards.length === 4).sort(byWeight),
    ],
    others: OTHERS.flatMap(groupsOf).sort(byWeight),
  }
}
