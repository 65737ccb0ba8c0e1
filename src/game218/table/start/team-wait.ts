import { EUserTeamState } from '../../../framework/core/enums'
import { EVT } from '../../../framework/core/evt'
import { timer } from '../../../framework/core/timer'
import { mySelf } from '../../../framework/managers/my-self'
import { roomCtrl } from '../../../framework/session/room-ctrl'
import { toast } from '../../../framework/ui/tell'
import { mvc } from '../../../net/core/mvc'
import type { TeamUser } from '../../../net/lobby/model/team'
import { GameEvents } from '../../client/game-events'
import { GameInstance } from '../../client/game-instance'
import { ETeamStatus } from '../../client/global-def'
import type { News, Standing } from './next-hand'
import { isHandEnding, isHandRunning } from './starting'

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
const MATE_GONE = '队友已离开牌桌'
/**
 * For how many seconds the mate may be away while the player waits for their next hand. `atResult` applies while the
 * result of the last hand is open.
 */
const PATIENCE = { atResult: 5, atTable: 8 }

export const mates = (): TeamUser[] =>
  [...(mySelf.team?.getTeamUserMap().values() ?? [])].filter((member) => member.getId() !== mySelf.UID)

/** Whether the mate is in the room, connected, and at the same table as the player. */
function isMateHere(): boolean {
  const { self } = roomCtrl
  return mates().some((mate) => {
    const user = self?.room?.findUser(mate.getId())
    return user && !user.isOffLine() && user.getTable() === self?.getTable()
  })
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
  /** For how many seconds the mate has been away since the last hand, while the player waited for the next one. */
  private secondsAway = 0
  private readonly watch = timer.setInterval(() => this.lookForMate(), this, 1000)

  constructor(private readonly player: WaitingPlayer) {
    mvc.on(GameEvents.TeamContinueStart, this.begin, this)
    mvc.on(GameEvents.TeamInviteAgreed, this.join, this)
    mvc.on(EVT.TeamPlayContinue, this.onMateAsks, this)
    mvc.on(EVT.TeamPlayContinueAnswer, this.onMateAnswered, this)
    mvc.on(EVT.CheckInTeam, this.onChecked, this)
    mvc.on(EVT.TeamMemberStateChange, this.onMemberChanged, this)
    mvc.on(EVT.TeamCheckOver, () => player.hear('agreesWithTeam'), this)
    mvc.on(EVT.TeamStateChange, this.onTeamChanged, this)
    mvc.on(EVT.TeamChooseRoomSuc, this.onCaptainStarts, this)
    for (const event of [EVT.TeamMemberQuit, EVT.TeamDismiss]) mvc.on(event, this.leaveWithoutMate, this)
  }

  dispose(): void {
    timer.clear(this.watch)
    mvc.offAll(this)
  }

  begin(): void {
    this.isAsked = false
    this.hasGivenUp = false
    this.player.hear('waitsForTeam')
    this.leaveWithoutMate()
  }

  /**
   * Called when the player enters the room or has reconnected to it. Does nothing during a hand. If he has no seat:
   * - Reports him ready after a lost connection. On his first entry, the app has already done so.
   * - If he is the captain and his mate still has the result of the last hand open, asks the mate to play on, because the
   *   mate wouldn't join him otherwise.
   */
  arrive(): void {
    const { self, reconnectEntry } = roomCtrl
    if (self?.inPlay()) return
    this.begin()
    if (!self?.inFree()) return
    if (reconnectEntry) roomCtrl.checkTeamStatus(EUserTeamState.Ready)
    const isAtResult = (mate: TeamUser) => self.room?.findUser(mate.getId())?.inSit()
    if (mySelf.isCaptain && mates().some(isAtResult)) roomCtrl.continue()
  }

  /** Leaves the room, unless the player is in a hand or only reads its result. He stays in his team. */
  leave(reason = ''): void {
    if (!this.player.hear('losesTeam')) return
    toast(reason)
    GameInstance.instance.exit()
  }

  /**
   * Called every second. The seconds in which the mate is away add up until the next hand, so that a mate who comes and
   * goes can't keep the player waiting for ever. Only a new start by the captain sets them back.
   */
  private lookForMate(): void {
    if (isHandRunning()) this.secondsAway = 0
    if (!mySelf.inTeam || !this.wantsHand || isMateHere()) return
    this.player.hear('waitsForTeam')
    this.secondsAway++
    if (this.secondsAway >= (isHandEnding() ? PATIENCE.atResult : PATIENCE.atTable)) this.leave(MATE_GONE)
  }

  /** Called when the captain starts again from the hall while the player waits here. The captain is on his way then. */
  private onCaptainStarts(): void {
    this.secondsAway = 0
  }

  /**
   * Whether the player has asked for a hand that hasn't begun. If not, he is playing, reads the result or is leaving, or
   * the panel offers him a button.
   */
  private get wantsHand(): boolean {
    const { standing } = this.player
    if (!roomCtrl.isBetweenHands || isHandRunning()) return false
    return !['offered', 'withdrawn', 'leaving'].includes(standing) && !(standing === 'playing' && isHandEnding())
  }

  /**
   * Called when both players want to play on. Checks at once whether the mate is ready, because no event comes for a
   * mate who was ready before.
   */
  private join(): void {
    this.begin()
    this.onMemberChanged()
  }

  private onMateAsks(): void {
    this.isAsked = this.player.standing === 'playing'
  }

  /**
   * Handles the mate's answer to the player's request to play on. The last answer counts, because the player may have
   * asked again before a refusal arrived. But if the mate himself has asked after the refusal (`isAsked`), the player
   * may have refused. So the team doesn't play on then, even if the mate agrees.
   *
   * Without an open result, the player has come back to the room to lead his mate to the next hand, and a refusal ends
   * his wait.
   */
  private onMateAnswered(agrees: boolean): void {
    if (!isHandEnding()) {
      if (!agrees) this.leave()
      return
    }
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
    // The player doesn't want to play on any more, but the room has seated his team because of his earlier request. So
    // he isn't made ready, but gets the start button.
    if (this.hasGivenUp) this.player.hear('closesResult')
    else {
      this.player.hear('sitsDown')
      GameInstance.instance.start()
    }
  }

  private leaveWithoutMate(): void {
    if (mates().length > 0) return
    // The player may sit at the table already, and be ready.
    if (this.wantsHand) this.player.hear('waitsForTeam')
    // If the player has no team any more, he was told of that when he lost it, and gets no second message. Only after a
    // reload he wasn't told, because the app didn't know of the team.
    this.leave(mySelf.inTeam ? MATE_GONE : '')
  }
}
