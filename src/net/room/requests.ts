/*
 * Turns calls of the client into packets for a game room. A method puts its values into a body in
 * the order the protocol expects, wraps those that need a special width or encoding, and hands the
 * body to one of the private helpers at the end of the class. The helper chooses the request id
 * and the main code, and `request` builds and sends the packet. Bank requests also start a timer
 * and speed tests are entered in a map, so that an answer that stays away can be noticed.
 */
import { md5Hex } from '../../platform/io/digest'
import { f64, i8, i32, u8, u16 } from '../core/byte-archive'
import { ClientSession } from '../core/client-session'
import { mfc, packetOf } from '../core/wire'
import { gDef } from '../defs/g-def'
import { GameDefine } from '../defs/game-define'
import { gs_opcodes as op } from '../defs/gs-opcodes'
import {
  GameExtDataVariantType,
  NETSPEED_TEST_TIMEOUT,
  REQUEST_TIMER_TIMEOUT,
  ROOM_DEFAULT_REQUEST_ID,
  ROOM_SESSION_REQ_COUNT,
  ROOM_SESSION_REQ_DEPOSITE_WEALTH,
  ROOM_SESSION_REQ_LOGIN_BANK,
  ROOM_SESSION_REQ_WITHDRAW_WEALTH,
} from '../defs/gs-opdata'
import { ItemDef } from '../defs/item-def'
import { SIG_NAME } from '../defs/sig-tag'
import { TimeTrackerSmall } from '../defs/timer'
import { UserDefine } from '../defs/user-def'
import { GameRoom } from './model/game-room'
import type { GameUser } from './model/game-user'

/**
 * How many speed tests may wait for an answer at once; a further one is dropped without a message.
 */
const MAX_NETSPEED_TESTS = 10
/**
 * Sent when the client info has no app id or the app id is 0.
 */
const DEFAULT_APP_ID = 404

export interface ClientInfo {
  clientVer?: string
  clientId?: string
  clientType: number
  deviceName?: string
  appId?: number
  osname: string
  tongdunriskinfo: string
  channel: string
  adPlatform: string
  adId: string
  openId?: string
}

/**
 * The fields that begin with `w` travel as 16 bits, so they must lie between 0 and 65535.
 */
export interface UserRule {
  dwGameRuleFlags: number
  wMinWinRate: number
  wMaxFleeRate: number
  lMaxScore: number
  lMinScore: number
  szTablePass: string
}

export interface CustomTable {
  strName: string
  strPassword: string
  wMinRound: number
  cbScoreTimes: number
  dwOption: number
  dwLimitScore: number
  wLimitFleeRate: number
  cbLimitIp: number
}

/**
 * The items that clear one of the player's scores or counts. Maps the item's id to the message that uses the item up.
 */
const itemOpcodes = new Map<number, number>([
  [ItemDef.ITEM_ID_CLEAR_NEG_SCORE, op.GR_SUB_USER_CLEARNEGGAMESCORE],
  [ItemDef.ITEM_ID_CLEAR_POS_SCORE, op.GR_SUB_USER_CLEARPOSGAMESCORE],
  [ItemDef.ITEM_ID_CLEAR_FLEE, op.GR_SUB_USER_CLEARFLEEROUND],
  [ItemDef.ITEM_ID_CLEAR_NEG_AUDITION_SCORE, op.GR_SUB_USER_CLEAR_NEG_AUDITION_SCORE],
  [ItemDef.ITEM_ID_CLEAR_AUDITION_FLEE, op.GR_SUB_USER_CLEAR_AUDITION_FLEE_ROUND],
  [ItemDef.ITEM_ID_CLEAR_NEG_CHARM, op.GR_SUB_USER_CLEAR_NEG_CHARM],
])

/**
 * Puts a type byte before the value, so that the reader knows what follows. 5 goes as an integer
 * and 0.5 as a double; 5.0 is the same number as 5 and goes as an integer too. A whole number has
 * to fit into 32 signed bits.
 */
function metaValue(value: string | number): unknown[] {
  if (typeof value === 'string') return [u8(GameExtDataVariantType.GAME_EXTDATA_VARIANT_TYPE_STRING), value]
  return Number.isInteger(value)
    ? [u8(GameExtDataVariantType.GAME_EXTDATA_VARIANT_TYPE_INT), i32(value)]
    : [u8(GameExtDataVariantType.GAME_EXTDATA_VARIANT_TYPE_DOUBLE), f64(value)]
}

/**
 * Requests to a room. Each is one packet; the answers arrive later, as signals.
 *
 * Most requests have the request id 1 or 0. A few have the id `m_sendRequestId`, which the caller may set before the
 * request. Plain numbers in a body are 32 bits wide.
 */
