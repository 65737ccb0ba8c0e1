import {
  type Arrangement,
  countBits,
  type Draft,
  type Family,
  type FlushSeed,
  type Plan,
  type RunFamily,
  type WildSplit,
} from './arrange-draft'
import type { CardVO } from './card-def'
import { FLUSH_POWER, FOUR_KING_POWER } from './play-order'

const newArrangement = (): Arrangement => ({
  kings: [],
  flushes: [],
  bombs: [],
  straights: [],
  boards: [],
  steels: [],
  threeTwos: [],
  triples: [],
  pairs: [],
  singles: [],
})

const WILD_POWER = 15
const RANKS_DOWN = [1, 13, 12, 11, 10, 9, 8, 7, 6, 5, 4, 3, 2] as const
const RANKS_UP = RANKS_DOWN.toReversed()
const SUITS = [1, 2, 3, 4] as const

/**
 * The index says which of five consecutive ranks a hand has, with one bit for each rank. The value is the number of
 * ranks that are missing.
 */
const LACKING = Array.from({ length: 32 }, (_, window) => 5 - countBits(window))

/** Builds greedy arrangements of one hand. Each call of `build` begins with the whole hand again. */
export class ArrangeBuilder {
  readonly naturals: readonly CardVO[]
  readonly wilds: readonly CardVO[]
  /**
   * Bit masks of the natural (not wild) cards. The index is the card's place in a run, from 1 for the ace to 13 for the
   * king. Place 14 holds the aces again.
   */
  private readonly places: number[] = new Array(15).fill(0)
  private readonly suits: number[] = new Array(5).fill(0)
  private readonly jokers: number[] = [0, 0]
  private readonly powers: number[] = new Array(15).fill(0)
  private readonly allCounts: number[]

  private free = 0
  private freeWilds = 0
  private wildsLeft = 0
  /** How many natural cards are still free at each place. */
  private readonly counts: number[] = new Array(15).fill(0)
  private made = newArrangement()

  constructor(
    cards: readonly CardVO[],
    private readonly pairLimit: number,
  ) {
    // Each card gets one bit of a 32-bit number. That is enough, because no hand has more than 28 cards.
    this.naturals = cards.filter((card) => !card.isWild).slice(0, 32)
    this.wilds = cards.filter((card) => card.isWild).slice(0, 32)
    this.naturals.forEach((card, index) => {
      const bit = 1 << index
      if (card.value > 13) {
        this.jokers[card.value - 14]! |= bit
        return
      }
      this.places[card.value]! |= bit
      this.suits[card.color]! |= bit
      this.powers[card.value] = card.power
    })
    this.places[14] = this.places[1]!
    this.powers[14] = this.powers[1]!
    this.allCounts = this.places.map(countBits)
  }

  build(plan: Plan, bombWilds: number, order: readonly RunFamily[], split?: WildSplit, seed?: FlushSeed): Arrangement {
    const allowed = (family: Family) => split?.[family] ?? Number.POSITIVE_INFINITY
    this.reset()
    const { made } = this

    const jokers = this.jokers[0]! | this.jokers[1]!
    if (countBits(jokers) === 4) {
      this.free &= ~jokers
      made.kings.push({ naturals: jokers, wilds: 0, size: 4, power: FOUR_KING_POWER, lead: 17 })
    }
    if (plan.naturalsFirst) {
      this.plates(made.boards, 2, 3, 0)
      this.threeTwos(0, false, true)
      this.plates(made.steels, 3, 2, 0)
    }

    const forBombs = Math.min(bombWilds, allowed('bomb'))
    if (plan.start === 'bombs') {
      this.bombs(forBombs, plan.highBombs)
      this.flushes(allowed('flush'), SUITS, Number.POSITIVE_INFINITY, seed)
    } else {
      const sizes = this.suits.map((cards) => countBits(cards & this.free))
      const suits = SUITS.toSorted((a, b) => sizes[b]! - sizes[a]!)
      const wilds = Math.min(Math.max(0, this.wilds.length - bombWilds), allowed('flush'))
      this.flushes(wilds, suits, plan.start === 'one flush' ? 1 : Number.POSITIVE_INFINITY, seed)
      this.bombs(forBombs, plan.highBombs)
    }

    for (const family of order) {
      if (family === 'straight') this.straights(allowed(family), plan.lowStraights)
      else if (plan.naturalsFirst) continue
      else if (family === 'board') this.plates(made.boards, 2, 3, allowed(family))
      else if (family === 'steel') this.plates(made.steels, 3, 2, allowed(family))
      else this.threeTwos(allowed(family), plan.largePairs, false)
    }

    this.wildsToBombs()
    this.leftovers()
    return made
  }

