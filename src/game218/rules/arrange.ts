import { ArrangeBuilder } from './arrange-build'
import {
  type Arrangement,
  countBits,
  type Family,
  type FlushSeed,
  type Plan,
  type RunFamily,
  type WildSplit,
} from './arrange-draft'
import { type ArrangeResult, splitArrangeResult } from './arrange-result'
import { isBetter, type Score, scoreArrangement } from './arrange-score'
import type { CardVO } from './card-def'

export type { ArrangeResult } from './arrange-result'

/** How many wild cards an arrangement may use at most for each kind of group (`Family`), such as straights. */
export type WildBudgets = Record<Family, number>

export const EW_LAIZI_DEFAULT: Readonly<WildBudgets> = {
  flush: 4,
  bomb: 3,
  straight: 1,
  board: 1,
  steel: 1,
  three_two: 1,
}

export { EW_LAIZI_DEFAULT as ewLaiziDefault }

const FAMILIES = Object.keys(EW_LAIZI_DEFAULT) as Family[]
const RUNS = ['straight', 'board', 'steel', 'three_two'] as const

/**
 * Checks the configured `WildBudgets`. Returns a copy if all six values are whole numbers from 0 to 8; otherwise null.
 */
export function validateWildBudgets(value: unknown): WildBudgets | null {
  const budgets = value as WildBudgets | null | undefined
  const isValid = (family: Family) => {
    const count = budgets?.[family]
    return Number.isInteger(count) && count! >= 0 && count! <= 8
  }
  return FAMILIES.every(isValid)
    ? (Object.fromEntries(FAMILIES.map((family) => [family, budgets![family]])) as WildBudgets)
    : null
}

function ordersOf(families: readonly RunFamily[]): RunFamily[][] {
  if (families.length === 0) return [[]]
  return families.flatMap((first) =>
    ordersOf(families.filter((family) => family !== first)).map((rest) => [first, ...rest]),
  )
}

const ALL_ORDERS = ordersOf(RUNS)
const NO_STRAIGHTS = ordersOf(RUNS.slice(1))
const STRAIGHTS_EARLY = ALL_ORDERS.filter((order) => order.indexOf('straight') < order.indexOf('three_two'))
const STRAIGHTS_LATE = ALL_ORDERS.filter((order) => !STRAIGHTS_EARLY.includes(order))

interface Strategy {
  readonly plan: Plan
  readonly orders: readonly (readonly RunFamily[])[]
  /** Whether straights may also use the wild cards that the plan would spend on straight flushes. */
  readonly straightsLikeFlushes?: boolean
}

const STRATEGIES: readonly Strategy[] = [
  { plan: { start: 'flushes' }, orders: ALL_ORDERS },
  { plan: { start: 'one flush' }, orders: ALL_ORDERS },
  { plan: { start: 'bombs' }, orders: ALL_ORDERS },
  { plan: { start: 'flushes' }, orders: NO_STRAIGHTS },
  { plan: { start: 'flushes', lowStraights: true }, orders: STRAIGHTS_EARLY, straightsLikeFlushes: true },
  { plan: { start: 'bombs', lowStraights: true }, orders: STRAIGHTS_EARLY, straightsLikeFlushes: true },
  { plan: { start: 'flushes', largePairs: true }, orders: STRAIGHTS_LATE, straightsLikeFlushes: true },
  { plan: { start: 'bombs', largePairs: true }, orders: STRAIGHTS_LATE, straightsLikeFlushes: true },
]

/**
 * Strategies that build groups without wild cards first. These strategies are tried only for hands that have a wild
 * card, and whose other cards contain a triple or three linked pairs.
 */
const NATURAL_STRATEGIES: readonly Strategy[] = [
  { plan: { start: 'flushes', naturalsFirst: true, highBombs: true }, orders: [RUNS] },
  { plan: { start: 'bombs', naturalsFirst: true, highBombs: true }, orders: [RUNS] },
]

function hasNaturalPlate(builder: ArrangeBuilder): boolean {
  for (let place = 1; place < 15; place++) {
    if (builder.countOf(place) > 2) return true
    if (place < 13 && [0, 1, 2].every((next) => builder.countOf(place + next) > 1)) return true
  }
  return false
}

/** How many wild cards the groups of each kind (`Family`) use in an arrangement. */
function wildUsage(made: Arrangement): Record<Family, number> {
  const count = (list: Arrangement['bombs']) => list.reduce((sum, draft) => sum + countBits(draft.wilds), 0)
  return {
    flush: count(made.flushes),
    bomb: count(made.bombs),
    straight: count(made.straights),
    board: count(made.boards),
    steel: count(made.steels),
    three_two: count(made.threeTwos),
  }
}

/**
 * Lists the ways to divide wild cards among the kinds of groups (`Family`). No kind gets more than its limit. Bombs
 * always get their whole limit, all other kinds together get at most `total`. In the first way, they get none.
 */