export class RoomRequests extends ClientSession {
  readonly m_pGameRoom: GameRoom
  /**
   * Null until the player's own user is known; the party requests below check this.
   */
  m_pMyself: GameUser | null = null
  m_sendRequestId = 0
  /**
   * Compared with the `PROTO_GAMEROOM_VER_…` constants to find out what the server supports.
   */
  m_serverProtoVer = 0
  m_bankAccessToken = ''
  /**
   * `sendStandUp` sets this to 1; `sendSafeStandUp` leaves it alone.
   */
  leaveState = 0
  loginType: number = gDef.LoginType.LOGIN_T_USER_NAME

  /** Milliseconds left for the answer to each bank request, by its `ROOM_SESSION_REQ_…` number. */
  readonly m_requestTimer = Array.from({ length: ROOM_SESSION_REQ_COUNT }, () => new TimeTrackerSmall())
  /** Speed tests that wait for an answer, by request id. `dwTimeOut`: milliseconds left. */
  readonly m_mapNetSpeedTest = new Map<number, { dwUserId: number; dwTimeOut: number }>()

  constructor(protected readonly m_dwId: number) {
    super()
    this.m_pGameRoom = new GameRoom(m_dwId)
  }

  isSupportBankVerifyBySMS(): boolean {
    return this.m_serverProtoVer >= op.PROTO_GAMEROOM_VER_1_2
  }

  /**
   * The id serves the next request that goes through `numbered`, such as sitting down or a
   * deposit, and is then replaced by the default. Requests sent through `ofUser` or `plain` in
   * between neither use it nor reset it.
   */
  setSendRequestId(id: number): void {
    this.m_sendRequestId = id
  }

  /**
   * The body has no field names, so the order and the widths are the format. Absent texts are sent
   * as empty ones to keep the later values in their places.
   */
  sendClientInfo(info: ClientInfo): void {
    this.request(0, op.GR_MDM_SYSTEM, op.GR_SUB_SYS_CLIENT, [
      info.clientVer ?? '',
      info.clientId ?? '',
      op.PROTO_GAMEROOM_VER_1_8,
      u8(info.clientType),
      info.deviceName ?? '',
      info.appId || DEFAULT_APP_ID,
      info.osname,
      info.tongdunriskinfo,
      info.channel,
      info.adPlatform,
      info.adId,
      info.openId ?? '',
    ])
  }

  getSystemTime(): void {
    this.request(0, op.GR_MDM_SYSTEM, op.GR_SUB_SYS_SYNC)
  }

  /** Logs in by user id, or by account name when `who` is a text. */
  sendLogin(who?: number | string, password?: string, text3?: string, text4?: string): void {
    // Only a missing argument is refused. An empty text still counts as an account name, and 0 as
    // a user id.
    if (who === undefined) throw new Error('can not login without parameters.')
    if (typeof who === 'string') this.sendLogin2(who, password, text3, text4)
    else this.sendLogin1(who, password, text3, text4)
  }

  /**
   * In the body `text4` comes before `text3`, and only `text4` is wrapped in `mfc`. `sendLogin2`
   * has the same order.
   */
  sendLogin1(userId: number, password = '', text3 = '', text4 = ''): void {
    this.ofUser(op.GR_SUB_USER_LOGINUID, userId, mfc(password), mfc(text4), text3, this.m_dwId)
  }

  sendLogin2(account = '', password = '', text3 = '', text4 = ''): void {
    this.ofUser(op.GR_SUB_USER_LOGINUN, mfc(account), mfc(password), mfc(text4), text3, this.m_dwId)
  }

  sendLocalLogin(name = '', value = 0): void {
    this.ofUser(op.GR_SUB_USER_LOCAL_LOGIN, name, u16(value))
  }

  /**
   * The id goes into the body as it is, so its type decides the format: a number takes 32 bits, a
   * text is written as a string.
   */
  sendGuestLogin(guestId: number | string, text2 = ''): void {
    this.ofUser(op.GR_SUB_USER_LOGIN_GUEST, guestId, text2, this.m_dwId)
  }

  /**
   * The first four values go into the body unchanged, so the caller must already have wrapped any
   * that need a special width or encoding.
   */
  sendThirdPlatformLogin(a: unknown, b: unknown, c: unknown, d: unknown, e = ''): void {
    this.ofUser(op.GR_SUB_USER_LOGIN_THIRD_PLATFORM, a, b, c, d, e, this.m_dwId)
  }

