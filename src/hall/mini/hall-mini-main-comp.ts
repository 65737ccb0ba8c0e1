import { EVT } from '../../framework/core/evt'
import { mySelf } from '../../framework/managers/my-self'
import { plazaCtrl } from '../../framework/session/plaza-ctrl'
import type { CompLinks } from '../../framework/ui/fui-extension-manager'
import { beginWait } from '../../framework/ui/waits'
import { mvc } from '../../net/core/mvc'
import { GoldBrickMigration } from '../../shell/common/gold-brick-migration'
import { ShareDataMgr } from '../../shell/common/share-data-mgr'
import { UIEvents } from '../../shell/common/ui-events'
import { Trace } from '../../shell/report/trace'
import { MenuSafeComp } from '../common/menu-safe-comp'
import { ENTRY_BTN_ID } from '../main/entries/game-entry-config'
import { HallMainComp, HallPage } from '../main/hall-main-comp'
import { FriendsComp } from './friends-comp'
import { HallMiniGameEntryComp } from './hall-mini-game-entry-comp'
import { HallMiniGuideComp } from './hall-mini-guide-comp'
import { HallMiniLeftComp } from './hall-mini-left-comp'
import { HallMiniTopComp } from './hall-mini-top-comp'
import { MINI_PACK } from './pack'
import { TeamComp, teamRoom } from './team-comp'

/**
 * When a captain leaves the team's page, he waits at most this many milliseconds for the lobby to dissolve his team.
 */
const DISMISS_TIME = 5000

/**
 * The hall in the mini-game build of this app. It has two additions: a page for the team of two, and a guide for new
 * players.
 */
export class HallMiniMainComp extends HallMainComp {
  static override readonly PACKS = [...HallMainComp.PACKS, MINI_PACK]
  static override readonly MAIN_PACK: string = 'miniHall'
  static override get COMP_LINKS(): CompLinks {
    return {
      ...HallMainComp.COMP_LINKS,
      'ui://miniHall/HallTopComp': HallMiniTopComp,
      'ui://miniHall/HallLeftComp': HallMiniLeftComp,
      'ui://miniHall/HallGameEntryComp': HallMiniGameEntryComp,
      'ui://miniHall/MenuSafeComp': MenuSafeComp,
      'ui://miniHall/TeamComp': TeamComp,
      'ui://miniHall/FriendsComp': FriendsComp,
      'ui://miniHall/GudieMain': HallMiniGuideComp,
    }
  }

  private readonly own = this.parts({
    comp_game_entry: HallMiniGameEntryComp,
    comp_team: TeamComp,
    comp_guide: HallMiniGuideComp,
  })
  /** The timer that runs while a captain waits for the lobby to dissolve his team; '' if he isn't waiting. */
  private dismissTimer = ''
  private endWait = () => {}
  private isCreatingTeam = false
  /** The id of the team that the player is leaving, until the lobby has taken him out of it; '' if there is none. */
  private leftTeam = ''

  protected override registEvents(): void {
    super.registEvents()
    this.listen(UIEvents.PLAZA_GUIDE, this.startGuide)
    this.listen(UIEvents.SHOW_TEAM, () => {
      this.showTeam()
      this.isCreatingTeam = !mySelf.inTeam
      if (this.isCreatingTeam) plazaCtrl.createTeam()
    })
    // A new login ends the wait for a new team, because the lobby doesn't answer requests from before the login.
    this.listen(EVT.PlazaInited, () => (this.isCreatingTeam = false))
    this.listen(EVT.TeamInfoUpdate, this.onTeamReported)
    this.listen(UIEvents.RETURN_FROM_TEAM, this.leaveTeam)
    this.listen(EVT.TeamCreateSuc, this.onTeamCreated)
    this.listen(EVT.TeamJoinSuc, this.onTeamJoined)
    this.listen(EVT.TeamAnswerJoin, this.onTeamJoined)
    this.listen(EVT.TeamDismiss, () => {
      this.leftTeam = ''
      if (this.dismissTimer) this.returnFromTeam()
    })
  }

  protected override onUiAttached(): void {
    super.onUiAttached()
    // Asks the lobby again which players of the team are ready. After the last hand the room has reported the mate as
    // "not ready", and the team's page would go on showing that.
    if (mySelf.inTeam) plazaCtrl.queryOwnTeam()
    GoldBrickMigration.run()
    this.preloadGame('[HallMiniMainComp]')
  }

  protected override turnTo(page: HallPage, gameId?: number): void {
    super.turnTo(page, gameId)
    this.own.comp_guide.hideGuide()
    this.own.comp_team.refresh()
  }

  protected override showHall(): void {
    if (mySelf.inTeam) this.showTeam()
    else this.showEntries()
  }

  private showEntries(): void {
    super.showHall()
    this.own.comp_game_entry.playEnterAnimation()
  }

  private startGuide(): void {
    const { comp_game_entry, comp_guide } = this.own
    const classic = comp_game_entry.findButtonByBtnId(ENTRY_BTN_ID.CLASSIC)
    if (this.page !== HallPage.Hall || !classic) return
    comp_game_entry.finishEnterAnimation()
    comp_guide.startGuide(classic)
  }

  private showTeam(): void {
    // Forgets the last room list, so that the hall opens the team's page after the team's game.
    ShareDataMgr.instance.lastRoomData = null
    this.turnTo(HallPage.Team)
  }

  /**
   * Opens the team's page when the lobby reports the player's team. After a reload in the browser, this report comes only
   * when the hall is already open. If the player has left this team, his request was lost with the connection, and is
   * repeated.
   */
  private onTeamReported(): void {
    const { team } = mySelf
    if (!team || this.isCreatingTeam) return
    if (team.getTeamId() === this.leftTeam) plazaCtrl.quitTeam()
    else this.showTeam()
  }

  private onTeamCreated(): void {
    this.isCreatingTeam = false
    // If the player has left the team's page before the lobby has created his team, he also leaves the team, so that he
    // isn't in a team without knowing it.
    if (this.page === HallPage.Team) reportTeamPage()
    else plazaCtrl.quitTeam()
  }

  private onTeamJoined(): void {
    if (!mySelf.isCaptain) reportTeamPage()
    this.showTeam()
  }

  private leaveTeam(): void {
    if (this.dismissTimer || this.page !== HallPage.Team) return
    this.leftTeam = mySelf.team?.getTeamId() ?? ''
    if (mySelf.inTeam) plazaCtrl.quitTeam()
    if (mySelf.isCaptain) {
      this.dismissTimer = this.scheduleOnce(DISMISS_TIME, this.returnFromTeam)
      this.endWait = beginWait({ text: '正在退出队伍...' })
    } else this.returnFromTeam()
  }

  private returnFromTeam(): void {
    this.cancelSchedule(this.dismissTimer)
    this.dismissTimer = ''
    this.endWait()
    this.showEntries()
    mvc.send(UIEvents.RETURN_TO_HALL_FROM_TEAM_DONE)
  }
}

const reportTeamPage = () => Trace.logEnter2v2Group(teamRoom()?.getId() ?? 0, '组队二级大厅', mySelf.isCaptain)
