/*
 * Offers a single gift pack for the player's last heavy loss and shows how many times the loss its
 * coins are worth. The offer is read from the module once, on load, and the buy button then works
 * with the pack's mall id. Disposal clears the module's loss, so the offer has to be read before
 * that.
 */
import { formatMoney } from '../../framework/core/texts'
import { inYuan } from '../../hall/common/price-text'
import { UiText } from '../../platform/ui/text'
import { Trace } from '../../shell/report/trace'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import { fillSinglePack } from '../shared/pack-card'
import { GreatRebateModule } from './great-rebate-module'

export class GreatRebateMainComp extends ActivityWindow {
  static readonly PACKS = activityPacks('actGreatRebate')
  static readonly MAIN_PACK = 'actGreatRebate'

  private readonly ui = this.parts({ text_losingnum: UiText, text_multiple: UiText })

  protected override onUiLoad(): void {
    const rebate = GreatRebateModule.getGiftInfo()
    // Runs before the check below, so the pack card is also told when there is no pack.
    fillSinglePack(this, rebate?.pack, (mallId) => this.buy(mallId))
    if (!rebate) return
    const { pack, loseScore } = rebate
    this.ui.text_losingnum.text = formatMoney(loseScore)
    // A pack of 250000 coins for a loss of 100000 shows 2.5.
    this.ui.text_multiple.text = `返利${(pack.coins / loseScore).toFixed(1)}倍`
    Trace.logPopupSuperRebatesGiftDialog(
      this.fromScene,
      `${inYuan(pack.price)}元`,
      this.roomId,
      this.roomName,
      loseScore,
    )
  }

  private async buy(mallId: number): Promise<void> {
    const order = { mallId, syncPkgFlag: true, label: '超值返利', rewardScene: '大额返利购买奖励' }
    // The window closes on a purchase that succeeds at once and also through `onLate`. Any other
    // result leaves it open, so the player can try again.
    if (await this.buyPack({ ...order, onLate: () => this.closeWin() })) this.closeWin()
  }

  /** Forgets the player's loss when the window closes. He gets only one offer for it, even if he doesn't buy. */
  protected override onDispose(): void {
    GreatRebateModule.clear()
  }
}
