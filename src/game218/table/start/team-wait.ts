import { EUserTeamState } from '../../../framework/core/enums'
import { EVT } from '../../../framework/core/evt'
import { mySelf } from '../../../framework/managers/my-self'
import { roomCtrl } from '../../../framework/session/room-ctrl'
import { toast } from '../../../framework/ui/tell'
import { mvc } from '../../../net/core/mvc'
import type { TeamUser } from '../../../net/lobby/model/team'
import { currentClient } from '../../client/current-client'
import { GameClientEvent } from '../../client/game-client-interface'
import { GameEvents } from '../../client/game-events'
import { GameInstance } from '../../client/game-instance'
import { ETeamStatus } from '../../client/global-def'
import { isHandEnding } from './starting'

/** Shows that a table is being looked for. */
export interface MatchDisplay {
  readonly isMatching: boolean
  showMatching(): void
  /** In the place of the seconds. */
  say(words: string): void
  hide(): void
}

/** What the room answers when it is asked whether the team may play. */
const CHECK = { passed: 0, notReady: 4 }

export const MATE_GONE = '队友已离开牌桌'

export const mates = (): TeamUser[] =>
  [...(mySelf.team?.getTeamUserMap().values() ?? [])].filter((member) => member.getId() !== mySelf.UID)

/** Whether nobody would hear a wish to play on: the mate has left the team or the room, or has lost his line. */
export function isMateGone(): boolean {
  const room = currentClient()?.getRoomSession()?.getGameRoom()
  return mates().every((mate) => room && (room.findUser(mate.getId())?.isOffLine() ?? true))
}

/** A team gets its table once all of its members are in the room and ready. */
export class TeamWait {
  isWaiting = false
  private hasSentReady = false
  /** A teammate has asked to play on while the result was open. */
  private isInvited = false

  constructor(private readonly display: MatchDisplay) {
    mvc.on(GameEvents.TeamContinueStart, this.begin, this)
    mvc.on(EVT.TeamPlayContinue, this.onInvited, this)
    mvc.on(EVT.CheckInTeam, this.onChecked, this)
    mvc.on(EVT.TeamMemberStateChange, this.onMemberChanged, this)
    mvc.on(EVT.TeamCheckOver, this.end, this)
    mvc.on(EVT.TeamStateChange, this.onTeamChanged, this)
    mvc.on(EVT.TeamMemberQuit, this.onMemberQuit, this)
    mvc.on(EVT.TeamDismiss, this.onDismissed, this)
    mvc.on(GameClientEvent.GameStart, this.end, this)
  }

  dispose(): void {
    mvc.offAll(this)
  }

  begin(): void {
    if (this.isWaiting && this.display.isMatching) return
    this.wait()
    this.display.showMatching()
  }

  end(): void {
    this.isWaiting = false
  }

  /** The result has been closed. */
  resume(): void {
    if (this.isInvited) this.begin()
    this.isInvited = false
  }

  leave(): void {
    this.end()
    this.display.hide()
    GameInstance.instance.exit()
  }

  private get isUnderWay(): boolean {
    return this.isWaiting || this.display.isMatching
  }

  private wait(): void {
    this.isWaiting = true
    this.hasSentReady = false
  }

  private onInvited(): void {
    if (this.isWaiting) return
    if (isHandEnding()) {
      this.wait()
      this.isInvited = !this.display.isMatching
    } else this.begin()
  }

  private onChecked(code: number): void {
    if (!this.isWaiting) return
    if (code === CHECK.notReady) this.display.say('等待队友准备...')
    if (code !== CHECK.passed) return
    if (mySelf.isCaptain) this.display.say('等待队友就绪...')
    else if (!this.hasSentReady) {
      this.hasSentReady = true
      roomCtrl.checkTeamStatus(EUserTeamState.Ready)
    }
  }

  private onMemberChanged(): void {
    if (!this.isWaiting || !mySelf.isCaptain) return
    if (mates().some((mate) => mate.getTeamStatus() !== EUserTeamState.Ready)) return
    this.end()
    roomCtrl.checkTeamStatus(EUserTeamState.Ready)
  }

  private onTeamChanged(): void {
    if (mySelf.team?.getTeamStatus() !== ETeamStatus.PLAZA_TEAM_IN_SIT || !this.isUnderWay) return
    this.end()
    this.isInvited = false
    this.display.hide()
    GameInstance.instance.start()
  }

  private onMemberQuit(userId: number): void {
    this.isInvited = false
    if (!this.isUnderWay || userId === mySelf.UID) return
    toast(MATE_GONE)
    this.leave()
  }

  private onDismissed(): void {
    this.isInvited = false
    if (!this.isUnderWay) return
    this.end()
    this.display.hide()
    GameInstance.instance.exitTeam()
  }
}
