import { md5Hex } from '../../platform/io/digest'
import { Bitset } from '../core/bitset'
import { ByteArchive, u8, u16, u64 } from '../core/byte-archive'
import { ClientPacket } from '../core/client-packet'
import { ClientSession } from '../core/client-session'
import { CustomSerializer } from '../core/custom-serializer'
import { mfc, written } from '../core/wire'
import { gDef } from '../defs/g-def'
import { GameDefine } from '../defs/game-define'
import { lmb_opcodes as lmb } from '../defs/lmb-opcodes'
import { UserDefine } from '../defs/user-def'

const DEFAULT_APP_ID = 404

export interface PlazaInfo {
  clientVer?: string
  clientId?: string
  clientType?: number
  deviceName?: string
  appId?: number
  osname?: string
  /** Data of an outside anti-fraud service about the player. */
  tongdunriskinfo?: string
  channel?: string
  adPlatform?: string
  adId?: string
}

/** The values that `ByteArchive.push` can write: a number as 32 bits, a text with its length, nothing for undefined. */
type Plain = number | string | boolean | undefined

/**
 * The request id of what the player himself asks for, such as a purchase or a team. Logins and the requests by which
 * the app loads the lobby's data have the id 0. The bank's answers to a login, a withdrawal or a deposit are reported
 * only if they carry the id `OWN_REQUEST`.
 */
export const OWN_REQUEST = 1

/**
 * What a client can ask of the lobby. Each request is one packet; the answers arrive later, as signals. A
 * request is lost while the connection isn't open.
 */
export class PlazaRequests extends ClientSession {
  /** How the last requested login identified the player. */
  loginType = gDef.LoginType.LOGIN_T_USER_NAME
  /** The bank sends this token when the player logs in to the bank, and demands the token for every withdrawal. */
  bankAccessToken = ''

  private ask(requestId: number, main: number, sub: number, ...body: unknown[]): void {
    const packet = new ClientPacket(requestId, main, sub)
    new ByteArchive(packet).push(body)
    this.sendPacket(packet)
  }

  private query(main: number, sub: number, ...body: unknown[]): void {
    this.ask(0, main, sub, ...body)
  }

  private request(main: number, sub: number, ...body: unknown[]): void {
    this.ask(OWN_REQUEST, main, sub, ...body)
  }

  sendPlazaInfo(info: PlazaInfo): void {
    // Set missing texts to ''. This also changes the record of the caller.
    for (const key of ['osname', 'tongdunriskinfo', 'adPlatform', 'adId'] as const) info[key] ??= ''
    this.query(
      lmb.LMB_MDM_SYSTEM,
      lmb.LMB_SUB_SYS_CLIENT,
      mfc(info.clientVer),
      mfc(info.clientId),
      lmb.PROTO_LUMBRA_VER_25,
      u8(info.clientType ?? 0),
      info.deviceName ?? '',
      info.appId || DEFAULT_APP_ID,
      info.osname,
      info.tongdunriskinfo,
      info.channel ?? '',
      info.adPlatform,
      info.adId,
    )
  }

  sendLogin(account: string | undefined, password: string | undefined, extra?: string): void {
    if (account === undefined || password === undefined) return
    this.query(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_LOGINUN, mfc(account), mfc(password), mfc(), mfc(extra))
    this.loginType = gDef.LoginType.LOGIN_T_USER_NAME
  }

  sendGuestLogin(guestId: string | number | undefined): void {
    if (guestId === undefined) return
    this.query(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_LOGIN_GUEST, String(guestId))
    this.loginType = gDef.LoginType.LOGIN_T_GUEST
  }

  sendThirdPlatformLogin(first: Plain, second: Plain, third: string, fourth: Plain): void {
    if (!third) return
    this.query(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_LOGIN_THIRD_PLATFORM, first, second, third, fourth)
    this.loginType = gDef.LoginType.LOGIN_T_THIRD_PLATFORM
  }

  sendOAuthTokenLogin(userId: number, token: string, extra = ''): void {
    if (!token) return
    this.query(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_LOGIN_OAUTH_TOKEN, userId, token, extra)
    this.loginType = gDef.LoginType.LOGIN_T_OAUTH_TOKEN
  }

  sendLogout(_flag?: unknown): void {
    this.query(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_LOGOUT)
  }

