/*
 * Checks conditions from text to result through the public methods of `ConditionUtils`. The
 * resolvers and the clock are set once for the whole file, and the tables of expressions depend on
 * these values.
 */
import { expect, test } from 'vitest'
import { useClock } from '../../platform/base/clock'
import { HandClock } from '../../platform/base/hand-clock'
import { ConditionType, ConditionUtils } from './condition-utils'

const now = Date.parse('2026-01-31T12:00+08:00')
useClock(new HandClock(now))

const variables = {
  appversion: { value: '2.1.9', type: ConditionType.Version },
  channel: { value: 'vivo', type: ConditionType.String },
  hb_count: { value: 500, type: ConditionType.Number },
  broken: { value: 'x', type: ConditionType.Number },
  started: { value: '2026-01-30 11:59', type: ConditionType.Time },
}
/**
 * The time is 20.5 days before `now`, in seconds. Compared with a small number it counts as an age
 * in days, so it lies between 20 and 21.
 */
const labels = {
  PT_MAXPAY: { value: 31, type: ConditionType.Number },
  PT_REGISTER_TIME: { value: now / 1000 - 20.5 * 86400, type: ConditionType.Time },
}
ConditionUtils.setVarResolver((name) => variables[name as keyof typeof variables])
ConditionUtils.setLabelResolver(
  (name) => labels[name as keyof typeof labels] ?? { value: '0', type: ConditionType.String },
)

// Some rows depend on the type. "10 > 9" compares numbers, because as texts "10" would be smaller.
// "abc > 10" compares texts. "pt_maxpay" in small letters is no label but a text, and so differs
// from "31".
test.each([
  ['appversion >= 2.1.10', false],
  ['appversion > 2.1.8 and AppVersion == "2.1.9.0"', true],
  ['appversion >= 1.10', true],
  ['channel==Vivo', false],
  ['channel = vivo && !(hb_count<500||hb_count >= 500)', true],
  ["channel != '小米 & co'", true],
  ['hb_count > 1 or hb_count > 1000 and channel == none', true],
  ['(hb_count > 1 or hb_count > 1000) and channel == none', false],
  ['100 < hb_count <= 500', true],
  ['100 < hb_count < 500', false],
  ['hb_count > 1 channel == none)', true],
  ['PT_MAXPAY > 30 and pt_maxpay != 31', true],
  ['PT_UNKNOWN < 5 and PT_UNKNOWN == 0', true],
  ['PT_UNKNOWN >= 1', false],
  ['PT_REGISTER_TIME > 20 and PT_REGISTER_TIME < 21', true],
  ['started < 2026-01-30 12:00 and started>=2026-01-30 11:59:00', true],
  ['started != never', false],
  ['broken != 5', false],
  ['broken', false],
  ['abc > 10', true],
  ['constructor == constructor', true],
  ['10 > 9', true],
])('%s: %s', (expression, expected) => {
  expect(ConditionUtils.checkComplexCondition(expression)).toBe(expected)
})

// "VALUE" counts as a name but doesn't receive the number. It stays a text, which gives NaN as a
// number.
test.each([
  ['value>=0 and value<=6', 6, true],
  ['value>=0 and value<=6', 7, false],
  ['6 < value <= 30', 30, true],
  ['VALUE == 6', 6, false],
])('%s with %d: %s', (expression, value, expected) => {
  expect(ConditionUtils.checkNumberCondition(expression, value)).toBe(expected)
  // The type String is turned down before the expression is read.
  expect(ConditionUtils.checkCondition(ConditionType.String, expression, value)).toBe(false)
})

// Unquoted Chinese characters give no token, so the operand after "==" is missing. A parenthesis
// can't be an operand either.
test.each([
  ['', '缺少操作数'],
  ['channel == 小米', '缺少操作数'],
  ['a == (b)', '缺少操作数'],
  ['(a == b', '括号不匹配'],
])('"%s" can’t be read: %s', (expression, message) => {
  expect(() => ConditionUtils.checkLabelCondition(expression)).toThrow(`表达式语法错误：${message}`)
})
