export type RunFamily = 'straight' | 'board' | 'steel' | 'three_two'
export type Family = 'flush' | 'bomb' | RunFamily

/** How many wild cards each kind of group (`Family`) may use at most. */
export type WildSplit = Readonly<Record<Family, number>>

/** A way to divide a hand into groups. */
export interface Plan {
  /** What is built first: all possible straight flushes, only one straight flush, or the bombs. */
  readonly start: 'flushes' | 'one flush' | 'bombs'
  /** Whether the lowest possible straights are built first instead of the highest. */
  readonly lowStraights?: boolean
  /** Whether a triple is joined by the largest pair instead of the smallest. */
  readonly largePairs?: boolean
  /**
   * Whether linked pairs, linked triples, and triples with a pair are built before everything else and without wild
   * cards.
   */
  readonly naturalsFirst?: boolean
  /** Whether wild cards complete the highest bombs instead of the longest. */
  readonly highBombs?: boolean
}

/** A straight flush to build first: five consecutive ranks of a suit, from `start` up. */
export interface FlushSeed {
  readonly suit: number
  readonly start: number
}

/**
 * A group under construction. `naturals` and `wilds` store its cards as bits, because thousands of arrangements are
 * tried, and copying lists of cards would be slow.
 */
export interface Draft {
  naturals: number
  wilds: number
  size: number
  power: number
  /** The power of the group's strongest natural card, 15 if it has none. */
  lead: number
}

/** The groups of an arrangement by kind. Boards are three linked pairs, steels two linked triples. */
export interface Arrangement {
  readonly kings: Draft[]
  readonly flushes: Draft[]
  readonly bombs: Draft[]
  readonly straights: Draft[]
  readonly boards: Draft[]
  readonly steels: Draft[]
  readonly threeTwos: Draft[]
  readonly triples: Draft[]
  readonly pairs: Draft[]
  readonly singles: Draft[]
}

export function countBits(bits: number): number {
  let count = 0
  for (let rest = bits; rest !== 0; rest &= rest - 1) count++
  return count
}
