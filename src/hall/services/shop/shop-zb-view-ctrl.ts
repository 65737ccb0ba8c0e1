/*
 * Turns the recharge packs of the app's config into cards with a price in cash, and passes a
 * tapped pack on to `buyRecharge`. `ShopViewCtrl` does the rest.
 */
import { MallPriceType } from '../../../framework/services/mall-prototype'
import { AppConfigMgr, type RechargeItem } from '../../../shell/common/app-config-mgr'
import { buyRecharge } from '../../common/purchase'
import { CURRENCY_SCENES } from './buy-goods'
import { packPicture } from './coin-packs'
import type { Goods } from './shop-list-item'
import { ShopViewCtrl } from './shop-view-ctrl'

/** The tab that sells premium coin for money. */
export class ShopZbViewCtrl extends ShopViewCtrl<RechargeItem> {
  protected wares(): RechargeItem[] {
    return AppConfigMgr.instance.getRecharges()
  }

  protected describe({ name, image, price }: RechargeItem): Goods {
    return { name, image: packPicture(image), price: [Number(price), MallPriceType.Cash] }
  }

  /**
   * The promise is returned so that the base class ignores further taps until the recharge has
   * ended.
   */
  protected buy(pack: RechargeItem): Promise<void> {
    return buyRecharge(pack, CURRENCY_SCENES, '商店ZB')
  }
}
