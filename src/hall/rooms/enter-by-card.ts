import { AppConstant } from '../../framework/core/define'
import { mySelf } from '../../framework/managers/my-self'
import { EnterAction, EnterScene, makeEnterType, Trace } from '../../shell/report/trace'
import { roomModeOf } from './node-props'
import { ceilingOf, countsCoins, reachableCurrency, roomCurrency } from './purse'
import type { RoomCard, RoomListRequest } from './room-list'
import { roomMgr } from './room-mgr'
import { offerBank, offerHigherRoom, offerSupplement } from './ways-on'
import { passesWildCardGate } from './wild-card-gate'

/**
 * Takes the player into the room that he has tapped in the room list. If his balance is too low or too high for the
 * room, offers him more coins, the bank or a higher room instead.
 */
export function enterByCard({ node, room }: RoomCard, request: RoomListRequest): void {
  if (!passesWildCardGate('二级大厅房间入口', node)) return
  const { gameId, roomNode, fromScene } = request
  const minScore = room.getMinScore()
  const currency = roomCurrency(mySelf, room)

  if (reachableCurrency(mySelf, room) < minScore)
    offerSupplement({ roomMode: roomModeOf(node), minScore, fromScene: '二级房间点击房间入口', roomId: room.getId() })
  else if (currency <= ceilingOf(room)) {
    const enterType = makeEnterType(fromScene || EnterScene.SecondRoom, EnterAction.ClickRoom)
    Trace.logEnterGame(enterType, gameId, roomNode?.getName())
    roomMgr.queryEnterRoom(node, { fromScene: '二级大厅房间' })
  } else if (countsCoins(room) && currency > AppConstant.MAX_ROOM_SCORE) offerBank(1)
  else offerHigherRoom(2, () => roomMgr.startHigher(node.getParent(), gameId))
}
