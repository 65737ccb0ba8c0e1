import { formatMoney } from '../../framework/core/texts'
import { mySelf } from '../../framework/managers/my-self'
import { MallPriceType } from '../../framework/services/mall-prototype'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { askThen, toast } from '../../framework/ui/tell'
import { priceText } from '../../hall/common/price-text'
import { UiButton } from '../../platform/ui/button'
import { UiInput } from '../../platform/ui/input-field'
import type { PackOrder } from '../shared/activity-window'
import { packOf } from '../shared/packs'
import { EightWildsModule, getCfg, wildsScenes } from './eight-wilds-module'
import { cardCount, MOST_CARDS } from './offer'
import { WildCardWindow } from './wild-card-window'

/** Sells a pack of wild card items for premium coin, or any number of them for coins. */
export class BuyWildsComp extends WildCardWindow {
  static override readonly MAIN_NAME = 'buyWildsComp'

  private readonly ui = this.parts({
    btn_buyPkg: UiButton,
    btn_buy: UiButton,
    btn_cut: UiButton,
    btn_add: UiButton,
    btn_max: UiButton,
    input_txt: UiInput,
  })
  private count = 1

  protected override bindUi(): void {
    const { ui } = this
    ui.btn_cut.onClick(() => this.setCount(this.count - 1))
    ui.btn_add.onClick(() => this.setCount(this.count + 1))
    ui.btn_max.onClick(() => this.setCount(MOST_CARDS))
    ui.input_txt.on('changed', () => this.setCount(ui.input_txt.text))
    for (const event of ['focusOut', 'submit']) ui.input_txt.on(event, () => this.setCount(this.count))
    ui.btn_buyPkg.onClick(() => this.buy({ mallId: getCfg('pkgBuyMallId'), label: '红桃福卡-打包购买' }))
    ui.btn_buy.onClick(this.buyCount, this)
  }

  protected override onUiLoad(): void {
    const { btn_buyPkg } = this.ui
    const pack = packOf(getCfg('pkgBuyMallId'))
    const cards = pack?.rewards.find(({ itemId }) => itemId === getCfg('wildCardItemId'))
    btn_buyPkg.setText('txt_item_num', `x${cards?.itemNum ?? 0}`)
    btn_buyPkg.setText('price.tet_buygroup', `${priceText(pack?.price ?? 0)}打包`)
    btn_buyPkg.setText('txt_discount', `${getCfg('pkgDiscount')}折`)
    this.setCount(1)
  }

  protected override onMaskClick(): void {}

  private get price(): number {
    return this.count * EightWildsModule.getWildCardUnitPrice()
  }

  /**
   * Sets the number of wild cards. An empty field or a 0 counts as 1, but stays in the field until the player has
   * finished typing. Otherwise his next digit would come behind the 1.
   */
  private setCount(wish: number | string): void {
    this.count = cardCount(wish)
    if (Number(wish) > 0 || !this.ui.input_txt.focused) this.ui.input_txt.text = String(this.count)
    this.ui.btn_buy.setText('txt_price', formatMoney(this.price))
  }

  private buyCount(): void {
    const order = { mallId: getCfg('voItemMallId'), exchangeCount: this.count, priceType: MallPriceType.Hpbean }
    const left = mySelf.happybean - this.price
    if (left >= EightWildsModule.getRoomMinScore()) this.buy({ ...order, label: '红桃福卡-数量购买' })
    else if (left >= 0) toast('游戏中请保留足够的财富！')
    else askThen('当前金币不足，是否前往商城购买金币？', () => AppEmbedModule.instance.openShop('hpbean'))
  }

  private async buy(order: PackOrder): Promise<void> {
    // Called if the wild card items arrive after the purchase has ended. The player isn't taken to a table, but his
    // next hand uses one of the items.
    const onLate = () => {
      EightWildsModule.setPendingConsume()
      this.closeWin()
    }
    const bought = await this.buyPack({ ...order, syncPkgFlag: true, scenes: wildsScenes(order.label), onLate })
    if (bought) await this.playWith(bought)
  }
}
