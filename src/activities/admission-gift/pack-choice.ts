import { ConditionUtils } from '../../framework/services/condition-utils'
import { inYuan } from '../../hall/common/price-text'

// Every rule takes the packs cheapest first, and the coins that the room asks for.

interface Offered {
  price: number
  coins: number
}

/** Where the packs begin for those who have paid most. */
const TOP_TIER_PRICE = 2880

/**
 * For those who pay often and well: the pack that suits the most they have paid at once, and the next.
 * `tiers` are the conditions on that amount, from low to high.
 */
export function twoPacks<P extends Offered>(packs: P[], least: number, maxPay: number | null, tiers: string[]): P[] {
  const cheapestFrom = (yuan: number) =>
    packs.find(({ coins, price }) => coins >= least && inYuan(price) >= yuan)?.price
  const tier = maxPay === null ? 0 : tiers.findLastIndex((each) => ConditionUtils.checkNumberCondition(each, maxPay))
  const anchor = tier > 1 ? TOP_TIER_PRICE : tier >= 0 && cheapestFrom(tier === 1 ? (maxPay ?? 0) : 0)
  if (!anchor) return packs.slice(0, 2)

  const next = packs.filter(({ price }) => price > anchor).slice(0, 1)
  const taken = [...packs.filter(({ price }) => price === anchor), ...next]
  if (taken.length === 0) return packs.slice(-2)
  return taken.length === 1 ? withDearest(taken, packs) : taken
}

/**
 * The first three that are enough, after `skipped` of them. The last makes way for a dearer one of the price, in yuan,
 * that the player has paid lately.
 */
export function threePacks<P extends Offered>(packs: P[], least: number, paidLately: number, skipped = 0): P[] {
  const enough = packs.filter(({ coins }) => coins >= least).slice(skipped)
  const taken = enough.slice(0, 3)
  const usual = enough.findLast(({ price }) => inYuan(price) === paidLately)
  if (usual) return usual.price > taken.at(-1)!.price ? taken.with(-1, usual) : taken
  return taken.length < 3 ? withDearest(taken, packs) : taken
}

/** No pack is shown twice. */
const withDearest = <P>(taken: P[], packs: P[]): P[] => [...new Set([...taken, ...packs.slice(-1)])]
