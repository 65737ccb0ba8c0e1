/*
 * Checks that relief at level 0 uses the usual rule, and that levels beyond the list use its last.
 */
import { expect, test } from 'vitest'
import '../../framework'
import { reliefRule } from './player-setup'

test.each([
  [0, 1],
  [1, 11],
  [2, 12],
  [20, 12],
])('relief for the VIP level %i follows rule %i', (level, rule) => {
  expect(reliefRule({ schemeId: 9, ruleId: 1, aristocratRuleIdGroup: [11, 12] }, level)).toBe(rule)
  expect(reliefRule({ schemeId: 9, ruleId: 1 }, level)).toBe(1)
})
