import { partnerOf, type TurnOrder } from './seating'

/**
 * All scores of a hand are multiplied by a factor. The factor depends on the place in which the winner's partner
 * finished: 2, 3 or 4.
 */
const RATE: Record<number, number> = { 2: 4, 3: 2, 4: 1 }

export interface Stakes {
  /** The room's base score, raised by the bombs of the hand. */
  readonly base: number
  /** Each player's factor: 1, 2 for a double, 4 for a super double. */
  readonly doublings: readonly number[]
  /** The most that each player can lose. */
  readonly purses: readonly number[]
}

export interface Settlement {
  readonly rate: number
  readonly scores: readonly number[]
  /** Whether each player had too few coins to pay his whole loss. */
  readonly isBroke: readonly boolean[]
}

/**
 * Works out the scores of a hand. Each loser pays `base` × rate × his own doubling × the average of the two winners'
 * doublings. A loser who has fewer coins pays all that he has. The winners share the sum in proportion to their
 * doublings, so the scores always add up to 0.
 */
export function settle(ranks: readonly number[], order: TurnOrder, { base, doublings, purses }: Stakes): Settlement {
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
