/*
 * Checks the remaining days and the daily reward of a month card at a fixed server time. Each row
 * gives one card's expiry and last taking, then the days and the claimable state expected before
 * the reward is requested.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { mvc } from '../../net/core/mvc'
import { timeOf } from '../../sdk/http/calendar'
import { EVT } from '../core/evt'
import { MonthCardManager } from './month-card-mgr'
import { apiWorld } from './test-api'

const noon = '2026-03-10 12:00:00'

beforeEach(() => {
  vi.spyOn(console, 'debug').mockImplementation(() => {})
})

// In the third row, 48 hours from the start of today give 2 days. In the fourth, counting starts
// one second after midnight, which leaves 172799 seconds, so 1 day.
test.each([
  ['expires tomorrow, not taken today', '2026-03-11 10:00:00', '2026-03-09 23:59:59', 1, true],
  ['expires tomorrow, taken today', '2026-03-11 10:00:00', '2026-03-10 09:00:00', 1, false],
  ['expires in 36 hours, never taken', '2026-03-12 00:00:00', null, 2, true],
  ['expires in 36 hours, taken at midnight', '2026-03-12 00:00:00', '2026-03-10 00:00:00', 1, false],
  ['has expired', noon, null, 0, false],
])('a card that %s', async (_, expire_time, last_return_time, days, isOpen) => {
  const world = await apiWorld({
    'GET /mall/user_month_cards': () => ({ data: [{ month_card_id: 5, expire_time, last_return_time }] }),
    'PUT /mall/user_month_cards/5': () => ({}),
  })
  // The event carries seconds, while `timeOf` gives milliseconds.
  mvc.send(EVT.SyncSystemTime, timeOf(noon) / 1000)
  const cards = new MonthCardManager()
  await world.settle(cards.requestUserMonthCards())
  expect([cards.getMonthCardLeftDays(5), cards.isCanGetMonthCardReward(5)]).toEqual([days, isOpen])
  expect([cards.getMonthCardLeftDays(6), cards.isCanGetMonthCardReward(6)]).toEqual([0, false])

  // The manager stamps the card with the time of asking, here noon, without fetching the list
  // again.
  expect(await world.settle(cards.requestMonthCardReward(5))).toMatchObject([{ last_return_time: noon }])
  expect(cards.isCanGetMonthCardReward(5)).toBe(false)
  expect(await world.settle(cards.requestMonthCardReward(6))).toBe('不行')
})
