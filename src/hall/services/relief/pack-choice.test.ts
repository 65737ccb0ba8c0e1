/*
 * Runs the choice of a coin pack and its lowering on four made-up packs, comparing the price of
 * the result.
 */
import { expect, test } from 'vitest'
import { choosePack, downgradeSteps, rechargeDownModel } from './pack-choice'

const brackets = ['value>=0 and value<=6', 'value>6 and value<=30', 'value>30']

/** Each pack gives 10 coins for one premium coin. The packs for 60 and 300 double them by their first-charge bonus. */
const packs = [60, 120, 300, 600].map((price) => {
  // The pack for 60 thus gives 1200 coins, 600 of them bonus. The one for 120 also gives 1200, but
  // without a bonus.
  const bonus = price === 60 || price === 300 ? price * 10 : 0
  return { price, main: price * 10 + bonus, bonus, isFirstCharge: bonus > 0 }
})

// Several rows sit on a limit: in mode 1 a bonus of 600 isn't enough for 600 coins, and in mode 3
// a need of 1201 just rules out the packs with 1200.
test.each([
  [1, 0, 500, 60],
  [1, 0, 600, 300],
  [1, 10, 500, 300],
  [1, 10, 3000, 600],
  [1, 31, 500, 600],
  [2, 7, 500, 120],
  [2, 31, 500, 300],
  [2, 31, 5000, 600],
  [2, 0, 9000, 60],
  [3, 31, 1201, 300],
  [4, 31, 5000, 60],
])('mode %i, highest payment %i, %i coins for the room: the pack for %i', (mode, maxPay, minScore, price) => {
  const grade = { mode, labelsNode1: brackets, labelsNode2: brackets }
  expect(choosePack(packs, grade, { maxPay, minScore })?.price).toBe(price)
})

test.each([
  ['old 1', 0, 500, 300],
  ['old 1 2 3', 0, 500, 60],
  ['old 1 2 3', 0, 2000, 300],
  ['old 1 2 3', 1, 500, 600],
  ['old', 0, 500, 600],
  ['1 2 3', 0, 500, 600],
])(
  'labels "%s", %i premium coin, %i coins for the room: the offer is lowered from 600 to %i',
  (labels, zb, need, price) => {
    const config = { switch: true, registerLabels: 'old', gradeLabels1: '1', gradeLabels2: '2', gradeLabels3: '3' }
    const steps = downgradeSteps(config, zb, (label = '') => labels.includes(label))
    // Starts from the dearest pack. Three steps with a need of 2000 stop at 300, the only cheaper
    // pack with enough coins.
    expect(rechargeDownModel(packs, packs[3]!, steps, need).price).toBe(price)
  },
)
