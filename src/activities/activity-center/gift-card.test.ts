/*
 * Checks the order of the objections: the wait comes before the card number, and an empty password
 * is accepted. In the last row 30000 - 12300 leaves 17700 ms, which is rounded up to 18 seconds.
 */
import { expect, test } from 'vitest'
import { objectionTo } from './gift-card'

test.each([
  ['Ab_12', '', 30000, ''],
  ['Ab_12', 'x_9', 30000, ''],
  ['', '', 30000, '请输入正确的卡号'],
  ['AB-12', '', 30000, '请输入正确的卡号'],
  ['AB12', '密码', 30000, '请输入正确的密码'],
  ['', '', 12300, '操作过于频繁，请18秒后尝试'],
])('card "%s" with password "%s", %i ms after the last', (code, password, since, objection) => {
  expect(objectionTo(code, password, since)).toBe(objection)
})
