/*
 * Checks how `weekCardOf` derives the day and the claimed and due states, with the present fixed
 * at noon on the 10th of March. The cases vary the expiry, the last return and the time of the
 * server's answer.
 */
import { expect, test } from 'vitest'
import { timeOf } from '../../sdk/http/calendar'
import { weekCardOf } from './week-card'

/**
 * Takes a day and a time, such as '10 09:00'. The division turns milliseconds into the seconds
 * that `weekCardOf` works with.
 */
const march = (time: string) => timeOf(`2026-03-${time}`) / 1000

// The columns are the case, the expiry, the last return, the claimed flag, the time of the answer
// and the expected fields. On the last day the expiry is one day ahead, so 7 - 1 = 6 days have
// passed and the open reward is that of day 7.
test.each([
  ['new', '17 00:00:00', '', false, '10 09:00', { day: 1, isDue: true }],
  ['new and claimed', '17 00:00:00', '10 09:00:00', true, '10 09:00', { day: 1, isDue: false, isClaimed: true }],
  ['on its second day', '16 00:00:00', '09 09:00:00', false, '10 09:00', { day: 2, isDue: true }],
  ['claimed before midnight', '16 00:00:00', '09 09:00:00', true, '09 09:00', { day: 2, isDue: true }],
  ['on its last day', '11 00:00:00', '09 09:00:00', false, '10 09:00', { day: 7, isDue: true }],
  ['expired', '10 00:00:00', '09 09:00:00', false, '10 09:00', { day: 2, isDue: false, isClaimed: false }],
])('a week card that is %s, on the 10th of March', (_, expires, paid, today_receive_flag, told, card) => {
  const times = { expire_time: `2026-03-${expires}`, last_return_time: paid && `2026-03-${paid}` }
  expect(weekCardOf({ month_card_id: 1, ...times, today_receive_flag }, march(told), march('10 12:00'))).toMatchObject(
    card,
  )
})
