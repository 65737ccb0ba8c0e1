import type { UiList } from '../../../platform/ui/list'
import { type Goods, ShopListItem } from './shop-list-item'

/** Fills the list of one tab with cards, and sells what they show, one at a time. */
export abstract class ShopViewCtrl<Ware = unknown> {
  private isBuying = false

  protected abstract wares(): Ware[]
  protected abstract describe(ware: Ware, all: Ware[]): Goods
  protected abstract buy(ware: Ware): unknown

  loadView(list: UiList): void {
    const wares = this.wares()
    list.fill(wares, (card, ware) => {
      if (!(card instanceof ShopListItem)) return
      card.show(this.describe(ware, wares))
      card.onBuyClicked(() => this.buyOnce(ware, list))
    })
  }

  private async buyOnce(ware: Ware, list: UiList): Promise<void> {
    if (this.isBuying) return
    this.isBuying = true
    try {
      await this.buy(ware)
    } finally {
      this.isBuying = false
    }
    if (!list.isDisposed) list.refresh()
  }
}
