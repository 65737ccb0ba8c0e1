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

/** Lists all that is to be had for nothing, and leads there. */
export class WelfareCenterActivity extends WindowActivity {
  protected readonly Window = WelfareCenterMainComp
  protected override readonly Entry = WelfareCenterEntry
  protected override readonly redTip = WelfareCenterModule.redTip
  /** A link doesn't tell where the player comes from: the last opening holds. */
  private fromScene = ''

  override preload(): void {
    logger.info('[App-WelfareCenter] 预加载')
    for (const news of WELFARE_NEWS) mvc.on(news, this.refreshRedTip, this)
    // A new day may bring other terms of relief, as when a VIP level that was lent ends.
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
