import type { UiList } from '../../../platform/ui/list'
import { type Goods, ShopListItem } from './shop-list-item'

/** The least width of a column of cards. */
const COLUMN = 282

/** Base of the shop's tabs: fills the list with a card for each ware. Taps during a purchase are ignored. */
export abstract class ShopViewCtrl<Ware = unknown> {
  private isBuying = false

  protected abstract wares(): Ware[]
  protected abstract describe(ware: Ware, all: Ware[]): Goods
  protected abstract buy(ware: Ware): unknown

  loadView(list: UiList): void {
    const wares = this.wares()
    const columns = Math.floor(list.width / COLUMN)
    list.fill(wares, (card, ware) => {
      if (!(card instanceof ShopListItem)) return
      card.width = list.width / columns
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
