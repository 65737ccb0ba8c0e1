import { type Order, partnerOf } from './seating'

/** What a win counts, by the place of the first finisher's partner. */
const RATE: Record<number, number> = { 2: 4, 3: 2, 4: 1 }

export interface Stakes {
  /** The room's base score, as the bombs have raised it. */
  readonly base: number
  /** 1, 2 or 4 for each player. */
  readonly doublings: readonly number[]
  /** The most that each can lose. */
  readonly purses: readonly number[]
}

export interface Settlement {
  readonly rate: number
  readonly scores: readonly number[]
  /** Who couldn't pay all that he had lost. */
  readonly isBroke: readonly boolean[]
}

/**
 * Each loser pays base, rate and his own doubling times the mean of the winners'. The winners share it by their
 * doublings, so that the scores add up to nothing even when somebody can't pay.
 */
export function settle(ranks: readonly number[], order: Order, { base, doublings, purses }: Stakes): Settlement {
  const first = ranks.indexOf(1)
  const winners = [first, partnerOf(order, first)] as const
  const rate = RATE[ranks[winners[1]]!]!
  const winnersDoublings = doublings[winners[0]]! + doublings[winners[1]]!
  const due = ranks.map((_, chair) =>
    winners.includes(chair) ? 0 : Math.floor((base * rate * doublings[chair]! * winnersDoublings) / 2),
  )
  const paid = due.map((amount, chair) => Math.min(amount, purses[chair]!))
  const pot = paid.reduce((sum, amount) => sum + amount, 0)
  const partnersShare = Math.floor((pot * doublings[winners[1]]!) / winnersDoublings)
  const scores = paid.map((amount) => (amount === 0 ? 0 : -amount))
  scores[winners[0]] = pot - partnersShare
  scores[winners[1]] = partnersShare
  return { rate, scores, isBroke: due.map((amount, chair) => paid[chair]! < amount) }
}
