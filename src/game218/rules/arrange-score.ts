import { type Arrangement, countBits, type Draft } from './arrange-draft'

/**
 * The rating of an arrangement, as six numbers. Two scores are compared by the first number that differs. The
 * arrangement with the smaller number is better.
 */
export type Score = readonly number[]

/** The rank of a group for the score, from 0 for twos and threes to 12 for the level's rank and above. */
const rank = ({ lead }: Draft) => Math.min(12, Math.max(0, lead - 3))

/**
 * Rates an arrangement. All weights in `scattered` are whole numbers, because rounding errors of fractions could give
 * equally good arrangements different scores.
 */
export function scoreArrangement(arrangement: Arrangement): Score {
  const { flushes, bombs, triples, pairs, singles } = arrangement
  let scattered = 360 * triples.length - 3300 * flushes.length
  let runs = 0
  let inLongBombs = 0
  for (const single of singles) scattered += 720 + 25 * rank(single)
  for (const pair of pairs) scattered += 960 - 40 * rank(pair)
  for (const bomb of bombs) {
    scattered -= 600 * bomb.size + 20 * rank(bomb)
    if (bomb.size > 4) inLongBombs += bomb.size
  }
  for (const list of [arrangement.straights, arrangement.boards, arrangement.steels, arrangement.threeTwos]) {
    runs += list.length
    for (const run of list) scattered += 480 * countBits(run.wilds) - 180 * run.size
  }
  return [scattered, singles.length, -inLongBombs, -runs, pairs.length, triples.length]
}

export function isBetter(score: Score, than: Score): boolean {
  for (let index = 0; index < score.length; index++) {
    if (score[index] !== than[index]) return score[index]! < than[index]!
  }
  return false
}
