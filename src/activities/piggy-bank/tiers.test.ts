/*
 * Checks how piggy banks are picked for a player, what is said about one at each level of filling,
 * and which one the window opens at. The cases sit on both sides of the marks, where an error
 * would show first.
 */
import { expect, test } from 'vitest'
import { badgeOf, defaultTierIndex, redTipOf, type Tier, TierBadge, tiersOf } from './tiers'
import { tipsOf } from './tips'

/**
 * Unless a case overrides it, a box can be broken from 1,200,000 coins and is full at 2,400,000.
 */
const tier = (savingValue: number, more: Partial<Tier> = {}): Tier => ({
  id: 1,
  piggyBankId: 1,
  piggyBankMallId: 1,
  saveMaxWealth: 2400000,
  limitWealth: 1200000,
  labels: 'suits',
  savingValue,
  ...more,
})

test('the parity of his id chooses a player’s piggy banks; one without a row is dropped', () => {
  const piggyBankInfo = [1, 2, 4].map((id) => tier(0, { id }))
  // The order of bankId, not that of the rows, decides the order of the result.
  const config = { oddCombo: { upLevel: true, bankId: [4, 9, 1] }, evenCombo: { bankId: [2] }, piggyBankInfo }
  expect(tiersOf(config, 1001)).toMatchObject({ upLevel: true, tiers: [{ id: 4 }, { id: 1 }], missing: [9] })
  expect(tiersOf(config, 1000)).toMatchObject({ upLevel: false, tiers: [{ id: 2 }], missing: [] })
  expect(tiersOf({}, 1).tiers).toEqual([])
})

const ALWAYS = ['高级场', '前期', '只在翻簇']

// 1,000,000 is 200,000 short of the limit, hence 再存20万. The fourth amount is exactly 80% of the
// maximum.
test.each([
  [1000000, TierBadge.None, '', ['再存20万', ...ALWAYS]],
  [1199999, TierBadge.None, '', ['再存1', ...ALWAYS]],
  [1200000, TierBadge.CanTake, '', ALWAYS],
  [1920000, TierBadge.CanTake, '快满了~', ['减缓', ...ALWAYS]],
  [2400000, TierBadge.AlreadyFull, '已存满！', ['当前已存满，优惠比例高，请尽快取出～']],
])('a box with %i coins', (saved, badge, redTip, tips) => {
  const said = tipsOf(tier(saved), ['再存s%', '高级场', '减缓', '前期', '只在s%'], '翻簇')
  expect([badgeOf(tier(saved)), redTipOf([tier(0), tier(saved)]), said]).toEqual([badge, redTip, tips])
})

// In the fourth case 2,000,000 beats 2,200,000 because its mark is only 50%. In the last,
// 1,000,000 is past its 30% mark but below the limit, so the first box is the fallback.
test.each([
  ['the first box is no candidate', [tier(2400000), tier(2000000)], 1],
  ['none is almost full', [tier(0), tier(1900000)], 0],
  ['the fuller one', [tier(0), tier(2200000), tier(2000000)], 1],
  ['measured from its own mark', [tier(0), tier(2200000), tier(2000000, { tipPercent: 0.5 })], 2],
  ['the later of equals', [tier(0), tier(2000000), tier(2000000)], 2],
  ['labels that fail, or none', [tier(0), tier(2400000, { labels: 'no' }), tier(2400000, { labels: undefined })], 0],
  ['almost full, but not to be broken yet', [tier(0), tier(1000000, { tipPercent: 0.3 })], 0],
])('the box to open at: %s', (_, tiers, index) => {
  expect(defaultTierIndex(tiers, (labels) => labels === 'suits')).toBe(index)
})
