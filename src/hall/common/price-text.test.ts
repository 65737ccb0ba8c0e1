/*
 * Checks that prices read in yuan or in Z币 depending on the channel.
 */
import { expect, test, vi } from 'vitest'
import { TOVI } from '../../sdk/core/service'
import { priceText, worthText } from './price-text'

test.each([
  ['Vivo', 35, '3.5元'],
  ['release', 60, '6元'],
  ['HONOR', 35, '35Z币'],
  ['xiaomi', 60, '60Z币'],
])('on the channel %s a price of %i reads %s', (channel, zb, text) => {
  vi.spyOn(TOVI.Service.instance(), 'channel').mockReturnValue(channel)
  // 20000 coins count as one Z币, so both functions must give the same text.
  expect([priceText(zb), worthText(zb * 20000)]).toEqual([text, text])
})

test('the price of an amount of coins shows no rounding error', () => {
  expect(worthText(702000, 'release')).toBe('3.51元')
})
