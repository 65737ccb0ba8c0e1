import type { MallPrototype } from '../../../framework/services/mall-prototype'
import { MallUtils } from '../../../shell/common/mall-utils'
import { buyMallItem } from '../../common/purchase'
import { SHOP_SCENES } from './buy-goods'
import { ShopItemViewCtrl } from './shop-item-view-ctrl'
import type { Goods } from './shop-list-item'

/**
 * The tab with the packs for a winning streak. A tap on a pack buys the pack without showing its details first. The
 * player is still asked before he pays with premium coin.
 */
export class ShopVitoryViewCtrl extends ShopItemViewCtrl {
  constructor() {
    super('victory')
  }

  protected override describe(item: MallPrototype): Goods {
    const bonus = (MallUtils.parseMallRewards(item)[0]?.itemNum ?? 0) - item.price
    const extra = bonus > 0 && item.price > 0 ? `加送${Math.round((bonus * 100) / item.price)}%` : ''
    return { ...super.describe(item), extra }
  }

  protected override async buy({ itemId }: MallPrototype): Promise<void> {
    await buyMallItem({ mallId: itemId, scenes: SHOP_SCENES, showRewards: { fromScene: '连胜' } })
  }
}