  /**
   * All series of five consecutive ranks for which the hand lacks exactly `missing` cards of this suit, lowest first.
   * `held` has a bit for each place (see `places`) in the series where the hand has a card of this suit.
   */
  windowsLacking(suit: number, missing: number): { start: number; held: number }[] {
    const present = this.presence(this.suits[suit]!)
    const windows: { start: number; held: number }[] = []
    for (let start = 1; start <= 10; start++) {
      const held = present & (31 << start)
      if (LACKING[held >> start] === missing) windows.push({ start, held })
    }
    return windows
  }

  suitSize = (suit: number): number => countBits(this.suits[suit]!)

  countOf = (place: number): number => this.allCounts[place]!

  private reset(): void {
    this.free = this.naturals.length === 32 ? -1 : (1 << this.naturals.length) - 1
    this.freeWilds = this.wilds.length === 32 ? -1 : (1 << this.wilds.length) - 1
    this.wildsLeft = this.wilds.length
    for (let place = 1; place < 15; place++) this.counts[place] = this.allCounts[place]!
    this.made = newArrangement()
  }

  /** Takes up to `most` free cards at `place`, but only cards whose bits are in `among`. */
  private take(place: number, most: number, among = -1): number {
    let rest = this.free & this.places[place]! & among
    let taken = 0
    let count = 0
    while (rest !== 0 && count < most) {
      taken |= rest & -rest
      rest &= rest - 1
      count++
    }
    this.free &= ~taken
    this.counts[place]! -= count
    if (place === 1) this.counts[14] = this.counts[1]!
    else if (place === 14) this.counts[1] = this.counts[14]!
    return taken
  }

  private takeWilds(count: number): number {
    let taken = 0
    for (let missing = count; missing > 0; missing--) {
      const first = this.freeWilds & -this.freeWilds
      taken |= first
      this.freeWilds ^= first
    }
    this.wildsLeft -= count
    return taken
  }

  /**
   * Builds a group of `length` consecutive ranks with `width` cards of each. Wild cards replace missing natural ones.
   */
  private takeRun(start: number, length: number, width: number, power?: number, among?: number): Draft {
    let naturals = 0
    let missing = 0
    let first = 0
    let lead = 0
    for (let place = start; place < start + length; place++) {
      const own = this.take(place, width, among)
      missing += width - countBits(own)
      if (own === 0) continue
      naturals |= own
      first ||= this.powers[place]!
      lead = Math.max(lead, this.powers[place]!)
    }
    return {
      naturals,
      wilds: this.takeWilds(missing),
      size: length * width,
      power: power ?? (first || WILD_POWER),
      lead: lead || WILD_POWER,
    }
  }

  /**
   * The ranks of the natural cards that aren't in a group yet. Ranks with the most cards come first. Among ranks with
   * the same number of cards, the highest comes first.
   */
  private byCount(): number[] {
    const values: number[] = []
    for (let count = 8; count > 0; count--) {
      for (const value of RANKS_DOWN) if (this.counts[value] === count) values.push(value)
    }
    return values
  }

  /**
   * Returns a bit mask with one bit for each place (see `places`) that holds one of the given cards. `cards` is a bit
   * mask, too.
   */
  private presence(cards: number): number {
    let present = 0
    for (let place = 1; place < 15; place++) if ((cards & this.places[place]!) !== 0) present |= 1 << place
    return present
  }

  private bombs(allowance: number, highest = false): void {
    let room = Math.min(allowance, this.wildsLeft)
    const add = (value: number, size: number) =>
      this.made.bombs.push(this.takeRun(value, 1, size, this.powers[value]! + 100 * size))
    for (const value of this.byCount()) if (this.counts[value]! > 3) add(value, this.counts[value]!)
    if (room === 0) return
    for (const value of highest ? RANKS_DOWN.filter((rank) => this.counts[rank]! > 1) : this.byCount()) {
      const missing = 4 - this.counts[value]!
      if (missing > room) continue
      room -= missing
      add(value, 4)
    }
    for (; room >= 4; room -= 4) {
      const wilds = this.takeWilds(4)
      this.made.bombs.push({ naturals: 0, wilds, size: 4, power: WILD_POWER + 400, lead: WILD_POWER })
    }
  }

  private flushes(allowance: number, suits: readonly number[], most: number, seed?: FlushSeed): void {
    let room = Math.min(allowance, this.wildsLeft)
    let wanted = seed
    for (let made = 0; made < most; made++) {
      let best: FlushSeed | null = null
      let fewest = room + 1
      let size = 0
      if (wanted) {
        const present = this.presence(this.free & this.suits[wanted.suit]!)
        const lacking = LACKING[(present >> wanted.start) & 31]!
        if (present !== 0 && lacking <= room) {
          best = wanted
          fewest = lacking
        }
        wanted = undefined
      }
      if (!best) {
        for (const suit of suits) {
          const cards = this.free & this.suits[suit]!
          if (cards === 0 && room < 5) continue
          const present = this.presence(cards)
          const own = countBits(cards)
          for (let start = 10; start > 0; start--) {
            const lacking = LACKING[(present >> start) & 31]!
            if (lacking > fewest || lacking > room || (lacking === fewest && own <= size)) continue
            best = { suit, start }
            fewest = lacking
            size = own
          }
        }
      }
      if (!best) return
      room -= fewest
      const top = fewest === 5 ? 14 : best.start + 4
      this.made.flushes.push(this.takeRun(best.start, 5, 1, FLUSH_POWER + top, this.suits[best.suit]))
    }
  }

