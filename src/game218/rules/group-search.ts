import { CardGroup, type CardVO, GROUP_TYPE, TYPE_NUM } from './card-def'
import type { FoldCards } from './fold-cards'
import { FLUSH_POWER } from './play-order'
import { copies, isSameColor, type Places, placesOf, RUN_LENGTH, type RunWidth, takeRun, wildsNeeded } from './runs'

/** The top ranks of all runs that the cards in `places` can form with the wild cards, lowest first. */
function runTops(places: Places, wilds: readonly CardVO[], width: RunWidth): number[] {
  const tops: number[] = []
  for (let top: number = RUN_LENGTH[width]; top <= 14; top++) {
    if (wildsNeeded(places, width, top) <= wilds.length) tops.push(top)
  }
  return tops
}

/**
 * Mixes the suits of `run`, so that it is a straight and not a straight flush. For this, cards are exchanged for others
 * of the same rank. Null if that is impossible.
 */
function mixSuits(run: CardVO[], places: Places): CardVO[] | null {
  if (!isSameColor(run)) return run
  const mixed = run.map((card) =>
    card.isWild ? card : (places[card.value]!.findLast((other) => other.color !== card.color) ?? card),
  )
  if (!isSameColor(mixed)) return mixed
  // All cards in `mixed` still have the same suit. The first natural card of `run` is put back, because this card may
  // have another suit.
  const first = run.findIndex((card) => !card.isWild)
  if (first >= 0) mixed[first] = run[first]!
  return isSameColor(mixed) ? null : mixed
}

/**
 * All runs of one kind that the cards can form, lowest rank first. The kind is a straight (width 1), three linked pairs
 * (2) or two linked triples (3).
 */
export function searchStraight(width: RunWidth, fold: FoldCards): CardGroup[] {
  const places: Places = fold.link.slice(0, 15).map((bucket) => bucket.filter((card) => !card.isWild))
  const groups: CardGroup[] = []
  for (const top of runTops(places, fold.wilds, width)) {
    const run = takeRun(places, fold.wilds, width, top).reverse()
    const cards = width === 1 ? mixSuits(run, places) : run
    if (cards) groups.push(new CardGroup(TYPE_NUM[width], copies(cards), top, RUN_LENGTH[width]))
  }
  return groups
}

/** For each suit number, all straight flushes that the cards can form, lowest rank first. */
export function searchFlushStraight(cards: readonly CardVO[]): CardGroup[][] {
  const wilds = cards.filter((card) => card.isWild)
  return [0, 1, 2, 3, 4].map((suit) => {
    if (suit === 0) return []
    const places = placesOf(cards.filter((card) => !card.isWild && card.color === suit))
    return runTops(places, wilds, 1).map((top) => {
      const run = takeRun(places, wilds, 1, top).reverse()
      const power = FLUSH_POWER + (run.every((card) => card.isWild) ? 14 : top)
      return new CardGroup(GROUP_TYPE.FLUSH_STRAIGHT, copies(run), power, 5)
    })
  })
}

/**
 * All plays of a triple with a pair that the cards can form, strongest triple first. For each triple, the plays with a
 * pair taken out of another triple come first, then those with other pairs. Ranks with four or more natural cards are
 * bombs and aren't broken up.
 */
export function searchThreeWithTwo(fold: FoldCards): CardGroup[] {
  const { wilds } = fold
  const ranks = fold.line
    .map((bucket) => bucket.filter((card) => !card.isWild))
    .filter((bucket) => bucket.length > 0 && bucket.length < 4)
  const rests = ranks.toSorted((a, b) => Number(b.length === 3) - Number(a.length === 3))
  const groups: CardGroup[] = []
  for (const triple of ranks) {
    if (triple[0]!.value > 13) continue
    for (const rank of rests) {
      const pair = rank.slice(-2)
      if (rank === triple || (pair.length === 1 && pair[0]!.value > 13)) continue
      const toTriple = 3 - triple.length
      const needed = toTriple + 2 - pair.length
      if (needed > wilds.length) continue
      const cards = [...triple, ...wilds.slice(0, toTriple), ...pair, ...wilds.slice(toTriple, needed)]
      groups.push(new CardGroup(GROUP_TYPE.TRIPLE_ADD2, copies(cards), triple[0]!.power))
    }
  }
  return groups
}
