/*
 * Shows the packs as cards in a list that two buttons turn page by page. The cards are filled from
 * `getGifts` on load, when the mall's data or the day changes, and after a purchase. The purchase
 * itself is left to `buy`, which does nothing until the window has set it.
 */
import { FuiComp } from '../../framework/ui/fui-comp'
import { priceText, worthText } from '../../hall/common/price-text'
import { UiButton } from '../../platform/ui/button'
import type { UiComponent } from '../../platform/ui/component'
import { UiList } from '../../platform/ui/list'
import { AppEvent } from '../../shell/common/app-event'
import { NEW_DAY } from '../shared/days'
import { valueRate } from '../shared/packs'
import { fillReward } from '../shared/reward-cell'
import { ComerWelfareModule, type Gift } from './comer-welfare-module'

const ON_A_PAGE = 3

export class ComerWelfareGiftComp extends FuiComp {
  /** Buys a pack. The window sets this function. */
  buy: (mallId: number) => Promise<unknown> = async () => {}

  private readonly ui = this.parts({ list: UiList, btn_left: UiButton, btn_right: UiButton })
  private page = 0

  protected override onUiLoad(): void {
    // With scrolling by hand turned off, the list moves only through `turnTo`, so `page` and the
    // arrows stay in step with it.
    this.ui.list.scroller.enabled = false
    this.ui.btn_left.onClick(() => this.turnTo(this.page - 1, true))
    this.ui.btn_right.onClick(() => this.turnTo(this.page + 1, true))
    for (const news of [AppEvent.MallDynDataReady, NEW_DAY] as const) this.listen(news, this.initUI)
    this.initUI()
  }

  private initUI(): void {
    const gifts = ComerWelfareModule.getGifts()
    this.ui.list.fill(gifts, (item, each) => this.fillCard(item, each))
    // Stays on the player's current page after a refill, and updates the arrows in case the number
    // of packs has changed.
    this.turnTo(this.page, false)
  }

  private turnTo(page: number, animated: boolean): void {
    const { list, btn_left, btn_right } = this.ui
    this.page = page
    list.scrollToPage(page, animated)
    btn_left.visible = page > 0
    // With 7 packs, the button is visible on page 0 (3 < 7) and page 1 (6 < 7), and hidden on page
    // 2 (9 > 7).
    btn_right.visible = (page + 1) * ON_A_PAGE < list.numItems
  }

  private fillCard(card: UiComponent, gift: Gift): void {
    const [first, ...extras] = gift.rewards
    const button = card.getChild<UiButton>('btn_buy')!
    fillReward(card, 'loader_big_icon', 'txt_big_count', first)
    // The cells hold the second and third rewards. A pack with two rewards shows cell 1 and hides
    // cell 2, whose reward is then undefined.
    for (const n of [1, 2]) {
      const cell = card.getChild<UiComponent>(`reward_${n}`)!
      cell.visible = n <= extras.length
      fillReward(cell, `loader_icon_${n}`, `txt_count_${n}`, extras[n - 1])
    }
    card.setPage('corner_type', Number(gift.tag === 2))
    card.setText('txt_corner_1', `超值${Math.floor(valueRate(gift))}%`)
    card.setText('txt_price', `价值${worthText(gift.coins)}`)
    button.title = gift.isSoldOut ? '已购买' : priceText(gift.price)
    button.enabled = !gift.isSoldOut
    button.setClick(async () => {
      await this.buy(gift.id)
      // The window may have been closed during the purchase, and then there are no cards left to
      // refill.
      if (this.isAlive) this.initUI()
    })
  }
}
