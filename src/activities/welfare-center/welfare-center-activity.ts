import { logger } from '../../framework/core/logger'
import type { ActivityShowData } from '../../framework/services/activity-service'
import { PopupSceneType } from '../../framework/services/app-content-types'
import type { PopupScene } from '../../framework/services/popup-service'
import { mvc } from '../../net/core/mvc'
import { initRelief } from '../../shell/start/player-setup'
import { NEW_DAY } from '../shared/days'
import { entryOf } from '../shared/entry'
import { WindowActivity } from '../shared/window-activity'
import { WELFARE_NEWS, WelfareCenterMainComp } from './welfare-center-main-comp'
import { WelfareCenterModule } from './welfare-center-module'

export const WelfareCenterEntry = entryOf('WelfareCenter', '福利中心', 'ui://activities/welfareCenter_btn')

const POPUP_SCENES: Partial<Record<PopupScene, string>> = {
  [PopupSceneType.SignInPlaza]: '登录大厅',
  [PopupSceneType.BackPlaza]: '返回大厅',
}

/** The welfare centre lists all that the player can get for free, with a button for each. */
export class WelfareCenterActivity extends WindowActivity {
  protected readonly Window = WelfareCenterMainComp
  protected override readonly Entry = WelfareCenterEntry
  protected override readonly redTip = WelfareCenterModule.redTip
  /**
   * The place from which the player last opened the centre, for the analytics. A link to the centre names no place, so
   * the last value is used again.
   */
  private fromScene = ''

  override preload(): void {
    logger.info('[App-WelfareCenter] 预加载')
    for (const news of WELFARE_NEWS) mvc.on(news, this.refreshRedTip, this)
    // Loads the data about relief (free coins for players who have run out) again every day. The number of coins can
    // change, for example when a VIP level that was lent to the player ends.
    mvc.on(NEW_DAY, initRelief, this)
  }

  protected override refreshRedTip(): void {
    WelfareCenterModule.refreshRedTip()
  }

  override show({ fromScene = '' }: ActivityShowData = {}): void {
    this.fromScene = fromScene
    this.showWithInfoType('welfare')
  }

  async showWithInfoType(infoType?: string): Promise<void> {
    const window = await this.open(this.Window, { fromScene: this.fromScene })
    if (window?.isAlive) window.showInfoType(infoType)
  }

  override checkPopUp(): boolean {
    return WelfareCenterModule.hasAvailableWelfare()
  }

  override triggerPopup(scene: PopupScene): boolean {
    this.show({ fromScene: POPUP_SCENES[scene] })
    return true
  }
}
