/*
 * Sells the one pack that was chosen when the window was created. News from the mall and a new day
 * only fill the window again, while `show` also logs that the offer was seen. After a purchase the
 * window closes, or, as a page of the activity centre, is shown and logged once more.
 */
import { UiText } from '../../platform/ui/text'
import { AppEvent } from '../../shell/common/app-event'
import { Trace } from '../../shell/report/trace'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import { NEW_DAY } from '../shared/days'
import { fillSinglePack } from '../shared/pack-card'
import { packOf, valueRate } from '../shared/packs'
import { SuperSaverHpBeanModule } from './super-saver-hp-bean-module'

export class SuperSaverHpBeanMainComp extends ActivityWindow {
  static readonly PACKS = activityPacks('actSuperSaverHpBean')
  static readonly MAIN_PACK = 'actSuperSaverHpBean'

  private readonly ui = this.parts({ txt_discount: UiText })
  /** The pack that is offered. It stays the same while the window is open. */
  private readonly chosen = SuperSaverHpBeanModule.getSuperSaverHpBean()

  protected override onUiLoad(): void {
    // A new day matters because the mall may reset its purchase counters at midnight, which can
    // make a sold-out pack available again.
    for (const news of [AppEvent.MallDynDataReady, NEW_DAY] as const) this.listen(news, this.fill)
    this.show()
  }

  private show(): void {
    this.fill()
    if (this.chosen) Trace.logPopupOnsaleGwealthGiftDialog(this.chosen.name, this.fromScene, this.roomId, this.roomName)
  }

  private fill(): void {
    const { chosen } = this
    // The order of the spreads matters: current data from the mall replace the rewards and
    // `isSoldOut` from the time of opening, but the configured price is put back last. If the mall
    // no longer has the item, `packOf` gives null and the earlier data stay.
    const pack = chosen && { ...chosen, ...packOf(chosen.id), price: chosen.price }
    fillSinglePack(this, pack, (mallId) => this.buy(mallId))
    if (pack) this.ui.txt_discount.text = `超值${Math.round(valueRate(pack))}%`
  }

  private async buy(mallId: number): Promise<void> {
    const order = { mallId, syncPkgFlag: true, label: '特价银蛋', rewardScene: '特价银蛋' }
    if (!(await this.buyPack({ ...order, onLate: () => this.closeWin() }))) return
    // A page stays open after the purchase. It may have been disposed while the purchase was
    // running, so it is shown again only if it is still alive.
    if (!this.createData.isPage) this.closeWin()
    else if (this.isAlive) this.show()
  }
}
