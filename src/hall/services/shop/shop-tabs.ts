import { EVT } from '../../../framework/core/evt'
import type { UiList } from '../../../platform/ui/list'
import { AppEvent } from '../../../shell/common/app-event'
import { ShopCurrencyViewCtrl } from './shop-currency-view-ctrl'
import { type DetailListener, ShopItemViewCtrl } from './shop-item-view-ctrl'
import type { ShopViewCtrl } from './shop-view-ctrl'
import { ShopVitoryViewCtrl } from './shop-vitory-view-ctrl'
import { ShopZbViewCtrl } from './shop-zb-view-ctrl'

export interface ShopCategory {
  key: string
  title: string
}

/** The events after which the shop is filled anew, because limits and bonuses may have changed. */
export const SHOP_NEWS = [
  EVT.PlazaInited,
  EVT.MallExchangeSuc,
  AppEvent.MallDynDataReady,
  EVT.UpdatePlazaUser,
  EVT.UpdateAristocratInfo,
] as const

function controllerOf(key: string, showDetail?: DetailListener): ShopViewCtrl {
  if (key === 'hpbean' || key === 'wealth') return new ShopCurrencyViewCtrl()
  if (key === 'zb') return new ShopZbViewCtrl()
  return key === 'victory' ? new ShopVitoryViewCtrl() : new ShopItemViewCtrl(key, showDetail)
}

/** The tabs of a shop, and the cards of the chosen tab. */
export class ShopTabs {
  /** The key of the chosen tab. */
  key = ''
  private readonly controllers: ShopViewCtrl[]

  constructor(
    private readonly categories: readonly ShopCategory[],
    private readonly lists: { listview_category?: UiList; listview_content: UiList },
    showDetail?: DetailListener,
  ) {
    this.controllers = categories.map(({ key }) => controllerOf(key, showDetail))
    const tabs = lists.listview_category
    if (tabs) for (const { title } of categories) tabs.addItem().title = title
    this.select(categories[0]?.key ?? '')
  }

  /** Shows the tab with this key. Returns false, and changes nothing, if there is no such tab. */
  select(key: string): boolean {
    const { listview_category: tabs, listview_content: content } = this.lists
    const index = this.categories.findIndex((category) => category.key === key)
    if (index < 0) return false
    if (tabs) tabs.selectedIndex = index
    this.controllers[index]!.loadView(content)
    if (key !== this.key) content.scrollToTop()
    this.key = key
    return true
  }

  refresh(): void {
    this.select(this.key)
  }
}
