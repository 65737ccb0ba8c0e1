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
  /** Shows `words` in the place of the seconds that the search has taken. */
  say(words: string): void
}

/** The room's answers to the question whether the team may play. */
const CHECK = { passed: 0, notReady: 4 }

export const AWAITS_MATE = '等待队友就绪...'
export const MATE_GONE = '队友已离开牌桌'
/** Milliseconds for which the player waits for the mate's answer after he has asked to play on. */
export const TEAM_CONTINUE_PAUSE = 5000

export const mates = (): TeamUser[] =>
  [...(mySelf.team?.getTeamUserMap().values() ?? [])].filter((member) => member.getId() !== mySelf.UID)

/**
 * Whether it is useless to ask the mate to play on, because he has left the team or the room or has lost his
 * connection.
 */
export function isMateGone(): boolean {
  const room = currentClient()?.getRoomSession()?.getGameRoom()
  return mates().every((mate) => room && (room.findUser(mate.getId())?.isOffLine() ?? true))
}

/**
 * Gets the team together for its next hand. The room gives it a table when all its players are in the room and ready.
 */
export class TeamWait {
  /** Whether the mate has asked the player to play on since the player last asked himself. */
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
   * Called when the player enters the room. If he is the captain and his mate is still at the last result, asks the
   * mate to play on. Otherwise the mate wouldn't join him.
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

  /**
   * Begins to wait for the team. If nobody else is left in it, or the player himself has left it, he leaves the room.
   */
  private gather(): void {
    this.begin()
    if (mates().length === 0) this.leaveWithoutMate()
  }

  /** Called when both players want to play on. The mate may be ready already, and no event would report that again. */
  private join(): void {
    this.gather()
    this.onMemberChanged()
  }

  private onMateAsks(): void {
    this.isAsked = this.player.standing === 'playing'
  }

  /**
   * Handles the mate's answer to the player's request to play on. If the mate has asked the player since, the answer
   * belongs to the older request and counts as a refusal, because the player may have refused the mate meanwhile.
   */
  private onMateAnswered(agrees: boolean): void {
    if (!isHandEnding()) return
    if (!agrees || this.isAsked) this.giveUpWish()
    else if (this.player.standing === 'playing') this.join()
  }

  /**
   * Ends the player's wish to play on, and tells the room that he isn't ready. Otherwise the captain could start a hand
   * later, while the player is away.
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
    // The player was reported ready before his mate was. He is reported again when the mate is ready.
    if (code === CHECK.notReady) this.player.hear('isTooEarly')
    if (!this.isWaiting) return
    if (code === CHECK.notReady) this.player.say('等待队友准备...')
    if (code !== CHECK.passed) return
    if (mySelf.isCaptain) this.player.say(AWAITS_MATE)
    // While the result is open, this may be the answer to what the app has reported at the end of the hand. So the
    // player isn't reported ready before his mate agrees. Otherwise the mate could refuse, ask himself, and so start a
    // hand that the player has just given up.
    else if (!isHandEnding()) this.agree()
  }

  private onMemberChanged(): void {
    if (!this.isWaiting || !mySelf.isCaptain) return
    if (mates().every((mate) => mate.getTeamStatus() === EUserTeamState.Ready)) this.agree()
  }

  /**
   * Reports the player ready. `agreesWithTeam` comes first. Otherwise the room's answer to the report would cause
   * another report (`onChecked`).
   */
  private agree(): void {
    this.player.hear('agreesWithTeam')
    roomCtrl.checkTeamStatus(EUserTeamState.Ready)
  }

  private onTeamChanged(): void {
    if (mySelf.team?.getTeamStatus() !== ETeamStatus.PLAZA_TEAM_IN_SIT) return
    if (this.player.hear('sitsDown')) GameInstance.instance.start()
    // The room has seated the player because of his wish to play on, which he has given up since. So he can start the
    // hand, but isn't made ready for it.
    else if (this.hasGivenUp) this.player.hear('closesResult')
  }

  private onMemberQuit(userId: number): void {
    if (userId !== mySelf.UID) this.leaveWithoutMate()
  }

  private leaveWithoutMate(): void {
    if (!this.player.hear('losesTeam')) return
    // A player who has no team any more was told so before.
    if (mySelf.inTeam) toast(MATE_GONE)
    GameInstance.instance.exit()
  }

  private onDismissed(): void {
    if (this.player.hear('losesTeam')) GameInstance.instance.exitTeam()
  }
}
