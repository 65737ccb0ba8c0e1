import { EVT } from '../../framework/core/evt'
import { logger } from '../../framework/core/logger'
import { mySelf } from '../../framework/managers/my-self'
import { Lifetime } from '../../framework/session/lifetime'
import { plazaCtrl } from '../../framework/session/plaza-ctrl'
import { toast, withWaiting } from '../../framework/ui/tell'
import { mvc } from '../../net/core/mvc'
import { TOVI } from '../../sdk/core/service'
import { UIEvents } from '../../shell/common/ui-events'
import { hasConsent, keepConsent } from '../../shell/loading/consent'
import { EProtocolAgreeStatus } from '../../shell/loading/protocol-comp'
import { HallScene } from '../main/hall-scene'
import { MAIN_GAME_ID } from '../rooms/node-props'
import { ComplianceComp } from './compliance-comp'
import { wasGuided } from './hall-mini-guide-comp'
import { HallMiniMainComp } from './hall-mini-main-comp'

/** Milliseconds for which the hall waits for the lobby's answer when the player follows a friend's link into a team. */
const ANSWER_TIME = 8000

/**
 * Opens the hall in the mini-game build of this app. This build has no login page, so the hall asks the player to
 * accept the agreements. It also shows a new player the guide.
 */
export class HallMiniScene extends HallScene {
  protected override readonly Main = HallMiniMainComp
  protected override readonly teamNotice = null

  protected override checkFirstEntry(): void {
    if (hasConsent()) super.checkFirstEntry()
    else this.askConsent().catch((error) => logger.error('HallScene: 挂载 ComplianceComp 失败', error))
  }

  /**
   * Doesn't follow a friend's link until the player has accepted the agreements, because the link could take him into a
   * team and from there into a game.
   */
  protected override checkInvitation(): boolean {
    if (!hasConsent()) return false
    const teamId = TOVI.Service.instance().takeLaunchQuery('teamId')
    if (mySelf.inTeam) {
      if (teamId) plazaCtrl.staysInTeam(teamId)
      return false
    }
    if (!teamId) return super.checkInvitation()
    this.joinTeam(teamId)
    return true
  }

  protected override greet(): void {
    if (mySelf.inTeam) this.greetAfterTeam()
    else this.welcome()
  }

  private async joinTeam(teamId: string): Promise<void> {
    const life = new Lifetime()
    const answer = new Promise<boolean>((resolve) => {
      life.first({ [EVT.TeamAnswerJoin]: () => resolve(true), [EVT.TeamAnswerFail]: () => resolve(false) })
      life.after(ANSWER_TIME, () => {
        toast('加入队伍失败')
        resolve(false)
      })
    })
    plazaCtrl.answerTeamInvite(teamId, true)
    const hasJoined = await withWaiting(answer)
    life.end()
    if (!this.isValid) return
    if (hasJoined) this.greetAfterTeam()
    else this.greet()
  }

  /**
   * Greets the player only when he has left the team's page, because gifts and offers can lead into another game, away
   * from the waiting friend.
   */
  private greetAfterTeam(): void {
    mvc.once(UIEvents.RETURN_TO_HALL_FROM_TEAM_DONE, () => super.checkInvitation() || this.welcome(), this)
  }

  /**
   * Shows the guide to a player who needs it, and the usual gifts and popups to all others. If the guide is shown at a
   * first login, the player gets his gifts only when he opens a room list, because the gifts lead into a game.
   */
  private welcome(): void {
    if (!this.trySendPlazaGuide()) super.greet()
    else if (mySelf.firstLogin) mvc.once(UIEvents.SHOW_ROOM_MAIN, () => super.greet(), this)
  }

  /**
   * Starts the guide for a player who needs it, and returns whether the guide has started. The guide can't start if the
   * player has already left the hall's first page.
   */
  private trySendPlazaGuide(): boolean {
    if (wasGuided() || mySelf.findUserGameInfo(MAIN_GAME_ID)?.getPlayRounds()) return false
    mvc.send(UIEvents.PLAZA_GUIDE)
    return wasGuided()
  }

  private async askConsent(): Promise<void> {
    const dialog = await ComplianceComp.mountToRoot(false, { isModal: true, onlyOne: true })
    if (!this.isValid) return dialog.dispose()
    dialog.setAgreeCallback((answer) => {
      if (answer === EProtocolAgreeStatus.Refuse) return TOVI.Service.instance().exit()
      keepConsent(true)
      this.checkFirstEntry()
    })
  }
}
