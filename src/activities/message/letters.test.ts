/*
 * Checks how a letter's raw fields become what the player reads: the preview row, the body without
 * links, the days left and the date. Each case fills in only the fields it needs, and `letter`
 * leaves the others empty.
 */
import { expect, test } from 'vitest'
import type { Mail } from '../../framework/managers/mail-mgr'
import { readMarkup } from '../../platform/ui/markup'
import { timeOf } from '../../sdk/http/calendar'
import { bodyOf, dateOf, daysLeft, isValid, previewOf } from './letters'

const letter = (more: Partial<Mail>): Mail => ({
  mail_id: 1,
  mail_title: '',
  mail_body: '',
  create_time: '',
  expire_time: '',
  readed: false,
  ...more,
})

test.each([
  ['第一行\r\n第二行', '第一行'],
  ['字'.repeat(27), '字'.repeat(27)],
  ['字'.repeat(28), `${'字'.repeat(28)}...`],
  ['[b]银蛋[/b]换银蛋', '金币换金币'],
])('the row of "%s" says "%s"', (mail_body, preview) => {
  expect(previewOf(letter({ mail_body }))).toBe(preview)
})

// In the second case, deleting the inner tag would join the rest into a working link, so tags are
// escaped instead. In the third, the letter's own backslash is absorbed, since a second one could
// cancel the escape.
test.each(['[url=qzgame://goto_shop]点我[/url]', '[ur[url]l=x]点我', '\\[url=x]点我'])('%s is no link', (mail_body) => {
  const runs = readMarkup(bodyOf(letter({ mail_body: `[b]${mail_body}` })))
  expect(runs).toEqual([{ text: mail_body.replace('\\', ''), bold: true }])
})

// Days are rounded down: 53 hours are 2 days, the exact moment of expiry is 0 and still shown, and
// one second later is -1.
test.each([
  [{ expire_time: '2026-03-08 17:00:00' }, 2, true],
  [{ expire_time: '2026-03-06 12:00:00' }, 0, true],
  [{ expire_time: '2026-03-06 11:59:59' }, -1, false],
  [{ expire_time: '' }, null, true],
  [{ deleted: true }, null, false],
])('%o has %s days left; shown: %s', (fields, days, isShown) => {
  const noon = timeOf('2026-03-06 12:00')
  expect([daysLeft(letter(fields), noon), isValid(letter(fields), noon)]).toEqual([days, isShown])
})

test('a date has no leading zeros, and one that cannot be read is left out', () => {
  expect(['2026-03-06 00:10:00', '?'].map((create_time) => dateOf(letter({ create_time })))).toEqual(['2026-3-6', ''])
})
