import { getActivity } from '../../framework/services/activity-service'
import { UiButton } from '../../platform/ui/button'
import { Trace } from '../../shell/report/trace'
import { UrlJumper } from '../../shell/start/url-jumper'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import { bahongtaoUrl } from './eight-wilds-module'

const PAGE_NAME = '八红桃翻簇'
const SCENE = '八红桃引导'

/**
 * Invites the player to the game's variant "eight hearts". The button takes him to a table if he holds a wild card
 * item, otherwise to the window in which he can get one.
 */
export class EightWildsGuideMainComp extends ActivityWindow {
  static readonly PACKS = activityPacks('actEightWildsGuide')
  static readonly MAIN_PACK = 'actEightWildsGuide'

  private readonly ui = this.parts({ btn_toGame: UiButton })

  protected override onUiLoad(): void {
    this.ui.btn_toGame.onClick(this.go, this)
    Trace.logPopupGuideDialog(PAGE_NAME, this.fromScene, this.roomId, this.roomName)
  }

  private go(): void {
    Trace.logClickGuideButton(PAGE_NAME, this.fromScene, this.roomId, this.roomName)
    const wilds = getActivity('EightWilds')
    if (!wilds) UrlJumper.jump(bahongtaoUrl(SCENE))
    else if (!wilds.tryDirectEnter(SCENE)) wilds.show({ fromScene: SCENE })
    this.closeSilently()
  }
}