  /**
   * Without a token nothing is sent and `loginType` stays as it was. Unlike the other logins, this
   * one takes the room's id from the caller and not from `m_dwId`.
   */
  sendOAuthTokenLogin(userId: number, token: string, text3: string, text4: string, roomId: number): void {
    if (!token) return
    this.ofUser(op.GR_SUB_USER_LOGIN_OAUTH_TOKEN, userId, token, text3, text4, roomId)
    this.loginType = gDef.LoginType.LOGIN_T_OAUTH_TOKEN
  }

  sendLogout(): void {
    this.ofUser(op.GR_SUB_USER_LOGOUT)
  }

  /** With `INVALID_TABLE_ID` and `INVALID_CHAIR_ID` the room chooses the seat. */
  sendSitdown(tableId: number, chairId: number, password = ''): void {
    this.numbered(op.GR_SUB_USER_SITDOWN, u16(tableId), u16(chairId), mfc(password))
  }

  sendLookon(tableId: number, chairId: number, password: string): void {
    this.ofUser(op.GR_SUB_USER_LOOKON, u16(tableId), u16(chairId), mfc(password))
  }

  sendStandUp(): void {
    this.leaveState = 1
    // Frame messages have their own main code, so they call `request` directly; the helpers cover
    // only user and master messages.
    this.request(ROOM_DEFAULT_REQUEST_ID, op.GR_MDM_FRAME, op.GR_SUB_FRAME_FORCESTANDUP)
  }

  sendSafeStandUp(): void {
    this.request(0, op.GR_MDM_FRAME, op.GR_SUB_FRAME_SAFE_STANDUP)
  }

  sendMatchTable(): void {
    // In a room without this option nothing is sent, and `m_sendRequestId` keeps its value for the
    // next numbered request.
    if (this.m_pGameRoom.hasRoomOption(GameDefine.ROOM_OPT_MATCH_TABLE_FOR_USER))
      this.numbered(op.GR_SUB_USER_MATCH_TABLE)
  }

  /** Fires `sigCancelMatchTable` at once, because the room doesn't answer this request. */
  sendCancelMatchTable(): void {
    this.plain(op.GR_SUB_USER_CANCEL_MATCH_TABLE)
    this.doTrigger(SIG_NAME.sigCancelMatchTable)
  }

  sendUserRule(rule?: UserRule): void {
    if (!rule) return
    const { dwGameRuleFlags, wMinWinRate, wMaxFleeRate, lMaxScore, lMinScore, szTablePass } = rule
    this.ofUser(
      op.GR_SUB_USER_GAMERULE,
      dwGameRuleFlags,
      u16(wMinWinRate),
      u16(wMaxFleeRate),
      lMaxScore,
      lMinScore,
      mfc(szTablePass),
    )
  }

  /**
   * Unlike the table password in `sendUserRule`, the texts here aren't wrapped in `mfc`. The round
   * count and the flee rate take 16 bits, the score times and the IP limit 8.
   */
  sendCustomTable(table?: CustomTable): void {
    if (!table) return
    this.plain(
      op.GR_SUB_USER_CUSTOM_TABLE,
      table.strName,
      table.strPassword,
      u16(table.wMinRound),
      u8(table.cbScoreTimes),
      table.dwOption,
      table.dwLimitScore,
      u16(table.wLimitFleeRate),
      u8(table.cbLimitIp),
    )
  }

  // Requests about private rooms. The protocol calls a private room a box.

  sendCreateBox(
    boxId: number,
    value2: number,
    rounds: number,
    value4?: number,
    value5 = 0,
    optEx = '',
    value7 = 0,
    playerCntRestrict = true,
    additionalOptions = '',
    enableIpReport = false,
  ): void {
    // Here too the position gives each value its meaning. `rounds` and `value7` take 16 bits and
    // `value5` takes 8, so a `value5` above 255 doesn't fit.
    this.plain(
      op.GR_SUB_USER_CREATE_BOX,
      boxId,
      value2,
      u16(rounds),
      value4,
      u8(value5),
      optEx,
      u16(value7),
      playerCntRestrict,
      additionalOptions,
      enableIpReport,
    )
  }

  sendJoinBox(boxId: number): void {
    this.plain(op.GR_SUB_USER_JOIN_BOX, boxId)
  }

  sendDismissBox(): void {
    this.plain(op.GR_SUB_USER_DISMISS_BOX)
  }

  /**
   * The body has the number before the text, the reverse of the parameters.
   */
  sendWhisper(userId: number, text: string, value: number): void {
    this.ofUser(op.GR_SUB_USER_WHISPER, userId, value, mfc(text))
  }

