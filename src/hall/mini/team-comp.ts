/*
 * Draws the team's page from the state in `mySelf` and turns clicks into requests to `plazaCtrl`.
 * The click handlers don't redraw anything themselves: the answers arrive as events, and `refresh`
 * then draws the whole page again. Before a game starts, the members and the room's limits go
 * through `startRefusal`, and the room is chosen only if there is no refusal. Leaving the page is
 * a message sent through `mvc`, whether the player goes by himself or the team is dismissed.
 */
import { EVT } from '../../framework/core/evt'
import { substrWith } from '../../framework/core/helpers'
import { formatMoney, formatMoneyShort } from '../../framework/core/texts'
import { avatarCacheManager } from '../../framework/managers/avatar-cache-manager'
import { mySelf } from '../../framework/managers/my-self'
import { plazaCtrl } from '../../framework/session/plaza-ctrl'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { FuiComp } from '../../framework/ui/fui-comp'
import { askThen, toast } from '../../framework/ui/tell'
import { mvc } from '../../net/core/mvc'
import type { RoomInfo } from '../../net/lobby/model/room-info'
import { TeamUser } from '../../net/lobby/model/team'
import { UiButton } from '../../platform/ui/button'
import { UiComponent } from '../../platform/ui/component'
import { escapeMarkup } from '../../platform/ui/markup'
import { UiText } from '../../platform/ui/text'
import { UIEvents } from '../../shell/common/ui-events'
import { EnterAction, EnterScene, makeEnterType, Trace } from '../../shell/report/trace'
import { headUrl } from '../common/head-url'
import { GameTreeHelper } from '../rooms/game-tree-helper'
import { getRawRoomInfo, MAIN_GAME_ID, PlayMethod } from '../rooms/node-props'
import { ceilingOf, countsCoins } from '../rooms/purse'
import { FriendsComp } from './friends-comp'
import { shareInvitation } from './team-invitation'
import { fitNickname, isReady, startRefusal } from './team-rules'

/**
 * Each of these events can change something that `refresh` reads, such as the members or, with the
 * game tree, the team's room. If the page is to show more state, the event that reports its change
 * belongs here, or the page keeps the old value.
 */
const CHANGES = [
  EVT.TeamInfoUpdate,
  EVT.TeamCreateSuc,
  EVT.TeamMemberUpdate,
  EVT.TeamMemberQuit,
  EVT.TeamMemberStateChange,
  EVT.SetPlayerAvatar,
  EVT.GetGameTree,
] as const

const leave = () => mvc.send(UIEvents.RETURN_FROM_TEAM)

/**
 * The result can be null, and both callers rely on this: `refresh` then shows texts without an
 * amount, and `start` passes null limits to `startRefusal`.
 */
export const teamRoom = (): RoomInfo | null =>
  getRawRoomInfo(GameTreeHelper.findNodeByPlayMethod(MAIN_GAME_ID, PlayMethod.Team))

/** The team's members, ordered by id. Without a team there is only the player, who isn't ready. */
function members(): TeamUser[] {
  // The order by id keeps the players in the same slots at every redraw while the members stay the
  // same, whoever is captain. With the ids 12 and 7, player 7 is in `comp_Member0`. The values are
  // copied into a new array, so sorting leaves the team's map as it is.
  const { team, UID, name: nickname, faceId, customFaceId: customFace, happybean: happyBean } = mySelf
  if (team) return [...team.getTeamUserMap().values()].sort((a, b) => a.getId() - b.getId())
  return [Object.assign(new TeamUser(UID), { nickname, faceId, customFace, happyBean })]
}

/** The team's page. Two players come together here, and the captain starts their game. */
export class TeamComp extends FuiComp {
  private readonly ui = this.parts({
    comp_Member0: UiComponent,
    comp_Member1: UiComponent,
    comp_Friends: FriendsComp,
    'comp_Friends.btn_copy': UiButton,
    btn_Start: UiButton,
    btn_return: UiButton,
    btn_rule: UiButton,
    text_teammatetips: UiText,
  })

  protected override bindUi(): void {
    const { ui } = this
    ui.comp_Member0.onClick(() => mySelf.inTeam || plazaCtrl.createTeam())
    for (const button of [ui.comp_Member1.getChild('btn_invite'), ui['comp_Friends.btn_copy']])
      button?.onClick(() => this.invite())
    ui.btn_Start.onClick(() => this.start())
    ui.btn_rule.onClick(() => AppEmbedModule.instance.showRuleByMode(Number(PlayMethod.Team), MAIN_GAME_ID))
    ui.btn_return.onClick(() => {
      // The captain is asked first, because his leaving breaks up the team for his mate too.
      // Another player leaves at once.
      if (mySelf.isCaptain) return askThen('退出将解散队伍，是否退出？', leave)
      toast('您已离开队伍')
      leave()
    })
  }

