import { MallItemType, MallPriceType, type MallPrototype } from '../../../framework/services/mall-prototype'
import type { MallItemResData } from '../../../framework/services/mall-service'
import { AppEmbedModule, type RewardRecord } from '../../../framework/ui/app-embed-module'
import { gDef } from '../../../net/defs/g-def'
import { AppConfigMgr } from '../../../shell/common/app-config-mgr'
import { MallUtils } from '../../../shell/common/mall-utils'
import { coinsIn } from '../../../shell/common/rewards'
import { Utils } from '../../../shell/common/utils'
import { buyMallItem } from '../../common/purchase'
import { AristocratModule } from '../vip/aristocrat-module'
import { CURRENCY_SCENES, countersOf } from './buy-goods'
import { bonusText, packPicture } from './coin-packs'
import type { Goods } from './shop-list-item'
import { ShopViewCtrl } from './shop-view-ctrl'

const { GIVE_ITEM_TYPE_WEALTH, GIVE_ITEM_TYPE_HB } = gDef.GiveItemType

/** Whether the next purchase of the pack counts as the player's first one, which brings an extra gift. */
const isFirstCharge = (pack: MallPrototype) => pack.getDiscountTimes(countersOf(pack)) > 0

/** The shop's tab that sells packs of coins for premium coin. */
export class ShopCurrencyViewCtrl extends ShopViewCtrl<MallPrototype> {
  protected wares(): MallPrototype[] {
    return AppConfigMgr.instance.getShopMallItems('hpbean3')
  }

  protected describe(pack: MallPrototype, all: MallPrototype[]): Goods {
    const [, left, limit] = pack.getPurchasableTimes(countersOf(pack))
    return {
      name: pack.displayName,
      image: packPicture(pack.imagePath),
      price: pack.getPrice(MallPriceType.ZB),
      extra: bonusText(MallUtils.getMainRewardCount(pack), MallUtils.getRawRewardCount(pack), isFirstCharge(pack)),
      limit: [left, limit],
      aristocrat: AristocratModule.instance.getShopBeanAristocratInfo(),
      isRecommended: pack === all.find(isFirstCharge),
    }
  }

  protected async buy(pack: MallPrototype): Promise<void> {
    const vip = AristocratModule.instance
    const aristocrat_scheme_id = vip.getMyAristocratInfo()?.isFrozen ? undefined : vip.schemeId
    const describe = (rewards: RewardRecord[], coins?: number) => goldOf(pack, rewards, coins)
    const bought = await buyMallItem({ mallId: pack.itemId, aristocrat_scheme_id, scenes: CURRENCY_SCENES, describe })
    if (!bought) return
    MallUtils.clearMallRewardCache(pack.itemId)
    const { result, rewards } = bought
    const gold = result.rewards ?? goldOf(pack, rewards, undefined, result.mallItemResData)
    AppEmbedModule.instance.showReciveRewardsComp(gold, { fromScene: '商店货币' })
  }
}

/**
 * The rewards to show after the purchase of a coin pack: the coins for the price, the pack's extra coins, other
 * rewards, and the bonus for a VIP. The mall's `answer` tells how many coins the player got. Without an answer, `coins`
 * is used, the number by which his balance has grown. `rewards` is what the pack promised. This may be too much,
 * because the extra coins for a first purchase may be used up.
 */
function goldOf(item: MallPrototype, rewards: RewardRecord[], coins = 0, answer?: MallItemResData): RewardRecord[] {
  const type =
    item.givepkg[0]?.item_type ?? (item.itemType === MallItemType.Wealth ? GIVE_ITEM_TYPE_WEALTH : GIVE_ITEM_TYPE_HB)
  const promised = rewards.reduce((sum, { itemType, itemNum }) => sum + (itemType === type ? itemNum : 0), 0)
  // After a payment, or if the mall's answer was lost, there is no `answer`. The extra for a VIP is then calculated.
  const estimate = answer ? null : AristocratModule.instance.getShopBeanExtraReward(item)
  const forVip = estimate ? [estimate] : Utils.mGivePkgToRewards(answer?.aristocrat_extra_pkg_infos)
  const came = answer ? coinsIn(Utils.mGivePkgToRewards(answer.givepkg_items)) : coins - coinsIn(forVip)
  const price = MallUtils.getRawRewardCount(item)
  const total = came >= price ? came : promised
  const raw = Math.min(total, price)
  const extra = Utils.createReward(type, 0, total - raw)
  return [
    Utils.createReward(type, 0, raw),
    { ...extra, itemName: `加送${extra.itemName}` },
    ...rewards.filter(({ itemType }) => itemType !== type),
    ...forVip.map((reward) => ({ ...reward, itemName: `贵族加送${reward.itemName}` })),
  ].filter(({ itemNum }) => itemNum > 0)
}
