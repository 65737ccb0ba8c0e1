import { mvc } from '../../net/core/mvc'
import { clock } from '../../platform/base/clock'
import { CMD } from '../core/cmd'
import { GameStateCode } from '../core/enums'
import { EVT } from '../core/evt'
import { late } from '../core/late'
import { traceEnterRoom } from '../core/trace'
import { toast } from '../ui/tell'
import { GameState } from './game-state'
import { loadModule } from './modules'

/** At the table. */
export class RoomState extends GameState {
  override readonly holdsRoom = true

  protected override readonly commands = { [CMD.ExitRoom]: (data?: unknown) => late.logic.go('plaza', data) }

  protected override readonly events = {
    [EVT.PlazaInited]: () => {
      if (late.roomCtrl.roomId && !late.roomCtrl.connect) late.roomCtrl.reconnect()
    },
    [EVT.RoomInited]: (isInited: boolean) => {
      if (isInited) return late.roomCtrl.active()
      toast('房间初始化失败')
      late.roomCtrl.reset()
      late.logic.go('plaza')
    },
  }

  override get gameId(): number {
    return late.roomCtrl.gameId
  }

  override enter(): void {
    super.enter()
    const { roomCtrl } = late
    const { gameId, gameName = '', roomId, type, name, enterScene, startEnterTime } = roomCtrl
    mvc.send(EVT.GameStateChange, { code: GameStateCode.Gaming, gameId })
    const seconds = (clock.now() - startEnterTime) / 1000
    traceEnterRoom(gameId, gameName, roomId, type, name, enterScene, seconds, true)
    // So that the hall is ready on the way back.
    loadModule('plaza', { critical: false })
    roomCtrl.active()
  }
}
