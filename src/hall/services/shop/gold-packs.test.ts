/*
 * Checks the ribbon and picture helpers of gold packs by calling them directly with plain values.
 */
import { expect, test } from 'vitest'
import { bonusText, packPicture } from './gold-packs'

test.each([
  [240000, true, '首充双倍'],
  [180000, true, '加送50%'],
  [150000, false, '加送3万'],
  [145000, false, '加送3万'],
  [120000, false, ''],
])('%i for the price of 120000, first charge %s: "%s"', (main, isFirstCharge, text) => {
  expect(bonusText(main, 120000, isFirstCharge)).toBe(text)
})

test('a picture is named by its file alone', () => {
  // Both kinds of slash end a folder, and an empty path gives no address.
  expect(['mall\\new/beans_01.png', ''].map((path) => packPicture(path))).toEqual(['ui://common/beans_01', ''])
})
