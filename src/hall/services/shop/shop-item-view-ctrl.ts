/*
 * Supplies `ShopViewCtrl` with mall items: the base asks `wares` for the list, `describe` for each
 * card and `buy` on a tap. `buy` pays for nothing itself. It looks up the item's template and
 * hands both to the `showDetail` listener, or tells the player which item id has no template.
 */
import { MallPriceType, type MallPrototype } from '../../../framework/services/mall-prototype'
import { toast } from '../../../framework/ui/tell'
import type { ItemPrototype } from '../../../net/lobby/model/prototypes'
import { AppAds } from '../../../shell/common/app-ads'
import { AppConfigMgr } from '../../../shell/common/app-config-mgr'
import { MallUtils } from '../../../shell/common/mall-utils'
import { countersOf, itemIdOf, templateOf } from './buy-goods'
import type { Goods } from './shop-list-item'
import { ShopViewCtrl } from './shop-view-ctrl'

export type DetailListener = (item: MallPrototype, template: ItemPrototype) => unknown

/** The tab with the mall items of one label. A tap on an item opens its details, where the player can buy it. */
export class ShopItemViewCtrl extends ShopViewCtrl<MallPrototype> {
  constructor(
    private readonly label: string,
    private readonly showDetail?: DetailListener,
  ) {
    super()
  }

  protected wares(): MallPrototype[] {
    // Items paid for by watching an ad are left out where ads aren't supported.
    return AppConfigMgr.instance
      .getShopMallItems(this.label)
      .filter(({ priceType }) => priceType !== MallPriceType.Advise || AppAds.isSupportAd())
  }

  protected describe(item: MallPrototype): Goods {
    const [, left, limit] = item.getPurchasableTimes(countersOf(item))
    const image = item.imagePath || MallUtils.parseMallRewards(item)[0]?.icon || ''
    return { name: item.displayName, image, price: item.getPrice(), limit: [left, limit] }
  }

  /**
   * The listener is awaited, so the base class ignores further taps until the details have opened.
   */
  protected async buy(item: MallPrototype): Promise<void> {
    const template = templateOf(item)
    if (template) await this.showDetail?.(item, template)
    else toast(`物品不存在，请配置物品ID：${itemIdOf(item)}`)
  }
}
