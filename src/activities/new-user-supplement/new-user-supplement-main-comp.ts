import { poll } from '../../framework/core/in-time'
import { mySelf } from '../../framework/managers/my-self'
import { MallPriceType } from '../../framework/services/mall-prototype'
import { logic } from '../../framework/states/logic'
import { countSeconds } from '../../framework/ui/count-seconds'
import { buyMallItem, CLAIM_TEXTS } from '../../hall/common/purchase'
import { UiButton } from '../../platform/ui/button'
import { UiText } from '../../platform/ui/text'
import { Trace } from '../../shell/report/trace'
import { UrlJumper } from '../../shell/start/url-jumper'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import { packOf } from '../shared/packs'
import { NewUserSupplementModule } from './new-user-supplement-module'

/**
 * The window that gives a new player coins. It claims the coins when it opens, and then takes the player into a game.
 */
export class NewUserSupplementMainComp extends ActivityWindow {
  static readonly PACKS = activityPacks('actNewUserSupplement')
  static readonly MAIN_PACK = 'actNewUserSupplement'
  static readonly TIME = 6

  private readonly ui = this.parts({ btn_ok: UiButton, 'card.txt_left_times': UiText })
  private claiming = Promise.resolve()

  protected override onUiLoad(): void {
    const { fromScene, roomId, roomName } = this
    const { itemId, mallId } = NewUserSupplementModule.getSupplementInfo()
    const { btn_ok } = this.ui
    this.ui['card.txt_left_times'].setVar('times', mySelf.getItemNum(itemId) - 1)
    this.setText('card.count', `${packOf(mallId)?.coins ?? 0}金币`)
    this.claiming = this.claim(mallId)

    const show = (left: number) => btn_ok.setText('title', `确定(${left}s)`)
    countSeconds(this, NewUserSupplementMainComp.TIME, show, () => this.goOn())
    btn_ok.onClick(() => {
      Trace.logClickNewSupplyBenefitsButton(fromScene, '新手补充福利', '收下奖励', roomId, roomName)
      this.goOn()
    })
    Trace.logPopupNewGiftDialog('大厅')
    Trace.logPopupNewSupplyBenefitsDialog(fromScene, roomId, roomName)
  }

  protected override onMaskClick(): void {}

  private async claim(mallId: number): Promise<void> {
    const scenes = { openScenes: this.fromScene, buyScenes: '新手补充银蛋' }
    const before = mySelf.happybean
    this.rewarded = !!(await buyMallItem({ mallId, priceType: MallPriceType.Item, scenes, texts: CLAIM_TEXTS }))
    // Waits for the new balance, because the lobby may send the balance only after the mall has answered.
    if (this.rewarded) await poll(() => mySelf.happybean > before, 20, 100)
  }

  /**
   * Takes the player into a game, but only when the coins have arrived. Without them the room would refuse him again.
   */
  private async goOn(): Promise<void> {
    this.cancelAllSchedules()
    this.ui.btn_ok.enabled = false
    await this.claiming
    if (!this.isAlive) return
    if (logic.gameRunning || !this.rewarded) return this.closeWin()
    this.closeSilently()
    UrlJumper.jump('qzgame://goto_game?gameid=main&fromScene=新手补充-收下奖励')
  }
}
