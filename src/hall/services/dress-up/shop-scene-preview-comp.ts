/*
 * Shows one table scene at a time with its name and price, and lets the player move to its
 * neighbours in the shop's list. `showPreview` is the way in: it stores the item and its position,
 * which `leaf` and `buy` then use. `leaf` calls `showPreview` again for the neighbour, so the
 * buttons and the price follow each move.
 */
import type { MallPrototype } from '../../../framework/services/mall-prototype'
import { FuiComp } from '../../../framework/ui/fui-comp'
import type { ItemPrototype } from '../../../net/lobby/model/prototypes'
import { UiButton } from '../../../platform/ui/button'
import { UiObject } from '../../../platform/ui/object'
import { AppConfigMgr } from '../../../shell/common/app-config-mgr'
import { buyGoods, templateOf } from '../shop/buy-goods'
import { showPrice } from '../shop/price-button'
import { showScene } from './show-scene'

/**
 * The shop's preview, where the player leafs through the table scenes and buys one. The VIP page has a
 * `ScenePreviewComp` of its own.
 */
export class ScenePreviewComp extends FuiComp {
  private readonly ui = this.parts({ effect: UiObject, btn_buy: UiButton, btn_left: UiButton, btn_right: UiButton })
  private goods: MallPrototype[] = []
  private index = 0
  private good: MallPrototype | null = null

  protected override registEvents(): void {
    this.ui.btn_left.onClick(() => this.leaf(-1))
    this.ui.btn_right.onClick(() => this.leaf(1))
    this.ui.btn_buy.onClick(this.buy, this)
  }

  showPreview(good: MallPrototype, template: ItemPrototype): void {
    const { effect, btn_buy, btn_left, btn_right } = this.ui
    // The list is fetched on the first preview and kept for the later ones, unless it was empty.
    if (this.goods.length === 0) this.goods = AppConfigMgr.instance.getShopMallItems('scene')
    this.good = good
    // `findIndex` returns -1 for an item that isn't in the list. It then counts as the first one.
    this.index = Math.max(
      0,
      this.goods.findIndex(({ itemId }) => itemId === good.itemId),
    )
    // Not awaited, so the name and price appear before the scene has loaded. When the player leafs
    // quickly, `showScene` drops the scenes that arrive too late.
    showScene(effect, template.itemId, '[App-ScenePreviewComp]')

    this.setText('txt_name', good.displayName || template.name)
    showPrice(btn_buy, ...good.getPrice())
    btn_left.enabled = this.index > 0
    btn_right.enabled = this.index < this.goods.length - 1
  }

  /**
   * Beyond either end of the list `good` is undefined, and the preview stays as it is. The same
   * happens if the item has no template.
   */
  private leaf(by: number): void {
    const good = this.goods[this.index + by]
    const template = good && templateOf(good)
    if (template) this.showPreview(good, template)
  }

  private buy(): void {
    if (this.good) buyGoods(this.good, 1, '预览')
  }
}
