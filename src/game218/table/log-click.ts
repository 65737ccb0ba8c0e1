import { roomCtrl } from '../../framework/session/room-ctrl'
import { currentClient } from '../client/current-client'
import { TraceGame } from '../client/trace-game'

/** Reports a press on a button of the table. */
export const logClick = (button: string): void =>
  TraceGame.logClickGameButton(roomCtrl.roomId, currentClient()?.getRoomName() ?? '', '游戏内', button)
