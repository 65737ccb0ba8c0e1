/*
 * Pins the ribbon texts and picture addresses of coin packs with fixed inputs, without a mall.
 */
import { expect, test } from 'vitest'
import { bonusText, packPicture } from './coin-packs'

// The 145000 row covers rounding: 25000 extra makes 2.5, which `Math.round` lifts to 3.
test.each([
  [240000, true, '首充双倍'],
  [180000, true, '加送50%'],
  [150000, false, '加送3万'],
  [145000, false, '加送3万'],
  [120000, false, ''],
])('ribbon of a pack with %i instead of 120000 coins, first charge %s: "%s"', (main, isFirstCharge, text) => {
  expect(bonusText(main, 120000, isFirstCharge)).toBe(text)
})

test('the picture of a pack has the name of the file, without folders and extension', () => {
  expect(['mall\\new/beans_01.png', ''].map((path) => packPicture(path))).toEqual(['ui://common/beans_01', ''])
})
