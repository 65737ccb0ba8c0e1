import { EUserTeamState } from '../../../framework/core/enums'
import { EVT } from '../../../framework/core/evt'
import { mySelf } from '../../../framework/managers/my-self'
import { roomCtrl } from '../../../framework/session/room-ctrl'
import { toast } from '../../../framework/ui/tell'
import { mvc } from '../../../net/core/mvc'
import type { TeamUser } from '../../../net/lobby/model/team'
import { currentClient } from '../../client/current-client'
import { GameRoomEvent } from '../../client/game-client-interface'
import { GameEvents } from '../../client/game-events'
import { GameInstance } from '../../client/game-instance'
import { ETeamStatus } from '../../client/global-def'
import type { News, Standing } from './next-hand'
import { isHandEnding } from './starting'

/** The start panel of the player, as far as `TeamWait` needs it. */
export interface WaitingPlayer {
  readonly standing: Standing
  hear(news: News): boolean
  /** Shows a text where the panel usually counts the seconds of the search. */
  say(words: string): void
}

/** The room's answers when the app has reported the player ready or not ready (`checkTeamStatus`). */
const CHECK = { passed: 0, notReady: 4 }

export const AWAITS_MATE = '等待队友就绪...'
export const MATE_GONE = '队友已离开牌桌'
/** Milliseconds for which a player who wants to play on waits for his mate's answer. */
export const TEAM_CONTINUE_PAUSE = 5000

export const mates = (): TeamUser[] =>
  [...(mySelf.team?.getTeamUserMap().values() ?? [])].filter((member) => member.getId() !== mySelf.UID)

/**
 * Whether it is useless to ask the mate to play on, because the mate has left the team or the room, or has lost his
 * connection.
 */
export function isMateGone(): boolean {
  const room = currentClient()?.getRoomSession()?.getGameRoom()
  return mates().every((mate) => room && (room.findUser(mate.getId())?.isOffLine() ?? true))
}

/**
 * Gets the team together for its next hand. The room gives the team a table when both players are in the room and
 * ready.
 */
export class TeamWait {
  /**
   * Whether the mate has asked the player to play on while the player himself wasn't waiting for the mate. False again
   * as soon as the player agrees or asks the mate himself.
   */
  private isAsked = false
  private hasGivenUp = false

  constructor(private readonly player: WaitingPlayer) {
    mvc.on(GameEvents.TeamContinueStart, this.begin, this)
    mvc.on(GameEvents.TeamInviteAgreed, this.join, this)
    mvc.on(EVT.TeamPlayContinue, this.onMateAsks, this)
    mvc.on(EVT.TeamPlayContinueAnswer, this.onMateAnswered, this)
    mvc.on(EVT.CheckInTeam, this.onChecked, this)
    mvc.on(EVT.TeamMemberStateChange, this.onMemberChanged, this)
    mvc.on(EVT.TeamCheckOver, () => player.hear('agreesWithTeam'), this)
    mvc.on(EVT.TeamStateChange, this.onTeamChanged, this)
    mvc.on(EVT.TeamMemberQuit, this.onMemberQuit, this)
    mvc.on(EVT.TeamDismiss, this.onDismissed, this)
    mvc.on(GameRoomEvent.GameUserLeft, () => mySelf.inTeam && !isHandEnding() && this.leave(), this)
  }

  dispose(): void {
    mvc.offAll(this)
  }

  begin(): void {
    this.isAsked = false
    this.hasGivenUp = false
    this.player.hear('waitsForTeam')
  }

  /**
   * Called when the player enters the room. If he is the captain and his mate still has the result of the last hand
   * open, asks the mate to play on, because the mate wouldn't join him otherwise.
   */
  arrive(): void {
    this.gather()
    const { self } = roomCtrl
    const isAtResult = (mate: TeamUser) => self?.room?.findUser(mate.getId())?.inSit()
    if (mySelf.isCaptain && self?.inFree() && mates().some(isAtResult)) roomCtrl.continue()
  }

