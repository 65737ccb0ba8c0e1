import { mySelf } from '../../framework/managers/my-self'
import { roomCtrl } from '../../framework/session/room-ctrl'
import { toast } from '../../framework/ui/tell'
import { mvc } from '../../net/core/mvc'
import { clock } from '../../platform/base/clock'
import { currentClient } from './current-client'
import { GameClientEvent, GameRoomEvent } from './game-client-interface'
import { GameShare } from './global-def'
import { gameScreens } from './screens'
import type { HandEnd } from './settlement'

const { INVALID_CHAIR_ID: NOBODY } = GameShare
/**
 * Values of `standUpState`, which is a player's answer in the vote on closing the room. `ASKED` means that the player
 * agrees. The player who has asked for the vote gets this value, too.
 */
const REFUSED = 1
const ASKED = 2

/**
 * If a hand begins within this many milliseconds after the player's request to close his room, the room has ignored the
 * request, because the hand was already dealt. The app then asks the other players for a vote on closing the room.
 */
const CROSSING_TIME = 6000

/**
 * The vote with which the players of a private room can close it before its last hand. The vote goes on even if a
 * player closes the window that shows it.
 */
export class BoxVote {
  private closedAt = Number.NEGATIVE_INFINITY

  constructor() {
    mvc.on(GameRoomEvent.StandUpReq, this.onAsked, this)
    mvc.on(GameRoomEvent.StandUpAns, this.onAnswered, this)
    mvc.on(GameClientEvent.GameStart, this.onHandStart, this)
    mvc.on(GameClientEvent.GameEnd, this.onHandEnd, this)
  }

  dispose(): void {
    mvc.offAll(this)
  }

  /**
   * Closes the room without a vote. Only the player who has created the room can do this, and only before the first
   * hand.
   */
  closeRoom(): void {
    this.closedAt = clock.now()
    roomCtrl.dismiss()
  }

  ask(): void {
    const client = currentClient()
    // If a vote is still going on, the player has only closed the window of the vote. Then `openVote` isn't called,
    // because it would delete the answers that the players have given so far.
    if (client?.standUpChair === NOBODY) client.openVote(client.myChairId)
    client?.sendStandUpReq(`玩家${mySelf.name}申请解散`)
    this.show('initiator')
  }

  private show(mode: 'initiator' | 'responder'): void {
    const window = gameScreens.BoxDissolveComp
    if (window && !window.isShowing) window.mountOrTell(false, { mode, isModal: true, onlyOne: true })
  }

  private onAsked(): void {
    if (currentClient()?.playerList.some(({ chairData }) => chairData.standUpState === ASKED)) this.show('responder')
  }

  private onAnswered(): void {
    const objector = currentClient()?.playerList.find(({ chairData }) => chairData.standUpState === REFUSED)
    if (objector) this.end(`玩家${objector.strName}不同意解散房间`)
  }

  /**
   * Asks the other players for a vote if the player has tried to close his room just before this hand began. The room
   * has ignored his request, because the hand was already dealt.
   */
  private onHandStart(): void {
    if (clock.now() - this.closedAt < CROSSING_TIME) this.ask()
  }

  private onHandEnd({ boxDismiss }: HandEnd): void {
    if (!boxDismiss) this.end('本局已结束，解散申请失效')
  }

  private end(words: string): void {
    const client = currentClient()
    if (!client || client.standUpChair === NOBODY) return
    client.standUpChair = NOBODY
    toast(words)
  }
}