function* wildSplits(total: number, limits: WildSplit): Generator<WildSplit> {
  const upTo = (family: Family, left: number) => Math.min(left, limits[family])
  const { bomb } = limits
  for (let flush = 0; flush <= upTo('flush', total); flush++) {
    const afterFlush = total - flush
    for (let straight = 0; straight <= upTo('straight', afterFlush); straight++) {
      const afterStraight = afterFlush - straight
      for (let board = 0; board <= upTo('board', afterStraight); board++) {
        const afterBoard = afterStraight - board
        for (let steel = 0; steel <= upTo('steel', afterBoard); steel++) {
          for (let three_two = 0; three_two <= upTo('three_two', afterBoard - steel); three_two++) {
            yield { flush, bomb, straight, board, steel, three_two }
          }
        }
      }
    }
  }
}

const SUITS = [1, 2, 3, 4] as const
const SEEDS = 2

/**
 * Finds straight flushes with which an arrangement can begin. For each of these, the hand lacks exactly `missing`
 * natural cards. `short` holds straight flushes in the suits with the fewest cards, `long` those in the suits with the
 * most.
 */
function flushSeeds(builder: ArrangeBuilder, missing: number): { short: FlushSeed[]; long: FlushSeed[] } {
  const windows = SUITS.flatMap((suit) =>
    builder.windowsLacking(suit, missing).map((window) => ({ ...window, suit, size: builder.suitSize(suit) })),
  )
  const distinct = windows.filter(
    ({ suit, held }, index) => windows.findIndex((other) => other.suit === suit && other.held === held) === index,
  )
  return {
    short: windows.sort((a, b) => a.size - b.size || a.start - b.start).slice(0, SEEDS),
    long: distinct.sort((a, b) => b.size - a.size || a.start - b.start).slice(0, SEEDS),
  }
}

/**
 * Tries many arrangements of the hand and returns the best one. While searching, this often yields the best arrangement
 * so far, so that the caller can pause or stop the search.
 */
function* arrangeCandidates(builder: ArrangeBuilder, budgets: WildSplit): Generator<Arrangement, Arrangement> {
  const wildCount = builder.wilds.length
  let best: Arrangement | null = null
  let bestScore: Score = []
  const consider = (made: Arrangement) => {
    const score = scoreArrangement(made)
    if (best && !isBetter(score, bestScore)) return
    best = made
    bestScore = score
  }

  const strategies = wildCount > 0 && hasNaturalPlate(builder) ? [...STRATEGIES, ...NATURAL_STRATEGIES] : STRATEGIES
  const seeds = Array.from({ length: wildCount + 1 }, (_, missing) => flushSeeds(builder, missing))
  let splits = 0
  for (const { plan, orders, straightsLikeFlushes } of strategies) {
    const fewWilds = plan.start !== 'bombs' && wildCount <= 4
    for (let forBombs = 0; forBombs <= wildCount; forBombs++) {
      const rest = wildCount - forBombs
      for (const order of orders) {
        const usage = wildUsage(builder.build(plan, forBombs, order))
        if (straightsLikeFlushes) usage.straight += usage.flush
        const limits: WildBudgets = { ...usage, bomb: Math.min(forBombs, usage.bomb, budgets.bomb) }
        for (const family of ['flush', ...RUNS] as const) {
          if (fewWilds && family !== 'flush' && usage[family] === 0) limits[family] = 1
          limits[family] = Math.min(limits[family], budgets[family])
        }
        for (const split of wildSplits(rest, limits)) {
          consider(builder.build(plan, forBombs, order, split))
          if (fewWilds && split.flush > 0) {
            const { short, long } = seeds[split.flush]!
            for (const seed of split.flush === rest ? [...short, ...long] : short) {
              consider(builder.build(plan, forBombs, order, split, seed))
            }
          }
          if (++splits % 64 === 0) yield best!
        }
        yield best!
      }
    }
  }
  return best!
}

/**
 * Searches for the arrangement of the hand with the best `Score`. While searching, yields the best arrangement so far.
 * At the end, returns the best of all. `pairLimit` is the highest power of a pair that is put beside a triple.
 */
export function* sortGen(
  cards: readonly CardVO[],
  pairLimit = 11,
  budgets: Partial<WildBudgets> = EW_LAIZI_DEFAULT,
): Generator<ArrangeResult, ArrangeResult> {
  const builder = new ArrangeBuilder(cards, pairLimit)
  const candidates = arrangeCandidates(builder, { ...EW_LAIZI_DEFAULT, ...budgets })
  let shown: Arrangement | null = null
  let result: ArrangeResult = { bombs: [], others: [] }
  for (;;) {
    const { done, value } = candidates.next()
    if (value !== shown) {
      shown = value
      result = splitArrangeResult(builder, value)
    }
    if (done) return result
    yield result
  }
}
