import { MallPriceType, type MallPrototype } from '../../framework/services/mall-prototype'
import type { RewardRecord } from '../../framework/ui/app-embed-module'
import { COINS_FOR_ZB } from '../../hall/common/price-text'
import { mallItem, mallService, timesLeft } from '../../hall/common/purchase'
import { MallUtils } from '../../shell/common/mall-utils'
import { coinsIn } from '../../shell/common/rewards'

/** A mall item that an activity sells, with its price and rewards, and whether this player can still buy it. */
export interface Pack {
  id: number
  item: MallPrototype
  /** In premium coin. */
  price: number
  rewards: RewardRecord[]
  /** The sum of all coins among the rewards. */
  coins: number
  isSoldOut: boolean
}

/** Null for an item that the mall doesn't have. */
export function packOf(id: number): Pack | null {
  const item = mallItem(id)
  if (!item) return null
  const rewards = MallUtils.parseMallRewards(item)
  const coins = coinsIn(rewards)
  const [price] = item.getPrice(MallPriceType.ZB)
  return { id, item, price, rewards, coins, isSoldOut: !mallService()?.getPurchasableTimes(id)[0] }
}

/**
 * How often the player may still buy the item; 0 until the server has told the number. `timesLeft` could be higher than
 * 0 until then, even for a gift that was claimed long ago.
 */
export const knownTimesLeft = (id: number): number => (mallService()?.getMallDynData(id) ? timesLeft(id) : 0)

/** The coins of a pack in percent of what its price buys in the shop; not rounded. */
export const valueRate = ({ coins, price }: Pick<Pack, 'coins' | 'price'>): number =>
  price > 0 ? (coins * 100) / (COINS_FOR_ZB * price) : 0
