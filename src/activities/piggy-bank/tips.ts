/*
 * Picks the pig's lines by how full the piggy bank is: a full one gets a single fixed text, any
 * other gets the configured texts that apply.
 */
import { formatMoney } from '../../framework/core/texts'
import { isAlmostFull, isAlreadyFull, isReachedTakeOut, type Tier } from './tiers'

const ALREADY_FULL_TIP = '当前已存满，优惠比例高，请尽快取出～'

/** The texts that the pig says in turn about this piggy bank. */
export function tipsOf(tier: Tier, tips: readonly string[], appName: string): string[] {
  if (isAlreadyFull(tier)) return [ALREADY_FULL_TIP]
  // The texts are read by position, and absent ones become '', which the filter below drops.
  const [stillMissing = '', higherRooms = '', slowing = '', fastAtFirst = '', onlyHere = ''] = tips
  const missing = formatMoney(Math.max(0, tier.limitWealth - tier.savingValue))
  const first = !isReachedTakeOut(tier)
    ? stillMissing.replace('{value}', missing).replace('s%', missing)
    : isAlmostFull(tier)
      ? slowing
      : ''
  return [first, higherRooms, fastAtFirst, onlyHere.replace('s%', appName)].filter(Boolean)
}
