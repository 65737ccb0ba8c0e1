/*
 * Checks how coins are divided between the player's hand and the bank by the slider and by the
 * step buttons. Each row gives a name, the purse before, the move, and the expected hand, bank and
 * slider value.
 */
import { expect, test } from 'vitest'
import { type Purse, slideTo, splitOf, stepIn, stepOut } from './bank-split'

/**
 * The table counts coins in millions, so one step of `BASE_NUM` is 100 there.
 */
const MILLION = 1e6
const slide = (percent: number) => (purse: Purse) => slideTo(purse, percent)

// In the first row, 350 holds 3 whole steps. At 50 percent, 1.5 steps round down to 1 outside the
// bank, so 2 steps (200) are banked and 150 stay in hand.
test.each([
  ['the middle', [350, 0], slide(50), [150, 200, 50]],
  ['at the left end only whole steps are in the bank', [350, 0], slide(0), [50, 300, 0]],
  ['just before the right end', [350, 0], slide(99), [250, 100, 99]],
  ['the right end', [50, 300], slide(100), [350, 0, 100]],
  ['a share that floating-point numbers would round down', [10000, 0], slide(29), [2900, 7100, 29]],
  ['less than a step stays outside the bank', [60, 30], slide(0), [90, 0, 0]],
  ['exactly one step, half way', [100, 0], slide(50), [100, 0, 50]],
  ['exactly one step, at the end', [100, 0], slide(0), [0, 100, 0]],
  ['a step in', [350, 0], stepIn, [250, 100, 71]],
  ['the rest goes in', [30, 200], stepIn, [0, 230, 0]],
  ['a step out', [0, 230], stepOut, [100, 130, 43]],
  ['the rest comes out', [200, 30], stepOut, [230, 0, 100]],
  ['no more outside the bank than the lobby can tell', [0, 5000], slide(100), [4200, 800, 100]],
  ['no step beyond what the lobby can tell', [4300, 700], stepOut, [4300, 700, 86]],
  ['nothing at all', [0, 0], splitOf, [0, 0, 0]],
] as const)('%s', (_, [hand, bank], move, [newHand, newBank, percent]) => {
  expect(move({ hand: hand * MILLION, bank: bank * MILLION })).toEqual({
    hand: newHand * MILLION,
    bank: newBank * MILLION,
    percent,
  })
})
