import { roomCtrl } from '../../../framework/session/room-ctrl'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { UiButton } from '../../../platform/ui/button'
import { currentClient } from '../../client/current-client'
import { GameClientEvent, GameRoomEvent } from '../../client/game-client-interface'
import { GameEvents } from '../../client/game-events'
import { GameInstance } from '../../client/game-instance'
import { logClick } from '../../table/log-click'
import { TABLE_PACKS } from '../../table/packs'
import { isHandEnding, isHandRunning, tellResultSeen } from '../../table/start/starting'
import { lengthText } from '../../table/table-texts'
import { BoxShareHelper } from './box-share-helper'

const FULL = 4

/**
 * Milliseconds between the closing of a result and the appearance of the buttons. If the player plays on, the room
 * reports him ready within this time, and the buttons stay hidden. Without the delay, the buttons would flash up.
 */
const READY_TIME = 600

/** The buttons in a private room between two hands: to invite friends, and to get ready. */
export class BoxTableComp extends FuiComp {
  static PACKS = TABLE_PACKS
  static MAIN_PACK = 'gMain'
  static MAIN_NAME = 'BoxTableComp'

  private readonly ui = this.parts({ btn_start: UiButton, btn_invite: UiButton })

  protected override registEvents(): void {
    this.ui.btn_start.onClick(this.onStartClick, this)
    this.ui.btn_invite.onClick(this.onInviteClick, this)
    const { GameInitFrameComplete, ChangeSeat, GameUserReady, GameUserCome, GameUserLeft } = GameRoomEvent
    for (const event of [GameInitFrameComplete, ChangeSeat, GameUserReady, GameUserCome, GameUserLeft])
      this.listen(event, this.showButtons)
    for (const event of [GameClientEvent.GameStart, GameClientEvent.GameDisCard, GameClientEvent.GameEnd])
      this.listen(event, this.hide)
    this.listen(GameEvents.GameEndResultClose, () => this.scheduleOnce(READY_TIME, this.onResultClosed))
  }

  protected override onUiLoad(): void {
    this.showButtons()
  }

  onStartClick(): void {
    GameInstance.instance.ready()
    logClick('包厢开始')
  }

  onInviteClick(): void {
    const client = currentClient()
    if (client) BoxShareHelper.shareBoxInvite(roomCtrl.boxId, lengthText(client))
  }

  /**
   * Tells the room that the player has seen the result. Otherwise the room would show the result again after a lost
   * connection. If the final standings have replaced the result, the room is told only when the standings are closed.
   */
  private onResultClosed(): void {
    if (!isHandEnding()) tellResultSeen()
    this.showButtons()
  }

  private hide(): void {
    this.cancelAllSchedules()
    this.setPage('cState', 'hideAll')
  }

  private showButtons(): void {
    const client = currentClient()
    const isWaiting =
      client?.isInitComplete && client.isBoxMode && !isHandRunning() && !client.inPlay() && !isHandEnding()
    if (!isWaiting) this.setPage('cState', 'hideAll')
    else if (client.getPlayerCount() >= FULL) this.setPage('cState', client.inReady() ? 'hideAll' : 'onlystart')
    else this.setPage('cState', client.inReady() ? 'invite' : 'start')
  }
}
