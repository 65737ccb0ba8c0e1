import type { Order } from './seating'
import { type Tribute, tributeAfter } from './tribute'

const FIRST_LEVEL = 2
const ACE = 14
const RANKS = 13

export interface SetRules {
  /** The level that a team must win at to end the set; 0 when it ends after so many hands. */
  readonly goal: number
  readonly hands: number
  /** Levels that a double win brings. */
  readonly promotion: number
  /** Partners stay together, so that a team has a level. */
  readonly hasTeams: boolean
  readonly hasTribute: boolean
}

/** Aces count 14, 27 and so on: whoever passes one starts from the two again. */
const isAce = (level: number) => level % RANKS === ACE % RANKS

/** What remains from one hand to the next: levels, who deals, who owes tribute, and the sums of the scores. */
export class GameSet {
  /** Hands begun. */
  round = 0
  isOver = false
  /** By team: chairs 0 and 2, chairs 1 and 3. */
  readonly levels = [FIRST_LEVEL, FIRST_LEVEL]
  readonly totals = [0, 0, 0, 0]
  /** Who finished first in the last hand: his team's level is played. */
  banker: number
  tribute: Tribute | null = null

  constructor(
    readonly rules: SetRules,
    random: () => number,
  ) {
    this.banker = Math.floor(random() * 4)
  }

  /** The level rank of the hand, 1 for aces. */
  get rank(): number {
    return ((this.levels[this.banker % 2]! - 1) % RANKS) + 1
  }

  finish(ranks: readonly number[], order: Order, scores: readonly number[]): void {
    const { goal, hands, promotion, hasTeams, hasTribute } = this.rules
    for (const [chair, score] of scores.entries()) this.totals[chair]! += score
    const first = ranks.indexOf(1)
    if (hasTeams) {
      const partnersRank = ranks[(first + 2) % 4]!
      this.rise(first % 2, partnersRank === 2 ? promotion : 5 - partnersRank)
    }
    this.banker = first
    this.tribute = hasTribute ? tributeAfter(ranks, order) : null
    if (goal === 0 && this.round >= hands) this.isOver = true
  }

  /** Nobody jumps over an ace or the goal: the team has to win there with its own level on the table. */
  private rise(team: number, steps: number): void {
    const { goal } = this.rules
    const isStop = (level: number) => level === goal || isAce(level)
    const level = this.levels[team]!
    if (!isStop(level)) {
      let next = level + 1
      while (next < level + steps && !isStop(next)) next++
      this.levels[team] = next
    } else if (this.banker % 2 === team) {
      if (level === goal) this.isOver = true
      else this.levels[team] = level + 1
    }
  }
}
