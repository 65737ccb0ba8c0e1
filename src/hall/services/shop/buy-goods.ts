import { MallPriceType, type MallPrototype } from '../../../framework/services/mall-prototype'
import { theObjectMgr } from '../../../net/lobby/model/object-mgr'
import type { ItemPrototype } from '../../../net/lobby/model/prototypes'
import { MallUtils } from '../../../shell/common/mall-utils'
import { type Bought, buyMallItem, mallService, type Order } from '../../common/purchase'
import { claimByVideo } from '../../common/rewarded-video'

export const SHOP_SCENES = { openScenes: '商城', buyScenes: '商城' }
/**
 * Names for the analytics when the player buys a currency in the shop of his own accord, and not because he lacks it
 * for another purchase.
 */
export const CURRENCY_SCENES = { ...SHOP_SCENES, rechargeJumpReason: '主动发起' }

export const countersOf = (item: MallPrototype) => mallService()?.getMallDynData(item.itemId)

export const itemIdOf = (item: MallPrototype): number => MallUtils.parseMallRewards(item)[0]?.itemId ?? 0

/** The data of what a mall item sells: name, picture, description and so on. Null if the app doesn't know it. */
export const templateOf = (item: MallPrototype): ItemPrototype | null =>
  theObjectMgr.findItemPrototype(itemIdOf(item)) ?? null

/** Buys a mall item at its main price. If the price is a video, the player watches it first. */
export function buyGoods(item: MallPrototype, exchangeCount: number, fromScene: string): Promise<Bought | null> {
  const { itemId: mallId, priceType } = item
  const order: Order = { mallId, priceType, exchangeCount, scenes: SHOP_SCENES, showRewards: { fromScene } }
  // If the item is sold out, the player sees no video. `buyMallItem` tells him why.
  const [canBuy] = item.getPurchasableTimes(countersOf(item))
  if (priceType === MallPriceType.Advise && canBuy) return claimByVideo({ ...order, adScene: '商城' })
  return buyMallItem({ ...order, texts: { refused: '购买失败' } })
}
