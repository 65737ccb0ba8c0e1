import { mySelf } from '../../../framework/managers/my-self'
import { roomCtrl } from '../../../framework/session/room-ctrl'
import { toast } from '../../../framework/ui/tell'
import { SIG_NAME as sig } from '../../../net/defs/sig-tag'
import type { GameUser } from '../../../net/room/model/game-user'
import { BasePlayer } from '../base-player'
import type { GameClient } from '../game-client'
import { GameRoomEvent as Evt } from '../game-client-interface'

type Handler = (client: GameClient, ...args: never[]) => void

const viewOf = (client: GameClient, user: GameUser) => client.getViewFromChair(user.getChairId())

function userCome(client: GameClient, user: GameUser): void {
  // If a player changes seats, the room only says that he has come to the new chair. His old chair is cleared here.
  for (const [chair, { dwID }] of client.playerList.entries())
    if (dwID === user.getId() && chair !== user.getChairId()) client.clearUserData(chair)
  client.updateGameUser(user, user.getChairId())
  if (!roomCtrl.autoMatch) client.dispatchEvent(Evt.GameUserCome, viewOf(client, user))
}

function userLeft(client: GameClient, user: GameUser): void {
  const chair = user.getLastChairId()
  if (client.getSelfPlayer(chair)?.dwID !== user.getId()) return
  const isMyself = user.getId() === mySelf.UID
  client.playerList[chair] = new BasePlayer()
  client.clearUserData(chair)
  if (!isMyself) {
    client.dispatchEvent(Evt.GameUserLeft, client.getViewFromChair(chair))
    return
  }
  // If the player leaves a private room before its first hand, the other players keep their seats, so their seats
  // aren't cleared.
  if (client.isBoxMode && client.getCurrentRound() === 0) return
  for (const other of client.playerList.keys()) client.clearUserData(other)
  for (const view of client.playerList.keys()) client.dispatchEvent(Evt.GameUserLeft, view)
}

function userReady(client: GameClient, user: GameUser): void {
  const player = client.getSelfPlayer(user.getChairId())
  if (!player) return
  player.chairData.bReady = user.inReady()
  client.dispatchEvent(Evt.GameUserReady, viewOf(client, user))
}

function userOffline(client: GameClient, user: GameUser): void {
  const player = client.getSelfPlayer(user.getChairId())
  if (!player) return
  player.chairData.bOffLine = user.isOffLine()
  // If the player has become ready at the same moment, the room sends no other signal for that. So `bReady` is set
  // here, too.
  player.chairData.bReady = user.inReady()
  client.dispatchEvent(Evt.GameUserOffLine, viewOf(client, user))
}

function userUpdate(client: GameClient, user: GameUser): void {
  client.updateGameUser(user, user.getChairId())
  client.dispatchEvent(Evt.GameUserUpdate, user)
}

/** `msg` is a type and a text, separated by ";". Only the type "0", a phrase, has a text that is shown. */
function userChat(client: GameClient, { sendUser, msg }: { sendUser?: GameUser; msg: string }): void {
  if (!sendUser) return
  const [type = '', phrase = ''] = msg.split(';')
  client.dispatchEvent(Evt.GameUserChat, { pos: viewOf(client, sendUser), msg: type === '0' ? phrase : '', type })
}

function standUpReq(client: GameClient, user: GameUser, text: string): void {
  client.openVote(user.getChairId())
  client.dispatchEvent(Evt.StandUpReq, text)
}

function standUpAns(client: GameClient, answer: number, user: GameUser): void {
  const player = client.getSelfPlayer(user.getChairId())
  if (player) player.chairData.standUpState = answer
  client.dispatchEvent(Evt.StandUpAns)
}

function seatExchangeAns(client: GameClient, isAccepted: boolean, answerChairId: number, reqChairId: number): void {
  const answering = client.getSelfPlayer(answerChairId)
  const asking = client.getSelfPlayer(reqChairId)
  if (!isAccepted || !answering || !asking) return
  answering.chairData.bReady = false
  asking.chairData.bReady = false
  if (answering.dwID) {
    const { toolInfo } = answering.chairData
    answering.chairData.toolInfo = asking.chairData.toolInfo
    asking.chairData.toolInfo = toolInfo
  }
  const isMyself = [answerChairId, reqChairId].includes(client.myChairId)
  if (isMyself && client.isBoxMode) toast('更换座位成功(5s内不得再次更换)')
  client.dispatchEvent(Evt.ChangeSeat, { isMyself, answerChairId, reqChairId })
}

function useItem(client: GameClient, result: number, user: GameUser, target: GameUser, propId: number, count = 1) {
  if (result !== 0) return
  const useViewId = viewOf(client, user)
  client.dispatchEvent(Evt.UseInteractiveItem, { useViewId, targetViewId: viewOf(client, target), propId, count })
}

/** The handlers of the room's signals about the table and its players. */
export const frameSignals: readonly (readonly [signal: number, handle: Handler])[] = [
  [
    sig.sigFrameInitComplete,
    (client) => {
      client.updatePlayers()
      client.isInitComplete = true
      client.dispatchEvent(Evt.GameInitFrameComplete)
    },
  ],
  [sig.sigUserCome, userCome],
  [sig.sigUserLeft, userLeft],
  [sig.sigUserReady, userReady],
  [sig.sigUserOffline, userOffline],
  [sig.sigUserReconnected, userOffline],
  [sig.sigUserUpdated, userUpdate],
  [sig.sigUserChat, userChat],
  [sig.sigKickedOutBySystem, (client, reason: number) => client.dispatchEvent(Evt.GameSystemLeft, reason)],
  [sig.sigStandUpReq, standUpReq],
  [sig.sigStandUpAns, standUpAns],
  [sig.sigSeatExchangeAns, seatExchangeAns],
  [sig.sigUseInteractiveItem2, useItem],
  [sig.sigUseConsumeInteractiveItem, useItem],
  // If the room deals a hand just as the player asks to stand up, he stays and plays. The room may answer all the same.
  [sig.sigSafeStandup, (client) => client.inPlay() || client.closeClient()],
]
