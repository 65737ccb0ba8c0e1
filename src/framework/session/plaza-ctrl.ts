import { mvc } from '../../net/core/mvc'
import { gDef } from '../../net/defs/g-def'
import { type PlazaUser, theMyself } from '../../net/lobby/model/plaza-user'
import { TOVI } from '../../sdk/core/service'
import { CMD, type Command, type Commands } from '../core/cmd'
import { BoxOptType, ReconnectSource } from '../core/define'
import { EVT } from '../core/evt'
import { late } from '../core/late'
import type { LaunchOpt } from '../core/launch-opt'
import { logger } from '../core/logger'
import { mySelf } from '../managers/my-self'
import { LobbyWait } from '../ui/lobby-wait'
import { toast } from '../ui/tell'
import { PlazaSession } from './plaza-session'
import { IN_TEAM } from './plaza-signals'
import { reconnectWaiting } from './reconnect-waiting'
import { TokenKeeper } from './token-keeper'

const tellNoAnswer = () => toast('网络异常，请稍后重试')

/** The app's way into the lobby. What is asked of it while nobody is logged in is dropped. */
class PlazaCtrl {
  logged = false
  loginType: number = gDef.LoginType.LOGIN_T_OAUTH_TOKEN
  /** With what the app was last opened. */
  query: Record<string, string> | null = null
  /** Off where the hall follows the link to a team, since it has a question to ask first. */
  followsTeamLinks = true
  /** The team whose invitation he has answered last. */
  invitedTo = ''
  /** From the player's first login to the lobby until he leaves, over all lost lines. */
  token: TokenKeeper | null = null
  // For a private room. A second request would give up the first one's room, or take its refusal for its own.
  private readonly creating = new LobbyWait('正在创建房间...')
  private readonly joining = new LobbyWait('正在进入房间...')
  private session: PlazaSession | null = null
  private actived = false

  get connect(): boolean {
    return this.session?.connected ?? false
  }

  get working(): boolean {
    return this.session?.working ?? false
  }

  get self(): PlazaUser {
    return theMyself
  }

  /** Fails when no server is configured. */
  init(loginType: number, force = false): void {
    if (this.session && !force && (this.logged || this.working)) {
      logger.warn('[plaza] 大厅已连接，忽略重复初始化')
      return
    }
    this.drop()
    this.loginType = loginType
    this.session = new PlazaSession()
    this.session.start()
  }

  /** What the app was opened with is looked at once for each connection. */
  active(): void {
    if (this.actived) return
    this.actived = true
    if (!late.logic.startWithPlay && late.logic.launchOpt) this.queryCheck(late.logic.launchOpt)
  }

  update(): void {
    this.session?.update()
  }

  handle<C extends Command>(command: C, ...data: Commands[C]): void {
    this.session?.handle(command, ...data)
  }

  reLogin(): void {
    const { session } = this
    session?.shutdown()
    if (session) session.start()
    else this.init(this.loginType)
  }

  /** The player was sent away: a login to the lobby that is under way would take the account back. */
  standDown(): void {
    if (this.working) return
    this.drop()
    reconnectWaiting.finish(ReconnectSource.Plaza)
  }

  /** With each login that the lobby accepts. */
  keepToken(): void {
    this.token ??= new TokenKeeper()
    this.token.accepted()
  }

  logout(): void {
    this.session?.session.sendLogout()
  }

  destroy(): void {
    this.drop()
    this.token?.end()
    this.token = null
    reconnectWaiting.finish(ReconnectSource.Plaza)
  }

  queryCheck(launchOpt: LaunchOpt): void {
    if (!this.logged) return
    if (launchOpt.valid && launchOpt.query) {
      this.query = launchOpt.query
      this.check(this.query)
      launchOpt.discard()
    } else mvc.send(EVT.LaunchWithoutQuery)
  }

  check(query: Record<string, string>): void {
    const { teamId } = query
    if (teamId !== undefined && this.followsTeamLinks) {
      if (!this.staysInTeam(teamId)) this.answerTeamInvite(teamId, true)
      delete query.teamId
      TOVI.Service.instance().takeLaunchQuery('teamId')
    }
    if (Object.keys(query).length > 0) mvc.send(EVT.LaunchWithQuery, query)
  }

  // Rooms. Who enters or plays in one can't choose another.

  enterRoom(roomId: number, gameId = 0, enterScene = ''): void {
    // A window's countdown may run out after another device has taken the account. An entry would take it back.
    if (late.logic.sentAway || this.isInRoom('进入房间')) return
    const { roomCtrl } = late
    // The lobby may never have answered a wish for a private room.
    if (roomId && roomId !== roomCtrl.roomId) roomCtrl.resetBoxOpt()
    if (roomId) roomCtrl.roomId = roomId
    if (gameId) roomCtrl.gameId = gameId
    roomCtrl.beginEntry(enterScene || roomCtrl.enterScene)
    late.logic.handle(CMD.EnterRoom)
    roomCtrl.forgetUnlessHeld()
  }

