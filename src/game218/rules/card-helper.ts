import { randomInt } from '../../platform/base/random'
import { CardGroup, type CardVO, TYPE_NUM } from './card-def'
import type { FoldCards } from './fold-cards'
import type { RunWidth } from './runs'
import { CARD_CONF, CARD_CONF_KEYS, type RankKey } from './svr-def'

/** By cards a rank: the fewest ranks of a run, and the lowest rank that takes part. */
const SHORTEST = [0, 5, 3, 3] as const
const LOWEST = [0, 3, 3, 1] as const

/**
 * The runs of any length among the cards, for tidying a dragged selection: the fold's own cards, lowest rank first.
 * A wild card serves at its own rank or fills a gap, never both in one run.
 */
export function searchStraight(width: RunWidth, fold: FoldCards): CardGroup[] {
  const groups: CardGroup[] = []
  let start = 14
  while (start >= LOWEST[width]) {
    const run: CardVO[][] = []
    const used = new Set<CardVO>()
    let place = start
    for (; place >= LOWEST[width]; place--) {
      const own = fold.link[place]!.filter((card) => !used.has(card)).slice(0, width)
      const fillers = fold.wilds.filter((card) => !used.has(card) && !own.includes(card)).slice(0, width - own.length)
      const rank = [...fillers, ...own]
      if (rank.length < width) break
      for (const card of rank) used.add(card)
      run.unshift(rank)
    }
    if (run.length >= SHORTEST[width]) {
      groups.push(new CardGroup(TYPE_NUM[width], run.flat(), start, run.length))
    }
    if (place < LOWEST[width]) break
    // With wild cards in hand a lower start may reach further down.
    start = fold.wilds.length > 0 ? start - 1 : place - 1
  }
  return groups
}

export const isBR = (card: CardVO | null | undefined): boolean => (card?.power ?? 0) > 15

export type Deck = Record<RankKey, number[]>

export const createNewCards = (decks = 1): Deck =>
  Object.fromEntries(
    CARD_CONF_KEYS.map((key) => [key, Array.from({ length: decks }, () => CARD_CONF[key]).flat()]),
  ) as Deck

/** Draws a card for every rank in a text such as "44433"; a rank that is used up gives none. */
export function buildCards(ranks: string | readonly (string | number)[], deck: Deck | number = 1): number[] {
  const cards = typeof deck === 'number' ? createNewCards(deck) : deck
  const keys = typeof ranks === 'string' ? ranks.replaceAll('10', 'T').split('') : ranks
  return keys.flatMap((key) => {
    const left = cards[(String(key) === '10' ? 'T' : String(key)) as RankKey]
    return left.splice(randomInt(left.length), 1)
  })
}
