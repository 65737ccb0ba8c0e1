/*
 * Joins the tabs, the currency bar, the VIP hints and the previews of the full-size shop. `bindUi`
 * creates a `ShopTabs`, which fills the card list, and the other methods rely on it. Taps on a tab
 * and callers from outside both go through `showShopType`, while events and size changes refill
 * the current tab. An item tapped in a tab comes back through `showDetail`, which either switches
 * to the scene preview inside the shop or mounts `ShopDetailComp` over it.
 */
import type { MallPrototype } from '../../../framework/services/mall-prototype'
import { FuiComp } from '../../../framework/ui/fui-comp'
import type { ItemPrototype } from '../../../net/lobby/model/prototypes'
import { UiButton } from '../../../platform/ui/button'
import { UiList } from '../../../platform/ui/list'
import { tellFailedToOpen } from '../../../shell/common/screens'
import { UrlJumper } from '../../../shell/start/url-jumper'
import { HallCurrencyComp } from '../../common/hall-currency-comp'
import { ScenePreviewComp } from '../dress-up/shop-scene-preview-comp'
import { AristocratModule, MAX_LEVEL } from '../vip/aristocrat-module'
import { ShopAristocratComp } from './shop-aristocrat-comp'
import { ShopDetailComp } from './shop-detail-comp'
import { ShopListItem } from './shop-list-item'
import { SHOP_NEWS, type ShopCategory, ShopTabs } from './shop-tabs'

/** The hall's shop. Over the table, the smaller `ShopWinComp` opens instead. */
export class ShopMainComp extends FuiComp {
  static readonly PACKS = ShopDetailComp.PACKS
  static readonly MAIN_PACK = 'shop'
  static readonly MAIN_NAME = 'Main'
  static get COMP_LINKS() {
    return {
      'ui://shop/ShopListItem': ShopListItem,
      'ui://shop/ScenePreviewComp': ScenePreviewComp,
      'ui://shop/AristocratComp': ShopAristocratComp,
      'ui://common/HallCurrencyComp': HallCurrencyComp,
    }
  }
  /**
   * `ShopTabs` selects the first entry as soon as it is created, so the order here decides which
   * tab the shop opens with.
   */
  static readonly SHOP_CATEGGORY: readonly ShopCategory[] = [
    { key: 'hpbean', title: '金币' },
    { key: 'zb', title: 'Z币' },
    { key: 'zbitem', title: '物品' },
  ]

  private readonly ui = this.parts({
    btn_back: UiButton,
    listview_category: UiList,
    listview_content: UiList,
    comp_scenepreview: ScenePreviewComp,
    aristocrat_comp: ShopAristocratComp,
    aristocrat_tip_comp: UiButton,
    comp_topinfo: HallCurrencyComp,
  })
  private tabs!: ShopTabs

  protected override bindUi(): void {
    const { btn_back, listview_category, aristocrat_comp, aristocrat_tip_comp } = this.ui
    const categories = ShopMainComp.SHOP_CATEGGORY
    this.tabs = new ShopTabs(categories, this.ui, (item, template) => this.showDetail(item, template))
    // `ShopTabs` adds one tab for each category in the same order, so the index in the list is
    // also the index in `categories`.
    listview_category.on('itemClick', () => this.showShopType(categories[listview_category.selectedIndex]!.key))
    btn_back.onClick(() => this.goBack())
    for (const way of [aristocrat_comp, aristocrat_tip_comp])
      way.onClick(() => UrlJumper.jump('qzgame://goto_aristocrat?fromScene=商城贵族特权'))
    // This has to follow the creation of `tabs`, because the hint depends on the key of the chosen
    // tab.
    this.showVipTip()
  }

  protected override registEvents(): void {
    for (const event of SHOP_NEWS) this.listen(event, this.refresh)
  }

  /** Fills the list again, because it has the width of the window only now. */
  protected override onUiAttached(): void {
    this.tabs.refresh()
  }

  protected override onWinSizeChanged(): void {
    // The number of columns follows from the list's width: 900 gives 3 columns of 300, but 800
    // gives 2 columns of 400.
    this.tabs.refresh()
  }

  showShopType(key: string): void {
    // An unknown key leaves everything as it is, even an open scene preview.
    if (!this.tabs.select(key)) return
    this.setPage('cPreview', 0)
    this.showVipTip()
  }

  refreshCurrency(): void {
    this.ui.comp_topinfo.refreshAll()
  }

  private refresh(): void {
    this.tabs.refresh()
    this.showVipTip()
  }

  private showVipTip(): void {
    const { key } = this.tabs
    const vip = AristocratModule.instance
    const info = vip.getMyAristocratInfo()
    // `showNextLevel` is called only under these conditions. At `MAX_LEVEL` there would be no next
    // level to show.
    const canRise = key === 'zb' && info && info.level < MAX_LEVEL && !vip.isLent(info)
    this.setPage('c_tip', key === 'hpbean' ? 'privileges' : canRise ? 'next_level' : 'none')
    if (canRise) this.ui.aristocrat_comp.showNextLevel(info)
  }

  private async showDetail(item: MallPrototype, template: ItemPrototype): Promise<void> {
    // Scenes are previewed inside the shop. Other items get the window, and the tab's key goes
    // with them, because the window lets the player choose a number only for `zbitem`.
    if (item.taxonomy?.includes('scene')) {
      this.setPage('cPreview', 1)
      this.ui.comp_scenepreview.showPreview(item, template)
      return
    }
    try {
      const detail = await ShopDetailComp.mountToRoot(false, { isModal: true, onlyOne: true })
      detail.showDetail(item, template, this.tabs.key)
    } catch (error) {
      tellFailedToOpen('ShopDetailComp', error, 'ShopMainComp:')
    }
  }

  private goBack(): void {
    // With a preview open, the back button only returns to the cards. The next tap closes the
    // shop.
    if (this.ui.comp_scenepreview.visible) this.setPage('cPreview', 0)
    else this.dispose()
  }
}
