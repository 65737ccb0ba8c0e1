import { EVT } from '../../framework/core/evt'
import { roomCtrl } from '../../framework/session/room-ctrl'
import { RoomSession } from '../../framework/session/room-session'
import { mvc } from '../../net/core/mvc'
import { GameClientEvent } from './game-client-interface'
import { GameEndState, GameInstance } from './game-instance'
import { gameScreens } from './screens'

/** The game's connection to a room. */
export class Session218 extends RoomSession {
  protected override bindEvent(): void {
    mvc.on(EVT.BoxRoomDismissed, this.onBoxDismiss, this)
    gameScreens.VoiceMgr?.instance.init()
  }

  protected override onDestroy(): void {
    mvc.off(EVT.BoxRoomDismissed, this.onBoxDismiss, this)
    gameScreens.VoiceMgr?.instance.dispose()
  }

  /**
   * Called when the private room has been dissolved. The player leaves the room after he has seen the result of its
   * last hand.
   */
  private onBoxDismiss(): void {
    const game = GameInstance.instance
    game.boxDismissed = true
    if (game.gameEndState === GameEndState.Ending) return
    const end = game.boxDismissEndData
    game.boxDismissEndData = null
    if (end) mvc.send(GameClientEvent.GameEnd, { ...end, boxDismiss: true })
    else roomCtrl.exit()
  }
}
