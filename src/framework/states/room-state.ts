/*
 * Runs while the player is in a room. Entering announces the game, reports how long the way in
 * took and activates the room's control. Afterwards, events about the lobby and the room decide
 * whether to reconnect, carry on or fall back to the hall.
 */
import { mvc } from '../../net/core/mvc'
import { clock } from '../../platform/base/clock'
import { CMD } from '../core/cmd'
import { GameStateCode } from '../core/enums'
import { EVT } from '../core/evt'
import { laterSingletons } from '../core/later-singletons'
import { traceEnterRoom } from '../core/trace'
import { roomCtrl } from '../session/room-ctrl'
import { toast } from '../ui/tell'
import { GameState } from './game-state'
import { loadModule } from './modules'
import type { PlazaParam } from './plaza-state'

export class RoomState extends GameState {
  override readonly holdsRoom = true

  protected override readonly commands = {
    // With `bInitPlazaScene: false` in `data`, the hall isn't opened again.
    [CMD.ExitRoom]: (data?: PlazaParam) => laterSingletons.logic.go('plaza', data),
  }

  protected override readonly events = {
    [EVT.PlazaInited]: () => {
      // Reconnects only if a room is still known and its connection is gone.
      if (roomCtrl.roomId && !roomCtrl.connect) roomCtrl.reconnect()
    },
    [EVT.RoomInited]: (isInited: boolean) => {
      if (isInited) return roomCtrl.active()
      toast('房间初始化失败')
      roomCtrl.reset()
      laterSingletons.logic.go('plaza')
    },
  }

  override get gameId(): number {
    return roomCtrl.gameId
  }

  override enter(): void {
    super.enter()
    const { gameId, gameName = '', roomId, type, name, enterScene, startEnterTime } = roomCtrl
    mvc.send(EVT.GameStateChange, { code: GameStateCode.Gaming, gameId })
    // From milliseconds to seconds: an entry begun 2500 ms ago is reported as 2.5.
    const seconds = (clock.now() - startEnterTime) / 1000
    traceEnterRoom(gameId, gameName, roomId, type, name, enterScene, seconds, true)
    // Load the hall now, so that it is ready when the player leaves the room.
    loadModule('plaza', { critical: false })
    roomCtrl.active()
  }
}
