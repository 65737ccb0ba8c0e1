import { mvc } from '../../net/core/mvc'
import { gDef } from '../../net/defs/g-def'
import { type PlazaUser, theMyself } from '../../net/lobby/model/plaza-user'
import { TOVI } from '../../sdk/core/service'
import { CMD, type Command, type Commands } from '../core/cmd'
import { BoxOptType, ReconnectSource } from '../core/define'
import { EVT } from '../core/evt'
import { laterSingletons } from '../core/later-singletons'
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

/**
 * Connects to the lobby, and sends the app's requests to it. While the player isn't logged in, requests are dropped.
 */
class PlazaCtrl {
  logged = false
  loginType: number = gDef.LoginType.LOGIN_T_OAUTH_TOKEN
  /** The query of the link that last opened the app. */
  query: Record<string, string> | null = null
  /**
   * Whether the player joins a team as soon as he opens an invitation link to the team. False in the mini-game build of
   * this app (`mini-build.ts`), whose hall asks the player first.
   */
  followsTeamLinks = true
  /** The id of the team whose invitation the player answered last. */
  invitedTo = ''
  /**
   * Renews the player's token from his first login to the lobby until his logout, even while the connection is lost.
   */
  token: TokenKeeper | null = null
  // `creating` and `joining` cover the screen from the request to create or join a private room until the lobby's
  // answer. Meanwhile no second request is sent: the app could mix up the answers, and a second new room would replace
  // the first.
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

  /** Connects to the lobby. Throws if no server is configured. */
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

  /**
   * Handles the query of the link that opened the app, for example an invitation to a team. Does so only once after
   * each `init`, even if the connection is lost and restored.
   */
  active(): void {
    if (this.actived) return
    this.actived = true
    if (!laterSingletons.logic.startWithPlay && laterSingletons.logic.launchOpt)
      this.queryCheck(laterSingletons.logic.launchOpt)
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

  /**
   * Called when a server has sent the player away, for example because he has logged in on another device. Stops a
   * login that is under way, because that login would log him out on the other device.
   */
  standDown(): void {
    if (this.working) return
    this.drop()
    reconnectWaiting.finish(ReconnectSource.Plaza)
  }

  /**
   * Called after each successful login to the lobby. From the first login on, a `TokenKeeper` renews the player's token
   * before it expires.
   */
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

  /** Does nothing while the player is entering a room or playing in one. */
  enterRoom(roomId: number, gameId = 0, enterScene = ''): void {
    // If the player has logged in on another device, don't enter a room, because that would log him out there. This
    // method may still be called then, for example by a window whose countdown ends.
    if (laterSingletons.logic.sentAway || this.isInRoom('进入房间')) return
    const { roomCtrl } = laterSingletons
    // If the lobby has never answered an earlier request for a private room, the options of that room are still set.
    // Forget these options.
    if (roomId && roomId !== roomCtrl.roomId) roomCtrl.resetBoxOpt()
    if (roomId) roomCtrl.roomId = roomId
    if (gameId) roomCtrl.gameId = gameId
    roomCtrl.teamRoomId = 0
    roomCtrl.beginEntry(enterScene || roomCtrl.enterScene)
    laterSingletons.logic.handle(CMD.EnterRoom)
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
    const { roomCtrl } = laterSingletons
    roomCtrl.gameId = gameId
    if (mode) roomCtrl.mode = mode
    roomCtrl.beginEntry()
    roomCtrl.setBoxOpts(BoxOptType.Create, round, optEx, playerCntRestrict, additionalOptions, enableIpReport)
    // `PlazaInited` ends the wait too: after a new login, the lobby doesn't answer earlier requests.
    for (const end of [EVT.QBoxCreateSuc, EVT.QBoxCreateFail, EVT.PlazaInited])
      mvc.on(end, this.creating.end, this.creating)
    this.creating.begin(tellNoAnswer)
    this.handle(CMD.QueryCreateBox, { gameId, categoryId })
  }

  joinBox(boxId: number | string): void {
    if (this.awaitsBox || this.isInRoom('加入包厢')) return
    const { roomCtrl } = laterSingletons
    roomCtrl.boxId = Number.parseInt(String(boxId), 10)
    roomCtrl.beginEntry()
    for (const end of [EVT.QBoxJoinSuc, EVT.QBoxJoinFail]) mvc.on(end, this.joining.end, this.joining)
    // After a new login, repeat the request, because it may have been lost. Joining a room twice does no harm.
    mvc.on(EVT.PlazaInited, this.askToJoin, this)
    this.joining.begin(tellNoAnswer)
    this.askToJoin()
  }

  private askToJoin(): void {
    if (this.joining.isOn) this.handle(CMD.QueryJoinBox, laterSingletons.roomCtrl.boxId)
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
    if (laterSingletons.logic.holdsRoom) logger.warn(`[plaza] 已在房间中，忽略${wish}`)
    return laterSingletons.logic.holdsRoom
  }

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
  /**
   * The keys of `fields` are the ids of the user's fields that change, and the values are the new values of these
   * fields.
   */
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
  /**
   * Called when the player opens an invitation link to a team. Returns whether he already has a team, in which case he
   * stays in his team. If the link is to another team, a toast tells him that he is already in a team.
   */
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
laterSingletons.plazaCtrl = plazaCtrl