  getSystemTime(): void {
    this.query(lmb.LMB_MDM_SYSTEM, lmb.LMB_SUB_SYS_SYNC)
  }

  getGameTree(): void {
    this.query(lmb.LMB_MDM_PLAZA, lmb.LMB_SUB_PLAZA_QUERY_DISTRICT_GAMETREE, 0)
  }

  sendGameTreeInfo1(): void {
    this.query(lmb.LMB_MDM_GAMETREE, lmb.LMB_SUB_GAMETREE_CATEGORYLIST)
  }

  sendGameTreeInfo2(): void {
    this.query(lmb.LMB_MDM_GAMETREE, lmb.LMB_SUB_GAMETREE_GAMELIST)
  }

  sendGameTreeInfo3(): void {
    this.query(lmb.LMB_MDM_GAMETREE, lmb.LMB_SUB_GAMETREE_STATIONLIST)
  }

  sendGameTreeInfo4(): void {
    this.query(lmb.LMB_MDM_GAMETREE, lmb.LMB_SUB_GAMETREE_ROOMLIST)
  }

  sendGameTreeInfo5(): void {
    this.query(lmb.LMB_MDM_GAMETREE, lmb.LMB_SUB_GAMETREE_WEBLIST)
  }

  sendGameTreeInfo6(): void {
    this.query(lmb.LMB_MDM_GAMETREE, lmb.LMB_SUB_GAMETREE_NODES)
  }

  sendPlazaInitFinish(): void {
    this.query(lmb.LMB_MDM_PLAZA, lmb.LMB_SUB_PLAZA_INIT_FINISHED)
  }

  sendMailUnRead(): void {
    // The constant is named like an answer (`_R_`), because the request and its answer have the same sub opcode.
    this.query(lmb.LMB_MDM_MAIL, lmb.LMB_SUB_R_MAIL_UNREAD_COUNT)
  }

  sendQueryGameProfile(gameId: number, attributes: Bitset): void {
    const wanted = written((a) => CustomSerializer.SaveBitset(a, attributes))
    this.query(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_QUERY_GAME_PROFILE, gameId, wanted)
  }

  sendQueryUserScore(gameId: number): void {
    const attributes = new Bitset(GameDefine.USER_GAME_ATTR_END)
    for (let id = GameDefine.USER_GAME_ATTR_SCORE; id <= GameDefine.USER_GAME_ATTR_BREAKROUND; id++) attributes.set(id)
    this.sendQueryGameProfile(gameId, attributes)
  }

  /** Sends nothing, because the lobby sends a user's rounds together with his score. */
  sendQueryUserGameRound(_gameId?: number): void {}

  sendUserContact(): void {
    this.query(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_QUERY_CONTACT_USERS)
  }

  sendUserQueryInfo(): void {
    this.query(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_QUERY_PROFILE)
  }

  /** `attributes`: new values by their `USER_ATTR_…` ids. */
  sendModifyProfile(attributes: Record<number, string | number>): void {
    // The lobby expects ascending ids, and a plain object keeps them in that order.
    const entries = Object.entries(attributes)
    this.request(
      lmb.LMB_MDM_USER,
      lmb.LMB_SUB_USER_MODIFYPROFILE,
      written((a) => CustomSerializer.MfcSaveCount(a, entries.length)),
      ...entries.flatMap(([id, value]) => [u16(Number(id)), mfc(String(value))]),
    )
  }

  sendUserSearchUser(key: Plain, second?: Plain): void {
    if (key !== undefined) this.request(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_SEARCH_USER, key, second)
  }

  /** If `verifyType` is 0 or missing, the bank is told to verify by SMS. */
  sendLoginBank(password: string, verifyType?: number): void {
    const type = verifyType || UserDefine.BANK_VERIFY_TYPE_SMS
    this.request(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_LOGIN_BANK, md5Hex(password), u8(type))
  }

  sendWithdrawWealth(password: string | undefined, amount: number, verifyType: number): void {
    const byPassword = password && verifyType !== UserDefine.BANK_VERIFY_TYPE_SMS
    this.request(
      lmb.LMB_MDM_USER,
      lmb.LMB_SUB_USER_WITHDRAW_WEALTH,
      mfc(byPassword ? md5Hex(password) : ''),
      amount,
      u8(verifyType),
      this.bankAccessToken,
    )
  }

