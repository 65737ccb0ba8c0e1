import type { TurnOrder } from './seating'
import { type Tribute, tributeAfter } from './tribute'

const FIRST_LEVEL = 2
const ACE = 14
const RANKS = 13

export interface SetRules {
  /** The level at which a team must win to end the game; 0 when the game ends after `hands` hands. */
  readonly goal: number
  readonly hands: number
  /** How many levels a team rises when its players finish first and second. */
  readonly promotion: number
  /** True if partners stay the same in every hand. Only then do teams win levels. */
  readonly hasTeams: boolean
  readonly hasTribute: boolean
}

/** Levels go on after the ace, which is 14: 15 is a two again, and 27 the next ace. */
const isAce = (level: number) => level % RANKS === ACE % RANKS

/** What is kept from one hand to the next: the levels, who leads, who owes tribute, and the sums of the scores. */
export class GameSet {
  /** How many hands have begun. */
  round = 0
  isOver = false
  /** The level of each team: chairs 0 and 2, chairs 1 and 3. */
  readonly levels = [FIRST_LEVEL, FIRST_LEVEL]
  readonly totals = [0, 0, 0, 0]
  /** The chair that finished first in the last hand. The next hand is played at the level of its team. */
  banker: number
  tribute: Tribute | null = null

  constructor(
    readonly rules: SetRules,
    random: () => number,
  ) {
    this.banker = Math.floor(random() * 4)
  }

  /** The rank of this hand's level cards, which only jokers and bombs beat; 1 for aces. */
  get rank(): number {
    return ((this.levels[this.banker % 2]! - 1) % RANKS) + 1
  }

  finish(ranks: readonly number[], order: TurnOrder, scores: readonly number[]): void {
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

  /**
   * Raises a team's level by `steps`, but stops at an ace and at the goal. To get past an ace, or to end the game at
   * the goal, the team must win a hand that is played at its own level.
   */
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