  createBox(
    gameId: number,
    round: number,
    optEx: string,
    mode?: number,
    categoryId?: number,
    playerCntRestrict = true,
    additionalOptions?: string,
    enableIpReport?: boolean,
  ): void {
    if (this.awaitsBox || this.isInRoom('创建包厢')) return
    const { roomCtrl } = late
    roomCtrl.gameId = gameId
    if (mode) roomCtrl.mode = mode
    roomCtrl.beginEntry()
    roomCtrl.setBoxOpts(BoxOptType.Create, round, optEx, playerCntRestrict, additionalOptions, enableIpReport)
    // Who logs in anew gets no answer to what he asked for before.
    for (const end of [EVT.QBoxCreateSuc, EVT.QBoxCreateFail, EVT.PlazaInited])
      mvc.on(end, this.creating.end, this.creating)
    this.creating.begin(tellNoAnswer)
    this.handle(CMD.QueryCreateBox, { gameId, categoryId })
  }

  joinBox(boxId: number | string): void {
    if (this.awaitsBox || this.isInRoom('加入包厢')) return
    const { roomCtrl } = late
    roomCtrl.boxId = Number.parseInt(String(boxId), 10)
    roomCtrl.beginEntry()
    for (const end of [EVT.QBoxJoinSuc, EVT.QBoxJoinFail]) mvc.on(end, this.joining.end, this.joining)
    // The line may have swallowed the wish, and to repeat it takes no room from anybody.
    mvc.on(EVT.PlazaInited, this.askToJoin, this)
    this.joining.begin(tellNoAnswer)
    this.askToJoin()
  }

  private askToJoin(): void {
    if (this.joining.isOn) this.handle(CMD.QueryJoinBox, late.roomCtrl.boxId)
  }

  get isJoiningBox(): boolean {
    return this.joining.isOn
  }

  private get awaitsBox(): boolean {
    return this.creating.isOn || this.joining.isOn
  }

  chooseTeamRoom(roomId: number): void {
    if (mySelf.isCaptain) this.handle(CMD.ChooseTeamRoom, roomId)
  }

  private isInRoom(wish: string): boolean {
    if (late.logic.holdsRoom) logger.warn(`[plaza] 已在房间中，忽略${wish}`)
    return late.logic.holdsRoom
  }

  // Requests

  loginBank(): void {
    this.handle(CMD.LoginMyBank)
  }
  withdrawWealth(amount: number): void {
    this.handle(CMD.WithdrawMoney, amount)
  }
  depositWealth(amount: number): void {
    this.handle(CMD.DepositMoney, amount)
  }
  withdrawAssetBank(assetType: number, amount: number): void {
    this.handle(CMD.UserAssetBankWithdraw, { assetType, amount })
  }
  depositAssetBank(assetType: number, amount: number): void {
    this.handle(CMD.UserAssetBankDeposit, { assetType, amount })
  }
  getAssetBankBalance(assetType: number = gDef.ASSET_TYPE_HAPPYBEAN): void {
    this.handle(CMD.UserAssetBankGetBalance, { assetType })
  }
  completeQuest(questId: number): void {
    this.handle(CMD.CompleteShare, questId)
  }
  /** Takes new values by the ids of the user's attributes. */
  modifyProfile(fields: Record<number, string | number>): void {
    this.handle(CMD.ModifyProfile, fields)
  }
  buyItem(id: number, count: number, payType: number): void {
    this.handle(CMD.BuyItem, { id, count, payType })
  }
  useItem(itemId: number): void {
    this.handle(CMD.UseItem, itemId)
  }
  createTeam(): void {
    this.handle(CMD.CreateTeam)
  }
  inviteToTeam(id: number): void {
    this.handle(CMD.InviteToTeam, id)
  }
  /** Whether a link to that team changes nothing, since the player is in one. If it's another, he is told so. */
  staysInTeam(teamId: string): boolean {
    const { team } = mySelf
    if (team && team.getTeamId() !== teamId) toast(IN_TEAM)
    return team !== null
  }
  answerTeamInvite(teamId: string, agree: boolean): void {
    this.invitedTo = teamId
    this.handle(CMD.AnswerTeamInvite, { teamId, agree })
  }
  joinTeam(teamId: string): void {
    this.handle(CMD.JoinTeam, teamId)
  }
  kickoutTeamMember(userId: number): void {
    this.handle(CMD.KickoutTeamMember, userId)
  }
  changeStatusInTeam(state: number): void {
    this.handle(CMD.ChangeStateInTeam, state)
  }
  queryTeamInfo(teamId: string): void {
    this.handle(CMD.QueryTeam, teamId)
  }
  queryOwnTeam(): void {
    this.handle(CMD.QueryOwnTeam)
  }
  quitTeam(): void {
    this.handle(CMD.QuitTeam)
  }
  equip(slotId: number, itemId: number): void {
    this.handle(CMD.Equip, { slotId, itemId })
  }
  unEquip(slotId: number): void {
    this.handle(CMD.UnEquip, slotId)
  }
  queryScore(): void {
    this.handle(CMD.QueryScore)
  }
  querySystemTime(): void {
    this.handle(CMD.QuerySystemTime)
  }

  private drop(): void {
    const { session } = this
    this.session = null
    this.logged = false
    this.actived = false
    this.creating.end()
    this.joining.end()
    session?.destroy()
  }
}

export const plazaCtrl = new PlazaCtrl()
late.plazaCtrl = plazaCtrl