  sendDepositWealth(amount: number): void {
    this.request(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_DEPOSIT_WEALTH, amount)
  }

  sendModifyPassword(old: string, next: string): void {
    this.request(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_MODIFY_PASSWORD, mfc(md5Hex(old)), mfc(md5Hex(next)))
  }

  sendCheckBankPassInit(): void {
    this.request(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_CHECK_BANK_PASS_INIT)
  }

  sendInitBankPass(password: string): void {
    this.request(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_INIT_BANK_PASS, mfc(md5Hex(password)))
  }

  sendModifyBankPass(old: string, next: string): void {
    this.request(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_MODIFY_BANK_PASS, mfc(md5Hex(old)), mfc(md5Hex(next)))
  }

  sendUserAssetBankGetBalance(assetType: number): void {
    this.request(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_ASSET_BANK_GET_BALANCE, u16(assetType))
  }

  sendUserAssetBankDeposit(assetType: number, amount: number): void {
    this.request(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_ASSET_BANK_DEPOSIT, u16(assetType), u64(amount))
  }

  sendUserAssetBankWithdraw(assetType: number, amount: number): void {
    this.request(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_ASSET_BANK_WITHDRAW, u16(assetType), u64(amount))
  }

  // Requests about private rooms. The protocol calls a private room a box.

  sendCreateBox(gameId: number, categoryId?: number): void {
    this.request(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_CREATE_BOX, gameId, categoryId)
  }

  sendJoinBox(first: Plain, boxCode: Plain): void {
    this.request(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_JOIN_BOX, first, boxCode)
  }

  senQueryBox(value: Plain): void {
    this.request(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_QUERY_BOX, value)
  }

  createPlazaTeam(gameId: number, mode: number): void {
    this.request(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_PLAZA_TEAM_CREATE, gameId, mode)
  }

  joinPlazaTeam(team: Plain): void {
    this.request(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_JOIN_PLAZA_TEAM, team)
  }

  invitePlazaTeam(user: Plain): void {
    this.request(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_PLAZA_TEAM_INVITE, user)
  }

  invitePlazaTeamAnswer(teamId: string, agree: boolean): void {
    this.request(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_PLAZA_TEAM_INVITE_ANSWER, teamId, agree)
  }

  quitPlazaTeam(): void {
    this.request(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_PLAZA_TEAM_QUIT)
  }

  kickoutPlazaTeam(userId: number): void {
    this.request(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_PLAZA_TEAM_KICKOUT_MEMBER, userId)
  }

  changePlazaTeamStatus(status: number): void {
    this.request(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_PLAZA_TEAM_STATUS_CHANGE, u8(status))
  }

  plazaTeamChoiceRoom(roomId: number): void {
    this.request(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_PLAZA_TEAM_CHOICE_ROOM, roomId)
  }

  /** Asks for the team with this id. */
  sendQueryTeamInfo(team: Plain): void {
    this.request(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_PLAZA_TEAM_INFO, team)
  }

  /** Asks for the player's own team. */
  queryTeamInfo(_value?: unknown): void {
    this.request(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_QUERY_PLAZA_TEAM_INFO)
  }

  teamGotoRoom(value: Plain): void {
    this.request(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_PLAZA_TEAM_GO_TO_ROOM, value)
  }

  sendUseItem(itemId: number, gameId?: number): void {
    this.request(lmb.LMB_MDM_ITEM, lmb.LMB_SUB_ITEM_USE, itemId, gameId || undefined)
  }

  sendShareWeixin(questId: number): void {
    this.request(lmb.LMB_MDM_QUEST, lmb.LMB_SUB_QUEST_SHARE_WEIXIN, questId)
  }

  sendEquipSlotEquip(slotId: number, itemId: number): void {
    this.request(lmb.LMB_MDM_EQUIPSLOT, lmb.LMB_SUB_EQUIPSLOT_EQUIP, slotId, itemId)
  }

  sendEquipSlotUnwield(slotId: number): void {
    this.request(lmb.LMB_MDM_EQUIPSLOT, lmb.LMB_SUB_EQUIPSLOT_UNWIELD, slotId)
  }

  sendBuyMallItem(itemId: Plain, count: Plain, payType: Plain): void {
    this.request(lmb.LMB_MDM_MALL, lmb.LMB_SUB_MALL_BUY, itemId, count, payType)
  }
}
