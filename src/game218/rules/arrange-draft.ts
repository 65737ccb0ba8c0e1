export type RunFamily = 'straight' | 'board' | 'steel' | 'three_two'
export type Family = 'flush' | 'bomb' | RunFamily

/** The most wild cards that each family may use. */
export type WildSplit = Readonly<Record<Family, number>>

/** One greedy way to take a hand apart. */
export interface Plan {
  /** What is built first: all straight flushes, a single one, or the bombs. */
  readonly start: 'flushes' | 'one flush' | 'bombs'
  /** Straights take the lowest top instead of the highest. */
  readonly lowStraights?: boolean
  /** A three-with-two takes the largest pair instead of the smallest. */
  readonly largePairs?: boolean
  /** Boards, three-with-twos and steels come before everything else and use no wild cards. */
  readonly naturalsFirst?: boolean
  /** Wild cards complete the highest bombs instead of the longest. */
  readonly highBombs?: boolean
}

/** A straight flush to try first: five places of a suit from `start` up. */
export interface FlushSeed {
  readonly suit: number
  readonly start: number
}

/**
 * A group under construction. Its cards are bits, because thousands of arrangements are tried and copying would be
 * slow.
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
