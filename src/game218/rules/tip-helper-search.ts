import type { CardGroup, CardVO } from './card-def'
import { getVoFromHand } from './card-type-util'
import { FoldCards } from './fold-cards'
import { searchFlushStraight, searchStraight, searchThreeWithTwo } from './group-search'
import type { HandCardVO } from './out-card-type'
import type { RunWidth } from './runs'

/** Cards of the player's hand that could be played together. */
export type Hint = HandCardVO[]

const byPower = (a: CardGroup, b: CardGroup) => a.power - b.power

/** Keeps only the first element with each key. */
export function uniqueBy<T>(list: readonly T[], keyOf: (element: T) => string): T[] {
  const seen = new Set<string>()
  return list.filter((element) => {
    const key = keyOf(element)
    return !seen.has(key) && seen.add(key)
  })
}

const keyOfPowers = (cards: readonly CardVO[]) => String.fromCharCode(...cards.map((card) => card.power).sort())

/** A key made of the ranks: two hints that differ only in suits have the same key and count as one. */
export const hintKey = (hint: Hint): string => keyOfPowers(getVoFromHand(hint))

/** A key made of the card ids, whatever order the cards have. */
export const idKey = (cards: readonly CardVO[]): string =>
  cards
    .map((card) => card.id)
    .sort()
    .join()

/** Replaces the copies of cards in the groups by the hand's own card objects. */
function toHints(groups: readonly CardGroup[], hand: Hint): Hint[] {
  const byId = new Map<string, HandCardVO[]>()
  for (const card of hand) {
    const same = byId.get(card.cardVO.id)
    if (same) same.push(card)
    else byId.set(card.cardVO.id, [card])
  }
  return groups.map(({ cards }) => {
    const hint: Hint = []
    for (const { id } of cards) hint.push(byId.get(id)!.findLast((card) => !hint.includes(card))!)
    return hint
  })
}

// With wild cards, the same cards can form several runs, of which `uniqueBy` keeps the first. `searchStraight` and
// `searchFlushStraight` list the lowest run first, so their lists are reversed to keep the highest.

/** Straight flushes, weakest first. */
export function searchTongHua(hand: Hint): Hint[] {
  const groups = searchFlushStraight(getVoFromHand(hand)).flatMap((flushes) => flushes.toReversed())
  return toHints(uniqueBy(groups, (group) => idKey(group.cards)).sort(byPower), hand)
}

/**
 * Runs with `width` cards in each rank: straights (1), three linked pairs (2) or two linked triples (3). The weakest
 * comes first.
 */
export function searchLink(width: RunWidth, hand: Hint): Hint[] {
  const groups = searchStraight(width, new FoldCards(getVoFromHand(hand))).toReversed()
  return toHints(uniqueBy(groups, (group) => keyOfPowers(group.cards)).sort(byPower), hand)
}

export const isJoker = (card: HandCardVO): boolean => card.cardVO.value > 13

/** The four jokers as the only hint, or nothing. */
export function searchKingBomb(hand: Hint): Hint[] {
  const jokers = hand.filter(isJoker)
  return jokers.length === 4 ? [jokers] : []
}

/** Groups the cards by power, weakest first. */
function buckets(cards: Hint): Hint[] {
  const byPower: Hint[] = []
  for (const card of cards) {
    const { power } = card.cardVO
    byPower[power] = [...(byPower[power] ?? []), card]
  }
  return byPower.filter((bucket) => bucket.length > 0)
}

/**
 * Groups the cards by power. Each group is also returned with one or more wild cards added, except for the level rank
 * and the jokers. Small groups come first. Among groups of the same size, those with fewer wild cards come first.
 */
export function searchSingles(hand: Hint): Hint[] {
  const wilds = hand.filter((card) => card.cardVO.isWild)
  const groups = buckets(hand)
  const ranks = groups.filter((group) => group[0]!.cardVO.power < 15)
  const filled = wilds.flatMap((_, index) => ranks.map((rank) => [...rank, ...wilds.slice(-1 - index)]))
  return [...groups, ...filled].sort((a, b) => a.length - b.length)
}

/** Triples stronger than `above`, each with a pair. Wild cards are used only if the natural cards form no such play. */
export function search3And2(hand: Hint, above = 0): Hint[] {
  const ranks = buckets(hand.filter((card) => !card.cardVO.isWild))
  const triples = ranks.filter((rank) => rank.length === 3)
  const pairs = ranks.filter((rank) => rank.length === 2)
  const natural = triples
    .filter((triple) => triple[0]!.cardVO.power > above)
    .flatMap((triple) =>
      [...pairs, ...triples].filter((pair) => pair !== triple).map((pair) => [...triple, ...pair.slice(-2)]),
    )
  if (natural.length > 0) return natural
  const filled = searchThreeWithTwo(new FoldCards(getVoFromHand(hand))).filter(({ power }) => power > above)
  return toHints(filled.reverse(), hand)
}
