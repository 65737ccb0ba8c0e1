/*
 * Shows up to three packs for the minimum score with which the window was opened, and sells them.
 * The cards are filled once, when the window is attached, and a purchase closes the window, so
 * they are never drawn again here.
 */
import { formatMoney } from '../../framework/core/texts'
import { inYuan, priceText } from '../../hall/common/price-text'
import { UiComponent } from '../../platform/ui/component'
import { UiText } from '../../platform/ui/text'
import { Trace } from '../../shell/report/trace'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import { fillPackCard } from '../shared/pack-card'
import { AdmissionGiftWinModule } from './admission-gift-win-module'

const TEXTS = { refused: '请求失败', failed: '请求失败' }

export class AdmissionGiftWinMainComp extends ActivityWindow<{ minScore?: number }> {
  static readonly PACKS = activityPacks('actAdmissionGiftWin')
  static readonly MAIN_PACK = 'actAdmissionGiftWin'

  private readonly ui = this.parts({ txt_num: UiText, item_1: UiComponent, item_2: UiComponent, item_3: UiComponent })

  protected override onUiAttached(): void {
    const { minScore = 0 } = this.createData
    // There are only three cards, so further packs are left out.
    const packs = AdmissionGiftWinModule.getAdmissionGiftList(minScore).slice(0, 3)
    if (packs.length === 0) {
      this.closeWin()
      return
    }
    const { txt_num, item_1, item_2, item_3 } = this.ui
    // Two packs go on the second and third card, and a single pack on the second. The page
    // `itemCount` is set to the same number of packs.
    const cards = packs.length === 3 ? [item_1, item_2, item_3] : [item_2, item_3]
    txt_num.text = formatMoney(minScore)
    this.setPage('itemCount', String(packs.length))
    for (const [i, pack] of packs.entries()) {
      // The rate is counted from 100, so a discount of 20 is passed on as 120.
      fillPackCard(cards[i]!, { ...pack, rate: 100 + pack.discount, worth: priceText(pack.originPrice) })
      cards[i]!.getChild('btn_buy')!.onClick(() => this.buy(pack.id))
    }
    // The prices are logged as one text, such as "6+12" for two packs of 6 and 12 yuan.
    const prices = packs.map(({ price }) => inYuan(price)).join('+')
    Trace.logPopupEntranceGiftDialog(this.fromScene, prices, this.roomId, this.roomName)
  }

  private async buy(mallId: number): Promise<void> {
    const order = { mallId, syncPkgFlag: true, label: '入场礼包', rewardScene: '入场礼包', texts: TEXTS }
    // The window closes after a purchase, and also when `buyPack` calls `onLate`. If the purchase
    // fails, it stays open and the player can try again.
    if (await this.buyPack({ ...order, onLate: () => this.closeWin() })) this.closeWin()
  }
}
