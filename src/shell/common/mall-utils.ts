import { logger } from '../../framework/core/logger'
import { getService } from '../../framework/core/service-center'
import type { GiveItem } from '../../framework/services/give-items'
import { MallItemType, MallPriceType, type MallPrototype } from '../../framework/services/mall-prototype'
import type { PurchaseResult } from '../../framework/services/mall-service'
import type { RewardRecord } from '../../framework/ui/app-embed-module'
import { toast } from '../../framework/ui/tell'
import { gDef } from '../../net/defs/g-def'
import { givepkgToRewards } from './rewards'

const { GIVE_ITEM_TYPE_WEALTH, GIVE_ITEM_TYPE_HB, GIVE_ITEM_TYPE_ITEM } = gDef.GiveItemType

const PRICES: { [Type in MallPriceType]?: { text: string; image: string } } = {
  [MallPriceType.ZB]: { text: 'Z币', image: 'ui://common/img_zb' },
  [MallPriceType.Hpbean]: { text: '金币', image: 'ui://common/img_hpbean' },
  [MallPriceType.Wealth]: { text: '金蛋', image: 'ui://common/img_wealth' },
  [MallPriceType.Ticket]: { text: '', image: 'ui://common/img_ticket' },
}

/** For each type of mall item: the type of the reward that the item gives if it has no gift package. */
const GIVEN_TYPES: { [Type in MallItemType]?: number } = {
  [MallItemType.Wealth]: GIVE_ITEM_TYPE_WEALTH,
  [MallItemType.HB]: GIVE_ITEM_TYPE_HB,
  [MallItemType.Item]: GIVE_ITEM_TYPE_ITEM,
}

/** How many eggs (the currency `wealth`) the player gets for one premium coin. */
const WEALTH_FOR_ZB = 1000
/** How many coins the player gets for one egg. */
const HB_FOR_WEALTH = 20

function givenBy({ givepkg, itemType, itemParam1, itemParam2 }: MallPrototype): GiveItem[] {
  if (givepkg.length > 0) return givepkg
  const type = GIVEN_TYPES[itemType]
  return type === undefined ? [] : [{ item_type: type, item_param1: itemParam1, item_param2: itemParam2 }]
}

function hasDiscount(item: MallPrototype): boolean {
  const counters = getService('MallService')?.getMallDynData(item.itemId)
  return item.getDiscountTimes(counters) > 0
}

const normalRewards = new Map<number, RewardRecord[]>()
const discountRewards = new Map<number, RewardRecord[]>()

export const MallUtils = {
  getMallPrototypeBuilt(id: number): MallPrototype | null {
    const content = getService('AppContentService')
    if (!content || !id) return null
    const known = content.getMallPrototypeByItemId(id)
    if (known) return known
    // All parts of the mall were read together with the content, unless an error broke that off. So this usually finds
    // nothing new, and only counts the items for the log.
    const items = content.getMallInstances().flatMap((shelf) => content.getMallPrototypesByInstId(shelf.id))
    const found = content.getMallPrototypeByItemId(id)
    if (!found) {
      const count = new Set(items.map((item) => item.itemId)).size
      logger.warn(`[diagnosis][Mall] 商城项不存在 itemId=${id}`, count)
    }
    return found
  },

  getPriceTypeTxt: (type: MallPriceType): string => PRICES[type]?.text ?? '',
  getPriceTypeImg: (type: MallPriceType): string => PRICES[type]?.image ?? '',

  /**
   * Tells the player why a purchase has failed. Shows nothing if he declined the purchase himself, or if the payment
   * goes on outside the app.
   */
  toastPurchaseFailure({ success, declined, handedOver, cancelled, message }: PurchaseResult, text = '支付失败'): void {
    if (success || declined || handedOver) return
    if (cancelled) toast('支付取消')
    else toast(message || text, 4)
  },

  /** How many coins (or eggs, if the item gives eggs) the player would get for the item's price without any extra. */
  getRawRewardCount(item: MallPrototype): number {
    const [price] = item.getPrice(MallPriceType.ZB)
    const [gift] = item.givepkg
    const isHb = gift ? gift.item_type === GIVE_ITEM_TYPE_HB : item.itemType !== MallItemType.Wealth
    return price * WEALTH_FOR_ZB * (isHb ? HB_FOR_WEALTH : 1)
  },

  /**
   * The amount of the item's first reward, for example the number of coins. Includes what the item gives in addition
   * during a discount.
   */
  getMainRewardCount(item: MallPrototype): number {
    const [main] = givenBy(item)
    const isMoney = main?.item_type === GIVE_ITEM_TYPE_WEALTH || main?.item_type === GIVE_ITEM_TYPE_HB
    const count = (isMoney ? main?.item_param1 : main?.item_param2) ?? 0
    return count + (hasDiscount(item) ? (item.discountGivepkg?.[0]?.item_param1 ?? 0) : 0)
  },

  getMallExRewardCount: (item: MallPrototype): number =>
    MallUtils.getMainRewardCount(item) - MallUtils.getRawRewardCount(item),

  /** Without `merge` the result is a cached list that all callers share, so it must not be changed. */
  parseMallRewards(item: MallPrototype, options: { merge?: boolean; useDiscount?: boolean } = {}): RewardRecord[] {
    const withDiscount = options.useDiscount ?? hasDiscount(item)
    const cache = withDiscount ? discountRewards : normalRewards
    const rewards = cache.get(item.itemId) ?? MallUtils.calcRewardList(item, withDiscount)
    cache.set(item.itemId, rewards)
    return options.merge ? MallUtils.mergeRewards(rewards) : rewards
  },

  clearMallRewardCache(id: number): void {
    normalRewards.delete(id)
    discountRewards.delete(id)
  },

  calcRewardList: (item: MallPrototype, withDiscount = false): RewardRecord[] =>
    givepkgToRewards([...givenBy(item), ...((withDiscount && item.discountGivepkg) || [])]),

  /** Merges rewards that give the same item or currency into one reward with their total amount. */
  mergeRewards(rewards: readonly RewardRecord[]): RewardRecord[] {
    const merged = new Map<string, RewardRecord>()
    for (const reward of rewards) {
      const kind = `${reward.itemType}:${reward.itemId}`
      const known = merged.get(kind)
      if (known) known.itemNum += reward.itemNum
      else merged.set(kind, { ...reward })
    }
    return [...merged.values()]
  },
}
