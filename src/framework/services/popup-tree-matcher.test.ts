/*
 * Checks single conditions and nested matchers against a fixed time and a small table of values.
 * The same resolver answers for variables and labels, but the two take different paths: variables
 * and dates are compared in the matcher itself, while most label conditions become an expression
 * for `ConditionUtils`. One test spies on that call to check the exact text.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { useClock } from '../../platform/base/clock'
import { HandClock } from '../../platform/base/hand-clock'
import { ConditionType, ConditionUtils } from './condition-utils'
import { PopupTreeMatcher } from './popup-tree-matcher'

const NOW = Date.parse('2026-03-10T12:00+08:00')
const known: Record<string, number | string> = {
  PT_USER_REGISTER_TIME_I: NOW / 1000 - 7 * 86400,
  PT_VIP: 2,
  PT_NAME: 'ann',
  TIME: '2026-03-10  11:30',
  hb_count: 3000,
  hb_count_range: 3000,
  app_channel_white: 'vivo',
  channel: 'vivo',
  level: '10',
  broken: 'soon',
}

beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  useClock(new HandClock(NOW))
  const resolve = (name: string) => {
    const value = known[name]
    // An unknown name must give undefined: `is_null` on a label relies on it, and comparisons with
    // a variable then fail.
    if (value === undefined) return undefined
    return { value, type: typeof value === 'number' ? ConditionType.Number : ConditionType.String }
  }
  ConditionUtils.setVarResolver(resolve)
  ConditionUtils.setLabelResolver(resolve)
})

// Registration was exactly 7 days ago, so "d" gives 7 and "w" gives 1, which isn't greater than 1.
// G218_TIME is not in the table, so it is looked up again as TIME, 30 minutes before noon. Level
// "10" exceeds "9" because both become numbers, whereas "vivo" and "a10" are compared as texts.
// `is_null` is false for an unknown variable but true for an unknown label.
test.each<[field: string, operator: string, value: unknown, holds: boolean]>([
  ['d#{PT_USER_REGISTER_TIME_I}', 'gte', 7, true],
  ['w#{PT_USER_REGISTER_TIME_I}', 'gt', 1, false],
  ['m#{G218_TIME}', 'between', [29.5, 30.5], true],
  ['M#{TIME}', 'lt', 0.01, true],
  ['d#{broken}', 'is_not_null', null, false],
  ['d#{nothing}', 'is_null', null, false],
  ['hb_count_range', 'gte', '3000.0', true],
  ['app_channel_white', 'in', ['oppo', 'vivo'], true],
  ['{hb_count}', 'between', [1000, 5000], true],
  ['{hb_count}', 'between', [1000], false],
  ['{channel}', 'ne', 'vivo', false],
  ['{level}', 'gt', '9', true],
  ['{channel}', 'gt', 'a10', true],
  ['{nothing}', 'ne', 1, false],
  ['{hb_count}', 'constructor', 1, false],
  ['PT_VIP', 'in', [1, '2'], true],
  ['PT_VIP', 'in', [], false],
  ['PT_VIP', 'between', [2, 5], true],
  ['#{PT_NAME}', 'eq', ' ann ', true],
  ['#{PT_NAME', 'eq', 'ann', false],
  ['PT_NAME', 'eq', '', false],
  ['PT_NAME', 'eq', { toString: 'x' }, false],
  ['PT_NAME', 'is_null', null, false],
  ['PT_NOBODY', 'is_null', null, true],
  ['PT_NOBODY', 'is_not_null', null, false],
  ['PT_VIP or (', 'eq', 1, false],
  ['anything', 'eq', 1, false],
])('%s %s %j: %s', (field, operator, value, holds) => {
  expect(PopupTreeMatcher.evaluateCondition({ field, operator, value })).toBe(holds)
})

test('labels are asked in the condition language', () => {
  // The answer false keeps "in" asking about each element; true would stop it at the first.
  const ask = vi.spyOn(ConditionUtils, 'checkComplexCondition').mockReturnValue(false)
  for (const [operator, value] of [
    ['eq', "a'b"],
    ['in', [1, '2', true]],
    ['between', ['1', 5]],
  ])
    PopupTreeMatcher.evaluateCondition({ field: 'PT_X', operator, value })
  // The quote is escaped, the text "2" loses its quotes and true is written as 1, which is why
  // `PT_X==1` appears twice.
  expect(ask.mock.calls.flat()).toEqual(["PT_X=='a\\'b'", 'PT_X==1', 'PT_X==2', 'PT_X==1', '1<=PT_X<=5'])
  ask.mockRestore()
})

/**
 * The level is stored as the text "10" but equals the number 10, as both sides are turned into
 * numbers.
 */
const yes = { field: '{level}', operator: 'eq', value: 10 }
const no = { ...yes, operator: 'ne' }

// An empty "and" holds and an empty "or" doesn't. Entries that aren't conditions count as false,
// so the "or" still reaches `yes`. An unknown type, or conditions that aren't a list, match
// nobody.
test.each<[matcher: unknown, matches: boolean]>([
  [undefined, false],
  [{ type: 'always_true' }, true],
  [{ type: 'and', conditions: [] }, true],
  [{ type: 'or', conditions: [] }, false],
  [{ type: 'and', conditions: [yes, { type: 'or', conditions: [no, yes] }] }, true],
  [{ type: 'and', conditions: [yes, { type: 'or', conditions: [no] }] }, false],
  [{ type: 'or', conditions: [null, 5, 'x', yes] }, true],
  [{ type: 'and', conditions: 'x' }, false],
  [{ type: 'xor', conditions: [yes] }, false],
])('the matcher %j: %s', (matcher, matches) => {
  expect(PopupTreeMatcher.evaluateMatcher(matcher)).toBe(matches)
})
