import { ConditionUtils } from '../../framework/services/condition-utils'
import { inYuan } from '../../hall/common/price-text'

// These functions choose the packs that a player is offered. `packs` is sorted by price. `least` is the number of coins
// that a player needs to enter the room.

interface Offered {
  price: number
  coins: number
}

/** The price, in premium coin, of the first pack for players who have made very large payments. */
const TOP_TIER_PRICE = 2880

/**
 * Two packs, for players who pay often: one that suits `maxPay`, the largest payment of the player, and the next dearer
 * one. `tiers` are conditions on `maxPay`, from low to high.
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
 * The three cheapest packs with enough coins for the room, after leaving out the first `skipped` packs. If a dearer
 * pack costs exactly as many yuan as the player has paid lately, this pack replaces the third.
 */
export function threePacks<P extends Offered>(packs: P[], least: number, paidLately: number, skipped = 0): P[] {
  const enough = packs.filter(({ coins }) => coins >= least).slice(skipped)
  const taken = enough.slice(0, 3)
  const usual = enough.findLast(({ price }) => inYuan(price) === paidLately)
  if (usual) return usual.price > taken.at(-1)!.price ? taken.with(-1, usual) : taken
  return taken.length < 3 ? withDearest(taken, packs) : taken
}

/** Adds the dearest of all `packs` to `taken`, unless `taken` already contains it. */
const withDearest = <P>(taken: P[], packs: P[]): P[] => [...new Set([...taken, ...packs.slice(-1)])]
