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

/** The panel on which the player waits. */
export interface WaitingPlayer {
  readonly standing: Standing
  hear(news: News): boolean
  /** In the place of the seconds. */
  say(words: string): void
}

/** What the room answers when it is asked whether the team may play. */
const CHECK = { passed: 0, notReady: 4 }

export const AWAITS_MATE = '等待队友就绪...'
export const MATE_GONE = '队友已离开牌桌'
/** Milliseconds for which a wish to play on waits for its answer. */
export const TEAM_CONTINUE_PAUSE = 5000

export const mates = (): TeamUser[] =>
  [...(mySelf.team?.getTeamUserMap().values() ?? [])].filter((member) => member.getId() !== mySelf.UID)

/** Whether nobody would hear a wish to play on: the mate has left the team or the room, or has lost his line. */
export function isMateGone(): boolean {
  const room = currentClient()?.getRoomSession()?.getGameRoom()
  return mates().every((mate) => room && (room.findUser(mate.getId())?.isOffLine() ?? true))
}

/** A team gets its table once all of its members are in the room and ready. */
export class TeamWait {
  /** His mate has asked him since he last said himself that he wants to play on. */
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

  /** A mate who still looks at his last result doesn't follow his captain here unless he is asked. */
  arrive(): void {
    this.gather()
    const { self } = roomCtrl
    const isAtResult = (mate: TeamUser) => self?.room?.findUser(mate.getId())?.inSit()
    if (mySelf.isCaptain && self?.inFree() && mates().some(isAtResult)) roomCtrl.continue()
  }

  leave(): void {
    if (this.player.hear('losesTeam')) GameInstance.instance.exit()
  }

  /** The others may have left the team while he was on his way, or he himself. */
  private gather(): void {
    this.begin()
    if (mates().length === 0) this.leaveWithoutMate()
  }

  /** Both want to go on, and his mate may have got ready before the player had agreed. */
  private join(): void {
    this.gather()
    this.onMemberChanged()
  }

  private onMateAsks(): void {
    this.isAsked = this.player.standing === 'playing'
  }

  /**
   * The last answer counts: after a refusal he may have asked again. If his mate has asked him since, that is the
   * question: he may have refused it, and this answer is to his older wish.
   */
  private onMateAnswered(agrees: boolean): void {
    if (!isHandEnding()) return
    if (!agrees || this.isAsked) this.giveUpWish()
    else if (this.player.standing === 'playing') this.join()
  }

  /** A mate who leads the team back to the room later must not find him ready: he may be away by then. */
  private giveUpWish(): void {
    this.hasGivenUp = true
    this.player.hear('isRefusedByMate')
    if (!mySelf.isCaptain) roomCtrl.checkTeamStatus(EUserTeamState.Unready)
  }

  private get isWaiting(): boolean {
    return this.player.standing === 'waiting'
  }

  private onChecked(code: number): void {
    // He has said too early that he is ready, and says so again when his mate is.
    if (code === CHECK.notReady) this.player.hear('isTooEarly')
    if (!this.isWaiting) return
    if (code === CHECK.notReady) this.player.say('等待队友准备...')
    if (code !== CHECK.passed) return
    if (mySelf.isCaptain) this.player.say(AWAITS_MATE)
    // At a result this may answer what his app has said about the last hand. There he gets ready when his mate agrees:
    // sooner, a mate who refuses and then asks himself would start a hand that the player has just given up.
    else if (!isHandEnding()) this.agree()
  }

  private onMemberChanged(): void {
    if (!this.isWaiting || !mySelf.isCaptain) return
    if (mates().every((mate) => mate.getTeamStatus() === EUserTeamState.Ready)) this.agree()
  }

  /** The room answers this too, so it is said once. */
  private agree(): void {
    this.player.hear('agreesWithTeam')
    roomCtrl.checkTeamStatus(EUserTeamState.Ready)
  }

  private onTeamChanged(): void {
    if (mySelf.team?.getTeamStatus() !== ETeamStatus.PLAZA_TEAM_IN_SIT) return
    if (this.player.hear('sitsDown')) GameInstance.instance.start()
    // The room has gone by what he wanted before. He may start the hand, but nobody does it for him.
    else if (this.hasGivenUp) this.player.hear('closesResult')
  }

  private onMemberQuit(userId: number): void {
    if (userId !== mySelf.UID) this.leaveWithoutMate()
  }

  private leaveWithoutMate(): void {
    if (!this.player.hear('losesTeam')) return
    // Who has no team any more has been told so.
    if (mySelf.inTeam) toast(MATE_GONE)
    GameInstance.instance.exit()
  }

  private onDismissed(): void {
    if (this.player.hear('losesTeam')) GameInstance.instance.exitTeam()
  }
}