  sendChatMsg(userId: number, text: string, color: number, chatType: number = gDef.ChatType.CHAT_TYPE_NORMAL): void {
    this.ofUser(op.GR_SUB_USER_CHAT, userId, color, mfc(text), u8(chatType))
  }

  sendUserSpeaker(text: string): void {
    this.ofUser(op.GR_SUB_USER_SPEAKER, mfc(text))
  }

  /**
   * The user's id comes first in the body, although it is the second parameter.
   */
  sendUserInvite(value: number, userId: number): void {
    this.ofUser(op.GR_SUB_USER_INVITE, userId, u16(value))
  }

  sendUserKickoutTable(userId: number): void {
    this.ofUser(op.GR_SUB_USER_KICKOUTDESK, userId)
  }

  sendKickoutRoom(userId: number): void {
    this.ofUser(op.GR_SUB_USER_KICKOUTROOM, userId)
  }

  sendClearNegGameScore(): void {
    this.ofUser(op.GR_SUB_USER_CLEARNEGGAMESCORE)
  }

  sendUseItem(itemId: number): void {
    const sub = itemOpcodes.get(itemId)
    // An item that isn't in the map sends nothing. For the others the message number is also the
    // only value in the body.
    if (sub !== undefined) this.ofUser(sub, sub)
  }

  sendCurrencyExchange(toHappyBean: boolean, amount: number): void {
    const { GAME_CURRENCY_WEALTH: wealth, GAME_CURRENCY_HB: beans } = GameDefine
    // The body names the currency given away first: with `toHappyBean` true that is wealth, and
    // beans are the target.
    const [from, to] = toHappyBean ? [wealth, beans] : [beans, wealth]
    this.plain(op.GR_SUB_USER_GAME_CURRENCY_EXCHANGE, from, to, amount)
  }

  // The bank gets only the MD5 digests of passwords.

  sendLoginBank(password: string, type: number): void {
    // Starts the countdown before the packet goes out. Repeating the request starts the same
    // countdown afresh.
    this.expectAnswer(ROOM_SESSION_REQ_LOGIN_BANK)
    this.ofUser(op.GR_SUB_USER_LOGIN_BANK, md5Hex(password), u8(type))
  }

  sendWithdrawWealth(password: string, amount: number, verifyType: number): void {
    this.expectAnswer(ROOM_SESSION_REQ_WITHDRAW_WEALTH)
    // A server below protocol version 1.2 doesn't know verification by SMS, so the request falls
    // back to the password type. Other types pass unchanged.
    const unknownToServer = verifyType === UserDefine.BANK_VERIFY_TYPE_SMS && !this.isSupportBankVerifyBySMS()
    const verify = unknownToServer ? UserDefine.BANK_VERIFY_TYPE_PWD : verifyType
    this.numbered(op.GR_SUB_USER_WITHDRAW_BANK_WEALTH, md5Hex(password), amount, u8(verify), this.m_bankAccessToken)
  }

  sendDepositWealth(amount: number): void {
    this.expectAnswer(ROOM_SESSION_REQ_DEPOSITE_WEALTH)
    this.numbered(op.GR_SUB_USER_DEPOSIT_BANK_WEALTH, amount)
  }

  /**
   * Has no slot in `m_requestTimer`, so nothing here counts down for its answer.
   */
  sendObtainBankVerifyCode(): void {
    this.plain(op.GR_SUB_USER_OBTAIN_BANK_VERIFY_CODE)
  }

  sendUserSignMatch(): void {
    this.numbered(op.GR_SUB_USER_SIGN_MATCH)
  }

  sendQuitMatch(): void {
    this.plain(op.GR_SUB_USER_QUIT_MATCH)
  }

  sendSafeQuitMatch(): void {
    this.plain(op.GR_SUB_USER_SAFE_QUIT_MATCH)
  }

  sendCreateGameParty(name = ''): void {
    this.plain(op.GR_SUB_USER_CREATE_GAMEPARTY, name)
  }

  sendAutoMakeGameParty(): void {
    this.plain(op.GR_SUB_USER_AUTO_MAKE_GAMEPARTY)
  }

  sendQuitGameParty(): void {
    // Sends nothing while the player is unknown or isn't in a party.
    if (this.m_pMyself?.getGameParty()) this.plain(op.GR_SUB_USER_QUIT_GAMEPARTY)
  }

  sendInviteJoinGameParty(user: GameUser | null): void {
    // Someone who already has a party can't be invited, and an invitation needs a known sender, on
    // whom it is recorded below.
    if (!this.m_pMyself || !user || user.getGameParty()) return
    this.plain(op.GR_SUB_USER_INVITE_JOIN_GAMEPARTY, user.getId())
    this.m_pMyself.addInviteJoinGamePartyUser(user)
  }