  private straights(allowance: number, lowest = false): void {
    let left = allowance
    for (;;) {
      const room = Math.min(left, this.wildsLeft)
      const present = this.presence(this.free)
      let best = 0
      let fewest = room + 1
      for (let start = 1; start <= 10; start++) {
        const lacking = LACKING[(present >> start) & 31]!
        if (lacking > room || lacking > fewest || (lacking === fewest && lowest)) continue
        best = start
        fewest = lacking
      }
      if (best === 0) return
      left -= fewest
      this.made.straights.push(this.takeRun(best, 5, 1, best + 4))
    }
  }

  /** Builds groups of three linked pairs, or of two linked triples, according to `width`. */
  private plates(list: Draft[], width: number, length: number, allowance: number): void {
    const lacking = (start: number) => {
      let missing = 0
      for (let place = start; place < start + length; place++) missing += Math.max(0, width - this.counts[place]!)
      return missing
    }
    const aceHigh = 15 - length
    let left = allowance
    for (;;) {
      const room = Math.min(left, this.wildsLeft)
      let best = 0
      let fewest = room
      for (let start = 1; start < aceHigh; start++) {
        const missing = lacking(start)
        if (missing > fewest) continue
        best = start
        fewest = missing
      }
      if (best === 0) {
        fewest = lacking(aceHigh)
        if (fewest > room) return
        best = aceHigh
      }
      left -= fewest
      list.push(this.takeRun(best, length, width))
    }
  }

  private threeTwos(allowance: number, largePairs = false, naturalTriples = false): void {
    let left = allowance
    for (;;) {
      const room = Math.min(left, this.wildsLeft)
      const values = this.byCount()
      const natural = naturalTriples ? values.findLast((value) => this.counts[value] === 3) : undefined
      const triple = natural ?? values[0]
      if (triple === undefined || this.counts[triple]! + room < 3) return
      const pairs = (largePairs ? RANKS_DOWN : RANKS_UP).filter(
        (value) => value !== triple && this.powers[value]! <= this.pairLimit,
      )
      const pair =
        pairs.find((value) => this.counts[value] === 2) ??
        (room > 0 ? pairs.find((value) => this.counts[value] === 1) : undefined)
      if (pair === undefined) return
      const missing = Math.max(0, 3 - this.counts[triple]!) + 2 - this.counts[pair]!
      if (missing > room) return
      left -= missing
      const three = this.takeRun(triple, 1, 3)
      const two = this.takeRun(pair, 1, 2)
      this.made.threeTwos.push({
        naturals: three.naturals | two.naturals,
        wilds: three.wilds | two.wilds,
        size: 5,
        power: three.power,
        lead: Math.max(three.lead, two.lead),
      })
    }
  }

  /** Adds the remaining wild cards to the bombs, each to the shortest bomb. */
  private wildsToBombs(): void {
    const { bombs } = this.made
    if (bombs.length === 0) return
    while (this.wildsLeft > 0) {
      const bomb = bombs.reduce((a, b) => (b.size < a.size || (b.size === a.size && b.lead > a.lead) ? b : a))
      bomb.wilds |= this.takeWilds(1)
      bomb.size++
      bomb.power = bomb.lead + 100 * bomb.size
    }
  }

  private leftovers(): void {
    const { triples, pairs, singles } = this.made
    for (const [list, width] of [
      [triples, 3],
      [pairs, 2],
    ] as const) {
      for (const value of this.byCount()) {
        while (this.counts[value]! > 0 && this.counts[value]! + this.wildsLeft >= width) {
          list.push(this.takeRun(value, 1, width))
        }
      }
    }
    for (const [kind, power] of [
      [1, 17],
      [0, 16],
    ] as const) {
      let cards = this.free & this.jokers[kind]!
      this.free &= ~cards
      while (cards !== 0) {
        const first = cards & -cards
        const second = (cards ^ first) & -(cards ^ first)
        cards ^= first | second
        const size = second === 0 ? 1 : 2
        const list = size === 2 ? pairs : singles
        list.push({ naturals: first | second, wilds: 0, size, power, lead: power })
      }
    }
    for (const value of RANKS_DOWN) while (this.counts[value]! > 0) singles.push(this.takeRun(value, 1, 1))
    while (this.wildsLeft > 0) {
      singles.push({ naturals: 0, wilds: this.takeWilds(1), size: 1, power: WILD_POWER, lead: WILD_POWER })
    }
  }
}
