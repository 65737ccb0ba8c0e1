/*
 * Checks how an item's limits, the server's counters and the time they were last right yield the
 * triple of may-buy, left and limit, and how a raw record's fields reach the item. The clock is
 * replaced while the module loads, before any case runs, so every period is reckoned from one
 * fixed noon.
 */
import { expect, test } from 'vitest'
import { useClock } from '../../platform/base/clock'
import { HandClock } from '../../platform/base/hand-clock'
import { timeOf } from '../../sdk/http/calendar'
import { MallDynData, MallPrototype } from './mall-prototype'

// A Monday at noon.
const now = timeOf('2026-06-01 12:00')
useClock(new HandClock(now))

/**
 * With noon on Monday, hours(13) is Sunday 23:00, hours(12) is exactly Monday 00:00 and hours(11)
 * is Monday 01:00. They surround the midnight that begins both a day and a week.
 */
const hours = (count: number) => now - count * 3600000
const daily = { purchase_limit_times: 3, limit_purchase_period_type: 2 }
const weekly = { ...daily, limit_purchase_period_type: 3 }
const everySeventhDay = { ...daily, limit_purchase_period_type: 1, purchase_limit_days: 7 }

test.each([
  ['bought up yesterday', daily, {}, hours(13), [true, 3, 3]],
  ['bought up today', daily, {}, hours(11), [false, 0, 3]],
  ['bought up on Sunday', weekly, {}, hours(13), [true, 3, 3]],
  ['bought up on Monday', weekly, {}, hours(12), [false, 0, 3]],
  ['bought up six days ago', everySeventhDay, {}, hours(6 * 24), [false, 0, 3]],
  ['bought up seven days ago', everySeventhDay, {}, hours(7 * 24), [true, 3, 3]],
  ['bought up last month', { ...daily, limit_purchase_period_type: 4 }, {}, hours(13), [true, 3, 3]],
  [
    'nearly bought up in total',
    { ...daily, purchase_total_limit_times: 5 },
    { purchasable_times: 3, purchasable_total_times: 1 },
    now,
    [true, 1, 3],
  ],
  ['an unreadable counter', daily, { purchasable_times: '2' }, now, [false, 0, 3]],
  ['no counters', { purchase_total_limit_times: 5 }, null, now, [true, 5, 5]],
  ['no limits', {}, {}, now, [true, 0, 0]],
])('%s', (_, record, counters, time, expected) => {
  // Empty counters become zeros, so a full count can come only from an ended period. Null stays
  // null and means that nothing has been bought yet.
  const known = counters && MallDynData.fromVo(counters, time)
  expect(new MallPrototype(record).getPurchasableTimes(known)).toEqual(expected)
})

test('reads a record from outside, whatever fields it has', () => {
  const record = { item_id: 7, givepkg: null, price: 6, price_type: 1, price2: 50000, price2_type: 3, get_price: 1 }
  const item = new MallPrototype(record as object)
  // A null field is skipped, so `givepkg` keeps its default; `sort` has no default.
  expect([item.itemId, item.givepkg, item.displayName, item.sort]).toEqual([7, [], '', undefined])
  // Type 3 matches `price2_type`. Type 2 matches neither price and falls back to the main one.
  expect([item.getPrice(3), item.getPrice(2), item.getPrice()]).toEqual([
    [50000, 3],
    [6, 1],
    [6, 1],
  ])
})
