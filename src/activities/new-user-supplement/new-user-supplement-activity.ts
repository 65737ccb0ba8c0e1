import { USUAL_MIN_SCORE } from '../../framework/core/room-mode'
import type { PopupParams, PopupScene } from '../../framework/services/popup-service'
import { WindowActivity } from '../shared/window-activity'
import { NewUserSupplementMainComp } from './new-user-supplement-main-comp'
import { NewUserSupplementModule } from './new-user-supplement-module'
import { NewUserSupplementRegistComp } from './new-user-supplement-regist-comp'

/**
 * Gives coins and gifts to new players. `show` opens the window with the gifts of a first login. The popup gives coins
 * to a player who has too few for a room.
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
