import { MallPriceType } from '../../../framework/services/mall-prototype'
import { AppEmbedModule } from '../../../framework/ui/app-embed-module'
import { AppConfigMgr, type RechargeItem } from '../../../shell/common/app-config-mgr'
import { ICON_ZB } from '../../../shell/common/rewards'
import { buyRecharge } from '../../common/purchase'
import { OWN_WISH } from './buy-goods'
import { packPicture } from './gold-packs'
import type { Goods } from './shop-list-item'
import { ShopViewCtrl } from './shop-view-ctrl'

/** Premium coin for money. */
export class ShopZbViewCtrl extends ShopViewCtrl<RechargeItem> {
  protected wares(): RechargeItem[] {
    return AppConfigMgr.instance.getRecharges()
  }

  protected describe({ name, image, price }: RechargeItem): Goods {
    return { name, image: packPicture(image), price: [Number(price), MallPriceType.Cash] }
  }

  protected async buy(pack: RechargeItem): Promise<void> {
    if (!(await buyRecharge(pack, OWN_WISH))) return
    const reward = { itemType: -1, itemId: 0, itemName: 'Z币', itemNum: pack.zbCount, icon: ICON_ZB }
    AppEmbedModule.instance.showReciveRewardsComp([reward], { fromScene: '商店ZB' })
  }
}
