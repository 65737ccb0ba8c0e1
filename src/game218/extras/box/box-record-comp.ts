/*
 * Shows how a private room was set up and how its players stand. The window links two parts to
 * their layouts, and each part reads the current client by itself, so the window passes no data
 * on. The scores are filled in on loading and again after each hand, while the room's options are
 * read only once.
 */
import { roomCtrl } from '../../../framework/session/room-ctrl'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { FuiWinComp } from '../../../framework/ui/fui-win-comp'
import { UiButton } from '../../../platform/ui/button'
import { currentClient } from '../../client/current-client'
import { GameClientEvent } from '../../client/game-client-interface'
import { GameEvents } from '../../client/game-events'
import { VIEWS } from '../../client/global-def'
import { Utils } from '../../client/utils'
import { lengthText } from '../../table/table-texts'
import { BOX_PACKS } from './packs'

/** Lists the players with their scores in the last hand and in total. */
export class BoxRecordListComp extends FuiComp {
  protected override onUiLoad(): void {
    this.fillPlayerData()
    this.listen(GameClientEvent.GameEnd, this.fillPlayerData)
  }

  /**
   * Goes by the place on the screen, not by the chair. A place without a player gets blank texts,
   * so that nothing of someone who left stays visible.
   */
  fillPlayerData(): void {
    for (const view of VIEWS) {
      const player = currentClient()?.getPlayerWithPos(view)
      this.setText(`player${view}.userName`, player?.strName ?? '')
      // `??` replaces only a missing score, so a score of 0 is still shown.
      this.setText(`player${view}.lastScore`, player?.chairData.lastScore ?? '')
      this.setText(`player${view}.totalScore`, player?.chairData.totalScore ?? '')
      // A total of exactly 0 counts as "other", and so does an empty place.
      this.setPage(`player${view}.result`, player && player.chairData.totalScore > 0 ? 'won' : 'other')
    }
  }
}

/** Shows the number of the private room and the options with which it was created. */
export class BoxRoomInfoComp extends FuiComp {
  protected override onUiLoad(): void {
    const client = currentClient()
    // Without a client there are no options to show, and the texts stay as they are.
    if (!client) return
    const { playMode, promotionLevel } = client
    this.setText('txt_BoxId', roomCtrl.boxId)
    this.setText('txt_Round', lengthText(client))
    this.setText('txt_PlayMode', Utils.playModeName(playMode))
    this.setText('txt_level', `双上升${promotionLevel}`)
  }
}

/** The window with the options of a private room, and the players' scores so far. */
export class BoxRecordComp extends FuiWinComp {
  static PACKS = BOX_PACKS
  static MAIN_PACK = 'gBox'
  static MAIN_NAME = 'BoxRecordComp'
  static get COMP_LINKS() {
    return { 'ui://gBox/RecordComp': BoxRecordListComp, 'ui://gBox/BoxRoomInfoComp': BoxRoomInfoComp }
  }

  private readonly ui = this.parts({ 'frame.closeButton': UiButton })

  protected override registEvents(): void {
    this.ui['frame.closeButton'].onClick(this.closeWin, this)
    this.listen(GameEvents.ExitGameRoom, this.closeWin)
  }
}
