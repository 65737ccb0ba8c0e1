/*
 * Runs `twoPacks` and `threePacks` over tables of cases and compares the offered packs as amounts
 * in yuan.
 */
import { expect, test } from 'vitest'
import { threePacks, twoPacks } from './pack-choice'

/**
 * A pack for 6 yuan gets the price 60 and gives 600 coins, so a `least` of 600 rules out only the
 * pack for 3 yuan.
 */
const packsOf = (yuan: number[]) => yuan.map((each) => ({ price: each * 10, coins: each * 100 }))
const inYuan = (packs: { price: number }[]) => packs.map(({ price }) => price / 10)
const PACKS = packsOf([3, 6, 12, 30, 60, 118, 288, 588])
const TIERS = ['value>=0 and value<=6', 'value>6 and value<=288', 'value>288']

test.each([
  ['no payment is known', 600, null, [6, 12]],
  ['he has paid little', 100, 6, [3, 6]],
  ['he has paid more than the room needs', 600, 50, [60, 118]],
  ['the room needs more than he has paid', 10000, 50, [118, 288]],
  ['he has paid most', 600, 289, [288, 588]],
  ['only the dearest is enough', 50000, null, [588]],
  ['none is enough', 99999, null, [3, 6]],
  ['no tier is his', 600, -1, [3, 6]],
])('two packs when %s', (_, least, maxPay, offered) => {
  expect(inYuan(twoPacks(PACKS, least, maxPay, TIERS))).toEqual(offered)
})

// The highest tier starts from the price 2880, but the dearest pack here costs 120, so `twoPacks`
// falls back to the last two.
test('who has paid most gets the two dearest of a short ladder', () => {
  expect(inYuan(twoPacks(packsOf([3, 6, 12]), 0, 500, TIERS))).toEqual([6, 12])
})

// With a `least` of 20000, only the packs with 28800 and 58800 coins are enough, and the dearest
// isn't added a second time.
test.each([
  ['nothing was paid lately', 600, 0, 0, [6, 12, 30]],
  ['his usual price is among them', 600, 30, 0, [6, 12, 30]],
  ['his usual price is higher', 600, 288, 0, [6, 12, 288]],
  ['the first is passed over', 600, 6, 1, [12, 30, 60]],
  ['few are enough', 20000, 0, 0, [288, 588]],
  ['none is enough', 99999, 0, 0, [588]],
])('three packs when %s', (_, least, paidLately, skipped, offered) => {
  expect(inYuan(threePacks(PACKS, least, paidLately, skipped))).toEqual(offered)
})
