import { mySelf } from '../../framework/managers/my-self'
import { MallPriceType, type MallPrototype } from '../../framework/services/mall-prototype'
import type { RewardRecord } from '../../framework/ui/app-embed-module'
import { mallItem, mallService, timesLeft } from '../../hall/common/purchase'
import { gDef } from '../../net/defs/g-def'
import { MallUtils } from '../../shell/common/mall-utils'
import { createReward } from '../../shell/common/rewards'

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

/** What the shop gives for one premium coin. */
const COINS_FOR_ZB = 20000

/** The most that the player has paid at once, in yuan. */
export const MAX_PAY_LABEL = 'PT_USER_MAXPAY_YT_O'

export const isCoins = ({ itemType }: RewardRecord): boolean => itemType === gDef.GiveItemType.GIVE_ITEM_TYPE_HB

export const coinsReward = (count: number): RewardRecord => createReward(gDef.GiveItemType.GIVE_ITEM_TYPE_HB, 0, count)

/** Null for an item that the mall doesn't have. */
export function packOf(id: number): Pack | null {
  const item = mallItem(id)
  if (!item) return null
  const rewards = MallUtils.parseMallRewards(item)
  const coins = rewards.filter(isCoins).reduce((sum, { itemNum }) => sum + itemNum, 0)
  const [price] = item.getPrice(MallPriceType.ZB)
  return { id, item, price, rewards, coins, isSoldOut: !mallService()?.getPurchasableTimes(id)[0] }
}

/** As `timesLeft`, but 0 until the server has told: a gift that was taken long ago would seem to wait still. */
export const knownTimesLeft = (id: number): number => (mallService()?.getMallDynData(id) ? timesLeft(id) : 0)

/** What so many coins cost in the shop, in premium coin. */
export const worthOf = (coins: number): number => coins / COINS_FOR_ZB

/** The coins of a pack in percent of what its price buys in the shop; not rounded. */
export const valueRate = ({ coins, price }: Pick<Pack, 'coins' | 'price'>): number =>
  price > 0 ? (coins * 100) / (COINS_FOR_ZB * price) : 0

/** A label of the player as a number; null when he doesn't have it. */
export const labelValue = (name: string): number | null =>
  mySelf.tag[name] == null ? null : Number(mySelf.tag[name]) || 0