  protected override registEvents(): void {
    for (const change of CHANGES) this.listen(change, () => this.refresh())
    this.listen(EVT.TeamDismiss, leave)
    this.listen(EVT.TeamJoinFail, () => toast('加入队伍失败'))
    this.listen(EVT.TeamRoomChooseFail, () => {
      toast('组队选房失败')
      // The mate may have lost his connection without the page showing it.
      plazaCtrl.queryOwnTeam()
    })
    this.listen(EVT.TeamCreateFail, () => {
      // If the player is in a team, he has asked for a team twice. The first request has created the team, so only the
      // second has failed, and the page stays open.
      if (mySelf.inTeam) return
      toast('创建队伍失败')
      leave()
    })
  }

  refresh(): void {
    const { ui } = this
    if (this.visible && mySelf.inTeam) ui.comp_Friends.show()
    else ui.comp_Friends.hide()
    // The return comes after the friends list has been handled, because the list must also be
    // hidden when the page itself isn't visible.
    if (!this.visible) return
    const [first, second] = members()
    this.showMember(ui.comp_Member0, first)
    this.showMember(ui.comp_Member1, second)
    // The friends' area gives way only when the second slot is filled and the host doesn't draw
    // the list.
    this.setPage('c_friends', second && !ui.comp_Friends.isDrawnByHost ? 'none' : 'shown')
    this.setPage('c_role', mySelf.isCaptain ? 'captain' : mySelf.inTeam ? 'teammate' : 'none')

    const room = teamRoom()
    const least = room && `${formatMoney(room.getMinScore())}金币`
    ui.btn_Start.setText('note', least ? `${least}以上` : '邀请队友后，才可开始游戏')
    ui.text_teammatetips.text = `${least ? `进入游戏需[color=#FFF166]${least}[/color]以上，` : ''}等待队长开始游戏`
  }

  private showMember(slot: UiComponent, member?: TeamUser): void {
    // Has to be read before the next line sets the page, which would make every member look like
    // an old one.
    const isNew = slot.getController('join')?.selectedIndex === 0
    slot.setPage('join', member ? 1 : 0)
    if (!member) return
    const { nickname, customFace, faceId } = member
    const id = member.getId()
    // Without a team the captain's id falls back to the member's own id, so a lone player gets the
    // captain's mark.
    slot.setPage('captain', id === (mySelf.team?.getCaptainId() ?? id) ? 1 : 0)
    slot.setPage('ready', isReady(member) ? 1 : 0)
    slot.setText('txt_Nickname', fitNickname(nickname))
    slot.setText('hpbean', formatMoneyShort(member.getHappBean()))
    avatarCacheManager.cache(customFace)
    slot.getChild('ldr_Head')!.icon = headUrl({ faceId, customFaceId: customFace })
    // The slot turns only for another player who has just filled it, not at every redraw and not
    // for the player himself.
    if (isNew && id !== mySelf.UID) slot.play('turnUp')

    const kick = slot.getChild('btn_KickOut')!
    // The name is cut first and escaped afterwards. The other way round, the cut could split an
    // escape sequence and spoil the markup of the question.
    const short = escapeMarkup(substrWith(nickname, 6, '…', 1))
    kick.visible = mySelf.isCaptain && id !== mySelf.UID
    // Is set at each redraw, so that the question and the request belong to the member who is in
    // this slot now.
    kick.setClick(() => askThen(`确定要将玩家【${short}】移出当前队伍吗？`, () => plazaCtrl.kickoutTeamMember(id)))
  }

  private invite(): void {
    // `members()` also returns one entry when there is no team, so its length alone doesn't show
    // that a place in a team is free.
    if (mySelf.team && mySelf.isCaptain && members().length < 2) shareInvitation(mySelf.team.getTeamId())
  }

  private start(): void {
    const room = teamRoom()
    const limits = room && { min: room.getMinScore(), max: ceilingOf(room), countsCoins: countsCoins(room) }
    const refusal = startRefusal(members(), mySelf.UID, limits)
    if (refusal) toast(refusal)
    else if (room) {
      // The report goes out before the request, so it also counts starts that the lobby then
      // answers with `TeamRoomChooseFail`.
      const gameName = GameTreeHelper.getGameTreeNode(MAIN_GAME_ID)?.getName() ?? ''
      Trace.logEnterGame(makeEnterType(EnterScene.Team, EnterAction.QuickStart), MAIN_GAME_ID, gameName)
      plazaCtrl.chooseTeamRoom(room.getId())
    }
  }
}