  leave(): void {
    if (this.player.hear('losesTeam')) GameInstance.instance.exit()
  }

  /** Begins to wait for the team. If the player has no mate any more, he leaves the room. */
  private gather(): void {
    this.begin()
    if (mates().length === 0) this.leaveWithoutMate()
  }

  /**
   * Called when both players want to play on. Checks at once whether the mate is ready, because no event comes for a
   * mate who was ready before.
   */
  private join(): void {
    this.gather()
    this.onMemberChanged()
  }

  private onMateAsks(): void {
    this.isAsked = this.player.standing === 'playing'
  }

  /**
   * Handles the mate's answer to the player's request to play on. The last answer counts, because the player may have
   * asked again before a refusal arrived. But if the mate himself has asked after the refusal (`isAsked`), the player
   * may have refused. So the team doesn't play on then, even if the mate agrees.
   */
  private onMateAnswered(agrees: boolean): void {
    if (!isHandEnding()) return
    if (!agrees || this.isAsked) this.giveUpWish()
    else if (this.player.standing === 'playing') this.join()
  }

  /**
   * Called when the mate, or perhaps the player himself, doesn't want to play on. A player who isn't the captain is
   * reported not ready, because otherwise the captain could start a hand later, while the player is away.
   */
  private giveUpWish(): void {
    this.hasGivenUp = true
    this.player.hear('isRefusedByMate')
    if (!mySelf.isCaptain) roomCtrl.checkTeamStatus(EUserTeamState.Unready)
  }

  private get isWaiting(): boolean {
    return this.player.standing === 'waiting'
  }

  private onChecked(code: number): void {
    // `notReady` means that the player was reported ready before his mate. So the player waits, and is reported ready
    // again when the mate is ready.
    if (code === CHECK.notReady) this.player.hear('isTooEarly')
    if (!this.isWaiting) return
    if (code === CHECK.notReady) this.player.say('等待队友准备...')
    if (code !== CHECK.passed) return
    if (mySelf.isCaptain) this.player.say(AWAITS_MATE)
    // Reports the player ready, but not while the result of a hand is open. During that time, `passed` may be the
    // answer to the report "not ready", which the app sends at the end of each hand. If the player were reported ready
    // then, a mate who has refused to play on could still start a hand with him.
    else if (!isHandEnding()) this.agree()
  }

  private onMemberChanged(): void {
    if (!this.isWaiting || !mySelf.isCaptain) return
    if (mates().every((mate) => mate.getTeamStatus() === EUserTeamState.Ready)) this.agree()
  }

  /**
   * Reports the player ready. Before that, `agreesWithTeam` ends his standing 'waiting', because `onChecked` would call
   * this function again and again while he is 'waiting'.
   */
  private agree(): void {
    this.player.hear('agreesWithTeam')
    roomCtrl.checkTeamStatus(EUserTeamState.Ready)
  }

  private onTeamChanged(): void {
    if (mySelf.team?.getTeamStatus() !== ETeamStatus.PLAZA_TEAM_IN_SIT) return
    if (this.player.hear('sitsDown')) GameInstance.instance.start()
    // The player doesn't want to play on any more, but the room has seated his team because of his earlier request. So
    // he isn't made ready, but gets the start button.
    else if (this.hasGivenUp) this.player.hear('closesResult')
  }

  private onMemberQuit(userId: number): void {
    if (userId !== mySelf.UID) this.leaveWithoutMate()
  }

  private leaveWithoutMate(): void {
    if (!this.player.hear('losesTeam')) return
    // If the player has no team any more, he was told of that before, and gets no second message.
    if (mySelf.inTeam) toast(MATE_GONE)
    GameInstance.instance.exit()
  }

  private onDismissed(): void {
    if (this.player.hear('losesTeam')) GameInstance.instance.exitTeam()
  }
}
