import { mvc } from '../../net/core/mvc'
import type { GameBoxInfo } from '../../net/lobby/model/game-box-info'
import { theObjectMgr } from '../../net/lobby/model/object-mgr'
import type { PlazaSession } from '../../net/lobby/plaza-session'
import { BoxOptType, SIG } from '../core/define'
import { EVT } from '../core/evt'
import { laterSingletons } from '../core/later-singletons'
import { toast } from '../ui/tell'
import type { Signals } from './lifetime'

/**
 * Listeners for what the lobby says about rooms: whether the player is still in a game, and whether he can create or
 * join a private room. `roomCtrl` keeps the answers.
 */
export function roomSignals(session: PlazaSession): Signals {
  /**
   * Whether the app waits for the game tree (the list of all rooms). The lobby has then named the room in which the
   * player is, and the app must find that room in the tree.
   */
  let awaitsTree = false

  const resolveLockedRoom = () => {
    const { roomCtrl } = laterSingletons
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
    // `roomId` isn't known yet. The lobby sends the id when the player joins the private room.
    Object.assign(laterSingletons.roomCtrl, { gameId, boxId, box: true })
    mvc.send(EVT.QueryInRoom)
  }

  /**
   * Wraps a listener so that it ignores the lobby's answers while the player is entering a room or playing in one. Such
   * an answer would replace that room's data in `roomCtrl`.
   */
  const unlessInRoom =
    <Args extends never[]>(run: (...args: Args) => void) =>
    (...args: Args) => {
      if (!laterSingletons.logic.holdsRoom) run(...args)
    }

  return {
    [SIG.sigUserWealthRoomLocked]: unlessInRoom((roomId: number) => {
      Object.assign(laterSingletons.roomCtrl, { box: false, roomId })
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
      laterSingletons.roomCtrl.setBoxOpts(BoxOptType.Join, 0, '')
      found(box.getGameId(), boxId)
    }),

    [SIG.sigUserQueryBox]: unlessInRoom((code: number, boxId: number, _roomId: number, gameId: number) => {
      // With any other code, there is no private room to return to. The usual code is -1: the player isn't in a private
      // room.
      if (code === 0) found(gameId, boxId)
      else mvc.send(EVT.QueryInPlaza)
    }),

    [SIG.sigUserCreateBox]: unlessInRoom((code: number, boxId: number, roomId: number) => {
      const { roomCtrl } = laterSingletons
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
      const { roomCtrl } = laterSingletons
      if (code === 0) {
        Object.assign(roomCtrl, { gameId, roomId })
        roomCtrl.setBoxOpts(BoxOptType.Join, 0, '')
        mvc.send(EVT.QBoxJoinSuc)
        return roomCtrl.forgetUnlessHeld()
      }
      // Forget the room only while the player waits for this answer. After that, he may already have chosen another
      // room.
      if (laterSingletons.plazaCtrl.isJoiningBox) {
        roomCtrl.forgetUnlessHeld()
        toast('房间号错误')
      }
      mvc.send(EVT.QBoxJoinFail, code)
    }),
  }
}
