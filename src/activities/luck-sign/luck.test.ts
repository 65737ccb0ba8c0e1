/*
 * Checks how the day's luck is drawn and which button page follows from the lots that are left.
 */
import { expect, test } from 'vitest'
import { drawLuck, LuckSignSubscript, signStateOf } from './luck'

const { Small, Medium, Big } = LuckSignSubscript

// Coins win at any chance, and the last coin lot is taken. A chance of exactly 0.5 is already
// medium.
test.each([
  [['coins 1', 'tickets', 'coins 2'], 0, Big, 'coins 2'],
  [['counter', 'tickets'], 0.49, Small, 'counter'],
  [['counter', 'tickets'], 0.5, Medium, 'counter'],
])('the luck of %j', (lots, chance, luck, lot) => {
  expect(drawLuck(lots, (each) => each.startsWith('coins'), chance)).toEqual([luck, lot])
})

test('the page by the lots that are left and the way to sign them all', () => {
  const pages = (byVideo: boolean) => [3, 2, 0].map((left) => signStateOf(left, 3, byVideo))
  expect(pages(true)).toEqual([0, 1, 3])
  expect(pages(false)).toEqual([4, 2, 3])
})
