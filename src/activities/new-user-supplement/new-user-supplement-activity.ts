import { USUAL_MIN_SCORE } from '../../framework/core/room-mode'
import type { PopupParams, PopupScene } from '../../framework/services/popup-service'
import { WindowActivity } from '../shared/window-activity'
import { NewUserSupplementMainComp } from './new-user-supplement-main-comp'
import { NewUserSupplementModule } from './new-user-supplement-module'
import { NewUserSupplementRegistComp } from './new-user-supplement-regist-comp'

/**
 * `show` welcomes a new player with the gifts of his first login. As a popup, the activity gives him coins for a room
 * that he can't afford.
 */
export class NewUserSupplementActivity extends WindowActivity {
  protected readonly Window = NewUserSupplementRegistComp

  override checkPopUp(_scene: PopupScene, { minScore = USUAL_MIN_SCORE }: PopupParams = {}): boolean {
    return NewUserSupplementModule.isPopupActive(minScore)
  }

  override triggerPopup(_scene: PopupScene, { fromScene, roomId }: PopupParams = {}): boolean {
    this.open(NewUserSupplementMainComp, { fromScene, roomId })
    return true
  }
}