  sendInviteJoinGamePartyAnswer(inviter: GameUser | null, accept: boolean): void {
    // If the inviter's party is gone, there is nothing left to join: no answer is sent and the
    // recorded invitation stays.
    if (!inviter?.getGameParty()) return
    this.plain(op.GR_SUB_USER_INVITE_JOIN_GAMEPARTY_ANSWER, inviter.getId(), accept)
    // The invitation is settled by a refusal as well as by an acceptance.
    if (this.m_pMyself) inviter.removeInviteJoinGamePartyUser(this.m_pMyself.getId())
  }

  sendCheckPlazaStatus(value: number): void {
    // One signed byte, so the value may be negative, from -128 to 127.
    this.plain(op.GR_SUB_USER_CHECK_PLAZA_STATUS, i8(value))
  }

  sendPlazaTeamContinueGame(): void {
    this.plain(op.GR_SUB_USER_PLAZA_TEAM_CONTINUE_GAME_PROMPT)
  }

  sendPlazaTeamContinueGameAnswer(targetId: number, agree: boolean): void {
    this.plain(op.GR_SUB_USER_PLAZA_TEAM_CONTINUE_GAME_PROMPT_ANSWER, targetId, agree)
  }

  /** Measures how long a message takes to another user's client and back. */
  sendGetNetSpeed(userId: number): void {
    if (this.m_mapNetSpeedTest.size >= MAX_NETSPEED_TESTS) return
    // This request doesn't set `m_sendRequestId` back. The id is also the key in the map, so the
    // caller has to set a new one for each test: a second test with the same id would replace the
    // entry of the first.
    this.request(this.m_sendRequestId, op.GR_MDM_USER, op.GR_SUB_USER_TEST_NET_REQUEST, [userId])
    this.m_mapNetSpeedTest.set(this.m_sendRequestId, { dwUserId: userId, dwTimeOut: NETSPEED_TEST_TIMEOUT })
  }

  sendFrameGameMetaData(entries: ReadonlyMap<string, string | number>): void {
    // Each entry becomes a key, a type byte and a value, after a 16-bit count. A map with `a` = 5
    // and `b` = 0.5 gives 2, `a`, the integer type, 5, `b`, the double type, 0.5.
    const body = [...entries].flatMap(([key, value]) => [key, ...metaValue(value)])
    this.request(0, op.GR_MDM_INFO, op.GR_SUB_INFO_GAME_METADATA, [u16(entries.size), ...body])
  }

  sendRoomSysMsg(type: number, value: number, text: string): void {
    this.ofMaster(op.GR_SUB_MASTER_SENDROOMMSG, u8(type), value, mfc(text))
  }

  sendGameSysMsg(type: number, value: number, text: string): void {
    this.ofMaster(op.GR_SUB_MASTER_SENDGAMEMSG, u8(type), value, mfc(text))
  }

  sendDismissGame(value: number): void {
    this.ofMaster(op.GR_SUB_MASTER_DISMISS_GAME, value)
  }

  /**
   * Each packet of this class leaves through here. Without a body, as in `getSystemTime`, only the
   * id and the two codes are passed on.
   */
  private request(id: number, main: number, sub: number, body?: readonly unknown[]): void {
    this.sendPacket(packetOf(id, main, sub, body))
  }

  /**
   * For user messages with the default request id; `plain` sends the same kind with the id 0.
   */
  private ofUser(sub: number, ...body: unknown[]): void {
    this.request(ROOM_DEFAULT_REQUEST_ID, op.GR_MDM_USER, sub, body)
  }

  private plain(sub: number, ...body: unknown[]): void {
    this.request(0, op.GR_MDM_USER, sub, body)
  }

  /** Sends a request with the id `m_sendRequestId`, and then sets `m_sendRequestId` back to the default. */
  private numbered(sub: number, ...body: unknown[]): void {
    this.request(this.m_sendRequestId, op.GR_MDM_USER, sub, body)
    // Must follow the sending, or the caller's id would be lost. The reset keeps one id from
    // marking two requests.
    this.m_sendRequestId = ROOM_DEFAULT_REQUEST_ID
  }

  private ofMaster(sub: number, ...body: unknown[]): void {
    this.request(ROOM_DEFAULT_REQUEST_ID, op.GR_MDM_MASTER, sub, body)
  }

  /**
   * Gives the slot its full time again. The slot must be below `ROOM_SESSION_REQ_COUNT`, because
   * there is no timer beyond that and the call would throw.
   */
  private expectAnswer(slot: number): void {
    this.m_requestTimer[slot]!.reset(REQUEST_TIMER_TIMEOUT)
  }
}
