/*
 * Turns gifts from several sources into uniform reward records with an icon, a name and an amount.
 * The converters pass through `reward`, which takes the look from `lookOf`: currencies come from a
 * fixed table, items from the prototypes that the object manager holds at the time of the call.
 */
import { logger } from '../../framework/core/logger'
import type { GiveItem, GrantedItem } from '../../framework/services/give-items'
import type { RewardRecord } from '../../framework/ui/app-embed-module'
import { gDef } from '../../net/defs/g-def'
import { theObjectMgr } from '../../net/lobby/model/object-mgr'
import type { GivePackage } from '../../net/lobby/model/prototypes'

const {
  GIVE_ITEM_TYPE_WEALTH,
  GIVE_ITEM_TYPE_HB,
  GIVE_ITEM_TYPE_ITEM,
  GIVE_ITEM_TYPE_AWDTICKET,
  GIVE_ITEM_TYPE_RANDOM_HB,
} = gDef.GiveItemType

export const ICON_HPBEAN = 'ui://common/reward_hb'
export const ICON_WEALTH = 'ui://common/reward_wealth'
export const ICON_AWDTICKET = 'ui://common/reward_ticket'
export const ICON_ZB = 'ui://common/reward_zb'

type Look = Pick<RewardRecord, 'icon' | 'itemName'>

/**
 * An entry here also marks a type as a currency: its rewards get item id 0, and gift packages give
 * its amount in `item_param1`.
 */
const CURRENCIES: { readonly [type: number]: Look } = {
  [GIVE_ITEM_TYPE_HB]: { icon: ICON_HPBEAN, itemName: '金币' },
  [GIVE_ITEM_TYPE_RANDOM_HB]: { icon: ICON_HPBEAN, itemName: '金币' },
  [GIVE_ITEM_TYPE_WEALTH]: { icon: ICON_WEALTH, itemName: '金蛋' },
  [GIVE_ITEM_TYPE_AWDTICKET]: { icon: ICON_AWDTICKET, itemName: '奖券' },
}

/** The icon and name of a reward; null for a type that the app can't show. */
function lookOf(type: number, itemId: number): Look | null {
  if (type !== GIVE_ITEM_TYPE_ITEM) return CURRENCIES[type] ?? null
  // An id of 0 or less has no look, so callers can warn. A positive id without a prototype gets
  // empty strings instead, and no warning.
  if (itemId <= 0) return null
  const item = theObjectMgr.findItemPrototype(itemId)
  const raw = item && item.rawItemId > 0 ? theObjectMgr.findItemPrototype(item.rawItemId) : null
  // Icon and name fall back separately, and an empty string counts as missing: an item with its
  // own name but no picture keeps the name and takes the raw item's picture.
  return { icon: item?.imagePath || raw?.imagePath || '', itemName: item?.name || raw?.name || '' }
}

const reward = (itemType: number, itemId: number, itemNum: number): RewardRecord => ({
  itemId,
  itemType,
  itemNum,
  ...(lookOf(itemType, itemId) ?? { icon: '', itemName: '' }),
})

export function getRewardIconImg(type: number, itemId: number): string {
  const look = lookOf(type, itemId)
  if (!look) logger.warn('[App-Utils] 未识别的奖励图标类型', type, itemId)
  return look?.icon ?? ''
}

export function createReward(type: number, itemId: number, count: number): RewardRecord {
  if (!lookOf(type, itemId)) logger.warn('[App-Utils] 未识别的奖励类型', type, itemId)
  // The id is dropped for currencies, so that merging by type and id puts equal currencies
  // together. An unknown type is still returned, with an empty icon and name.
  return reward(type, CURRENCIES[type] ? 0 : itemId, count)
}

export const coinsReward = (count: number): RewardRecord => createReward(GIVE_ITEM_TYPE_HB, 0, count)

export const isCoins = ({ itemType }: RewardRecord): boolean => itemType === GIVE_ITEM_TYPE_HB

export const coinsIn = (rewards: readonly RewardRecord[]): number =>
  rewards.filter(isCoins).reduce((sum, { itemNum }) => sum + itemNum, 0)

export function givepkgToRewards(entries: readonly GiveItem[] | null | undefined): RewardRecord[] {
  // The count is used only if the parameter is null or undefined. An item with `item_param1` 7,
  // `item_param2` 0 and `item_count` 3 therefore gives 0 pieces of item 7. Entries of unknown type
  // are logged and left out.
  return (entries ?? []).flatMap(({ item_type: type = -1, item_param1, item_param2, item_count = 0 }) => {
    if (type === GIVE_ITEM_TYPE_ITEM) return reward(type, item_param1 ?? 0, item_param2 ?? item_count)
    if (CURRENCIES[type]) return reward(type, 0, item_param1 ?? item_count)
    logger.warn('[App-Utils] 未识别的礼包奖励类型', type)
    return []
  })
}

/**
 * Only renames fields for `givepkgToRewards`. For random coins the fourth parameter takes the
 * place of the count, so it matters only when `give_item_param1` is null or undefined.
 */
export function mGivePkgToRewards(items: readonly GrantedItem[] | null | undefined): RewardRecord[] {
  return givepkgToRewards(
    items?.map((item) => ({
      item_type: item.give_item_type,
      item_param1: item.give_item_param1,
      item_param2: item.give_item_param2,
      item_count: item.give_item_type === GIVE_ITEM_TYPE_RANDOM_HB ? item.give_item_param4 : item.give_item_count,
    })),
  )
}

/**
 * The rewards of a quest. For an item, `param1` is the item's id and `param2` the amount. For a currency, `param1` is
 * the amount.
 */
export const questGiveItemToRewards = (items: GivePackage['givePkgItem'] = []): RewardRecord[] =>
  items.map(({ giveItemType, param1, param2 }) =>
    param2 > 0 ? reward(giveItemType, param1, param2) : reward(giveItemType, 0, param1),
  )
