/*
 * Runs a shop with a single category on the same `ShopTabs` as the hall's shop. `bindUi` creates
 * the tabs, which fill the card list at once, and each event in `SHOP_NEWS` fills it again.
 * Callers from outside can choose a tab or refresh the balances.
 */
import { FuiWinComp } from '../../../framework/ui/fui-win-comp'
import { UiButton } from '../../../platform/ui/button'
import { UiList } from '../../../platform/ui/list'
import { UrlJumper } from '../../../shell/start/url-jumper'
import { HallCurrencyComp } from '../../common/hall-currency-comp'
import { ShopDetailComp } from './shop-detail-comp'
import { ShopListItem } from './shop-list-item'
import { SHOP_NEWS, type ShopCategory, ShopTabs } from './shop-tabs'

/** The small shop that opens over the table. It sells only coins. */
export class ShopWinComp extends FuiWinComp {
  static readonly PACKS = ShopDetailComp.PACKS
  static readonly MAIN_PACK = 'shop'
  static readonly MAIN_NAME = 'ShopWinComp'
  static get COMP_LINKS() {
    return { 'ui://shop/ShopListItem': ShopListItem, 'ui://common/HallCurrencyComp': HallCurrencyComp }
  }
  static readonly SHOP_CATEGORY: readonly ShopCategory[] = [{ key: 'hpbean', title: '金币' }]

  private readonly ui = this.parts({
    btn_close: UiButton,
    listview_content: UiList,
    aristocrat_tip_comp: UiButton,
    comp_topinfo: HallCurrencyComp,
  })
  private tabs!: ShopTabs

  protected override bindUi(): void {
    const { btn_close, aristocrat_tip_comp, comp_topinfo } = this.ui
    // `ui` has no `listview_category`, so `ShopTabs` draws no row of tabs. The details listener is
    // left out too, because the `hpbean` tab has no use for it.
    this.tabs = new ShopTabs(ShopWinComp.SHOP_CATEGORY, this.ui)
    comp_topinfo.showOption({ showHappyBean: true, showZb: true, showHappyBeanAdd: false, showZbAdd: false })
    btn_close.onClick(() => this.closeWin())
    aristocrat_tip_comp.onClick(() => UrlJumper.jump('qzgame://goto_aristocrat?fromScene=小商城贵族特权'))
  }

  protected override registEvents(): void {
    for (const event of SHOP_NEWS) this.listen(event, () => this.tabs.refresh())
  }

  showShopType(key: string): void {
    // With only one category, a key other than `hpbean` changes nothing. The current cards stay.
    this.tabs.select(key)
  }

  refreshCurrency(): void {
    this.ui.comp_topinfo.refreshAll()
  }
}
