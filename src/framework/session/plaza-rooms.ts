import { mvc } from '../../net/core/mvc'
import type { GameBoxInfo } from '../../net/lobby/model/game-box-info'
import { theObjectMgr } from '../../net/lobby/model/object-mgr'
import type { PlazaSession } from '../../net/lobby/plaza-session'
import { BoxOptType, SIG } from '../core/define'
import { EVT } from '../core/evt'
import { late } from '../core/late'
import { toast } from '../ui/tell'
import type { Signals } from './lifetime'

/** Whether the player still sits in a game, and his private rooms. The room controller keeps what the lobby says. */
export function roomSignals(session: PlazaSession): Signals {
  /** The lobby named a room that only the game tree will tell about. */
  let awaitsTree = false

  const resolveLockedRoom = () => {
    const { roomCtrl } = late
    const room = theObjectMgr.getRoom(roomCtrl.roomId)
    if (room) {
      roomCtrl.gameId = room.getGameId()
      mvc.send(EVT.QueryInRoom)
    } else {
      roomCtrl.roomId = 0
      mvc.send(EVT.QueryInPlaza)
    }
  }

  const found = (gameId: number, boxId: number) => {
    // The answer to the join will name its room.
    Object.assign(late.roomCtrl, { gameId, boxId, box: true })
    mvc.send(EVT.QueryInRoom)
  }

  /** A late answer must not change the room that the player is entering or playing in. */
  const unlessInRoom =
    <Args extends never[]>(run: (...args: Args) => void) =>
    (...args: Args) => {
      if (!late.logic.holdsRoom) run(...args)
    }

  return {
    [SIG.sigUserWealthRoomLocked]: unlessInRoom((roomId: number) => {
      Object.assign(late.roomCtrl, { box: false, roomId })
      if (theObjectMgr.getRoom(roomId)) resolveLockedRoom()
      else awaitsTree = true
    }),

    [SIG.sigReceiveGameTree]() {
      if (!awaitsTree) return mvc.send(EVT.GetGameTree)
      awaitsTree = false
      unlessInRoom(resolveLockedRoom)()
    },

    [SIG.sigQueryGameBoxInfo]: unlessInRoom((boxId: number, box: GameBoxInfo) => {
      if (!boxId) return session.senQueryBox(0)
      late.roomCtrl.setBoxOpts(BoxOptType.Join, 0, '')
      found(box.getGameId(), boxId)
    }),

    [SIG.sigUserQueryBox]: unlessInRoom((code: number, boxId: number, _roomId: number, gameId: number) => {
      // -1 says that he sits in none. After any other failure there is no room to go to either.
      if (code === 0) found(gameId, boxId)
      else mvc.send(EVT.QueryInPlaza)
    }),

    [SIG.sigUserCreateBox]: unlessInRoom((code: number, boxId: number, roomId: number) => {
      const { roomCtrl } = late
      if (code === 0) {
        Object.assign(roomCtrl, { box: true, roomId, boxId })
        mvc.send(EVT.QBoxCreateSuc)
        return roomCtrl.forgetUnlessHeld()
      }
      roomCtrl.forgetUnlessHeld()
      toast('创建失败')
      mvc.send(EVT.QBoxCreateFail)
    }),

    [SIG.sigUserJoinBox]: unlessInRoom((code: number, roomId: number, gameId: number) => {
      const { roomCtrl } = late
      if (code === 0) {
        Object.assign(roomCtrl, { gameId, roomId })
        roomCtrl.setBoxOpts(BoxOptType.Join, 0, '')
        mvc.send(EVT.QBoxJoinSuc)
        return roomCtrl.forgetUnlessHeld()
      }
      // Who has given up waiting may have asked for another room since.
      if (late.plazaCtrl.isJoiningBox) {
        roomCtrl.forgetUnlessHeld()
        toast('房间号错误')
      }
      mvc.send(EVT.QBoxJoinFail, code)
    }),
  }
}
