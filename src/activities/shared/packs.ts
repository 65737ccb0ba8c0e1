import { MallPriceType, type MallPrototype } from '../../framework/services/mall-prototype'
import type { RewardRecord } from '../../framework/ui/app-embed-module'
import { COINS_FOR_ZB } from '../../hall/common/price-text'
import { mallItem, mallService, timesLeft } from '../../hall/common/purchase'
import { MallUtils } from '../../shell/common/mall-utils'
import { coinsIn } from '../../shell/common/rewards'

/** An item of the mall as an offer shows it to this player, now. */
export interface Pack {
  id: number
  item: MallPrototype
  /** In premium coin. */
  price: number
  rewards: RewardRecord[]
  /** All the coins among them. */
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

/** As `timesLeft`, but 0 until the server has told: a gift that was taken long ago would seem to wait still. */
export const knownTimesLeft = (id: number): number => (mallService()?.getMallDynData(id) ? timesLeft(id) : 0)

/** The coins of a pack in percent of what its price buys in the shop; not rounded. */
export const valueRate = ({ coins, price }: Pick<Pack, 'coins' | 'price'>): number =>
  price > 0 ? (coins * 100) / (COINS_FOR_ZB * price) : 0
