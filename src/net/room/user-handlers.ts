/*
 * Applies the room's messages about users to the session and reports them through signals.
 * `userHandlers` picks a function by sub-opcode; the function reads its fields from the
 * `ByteArchive` and finds users by id in the session's room. Reads move the archive on, so they
 * must follow the order of the message, even inside an object literal or an argument list. The
 * handlers keep no state of their own: users, request timers, the bank token and pending speed
 * tests belong to the session, the plaza team to `theMyself`. Whether a signal fires before or
 * after a change decides what its listeners find.
 */
import type { ByteArchive } from '../core/byte-archive'
import { CustomSerializer } from '../core/custom-serializer'
import { eachEntry, notice } from '../core/wire'
import { GameDefine } from '../defs/game-define'
import { gs_opcodes as op } from '../defs/gs-opcodes'
import {
  gs_opdata,
  ROOM_SESSION_REQ_DEPOSITE_WEALTH,
  ROOM_SESSION_REQ_LOGIN_BANK,
  ROOM_SESSION_REQ_WITHDRAW_WEALTH,
} from '../defs/gs-opdata'
import { SIG_NAME as sig } from '../defs/sig-tag'
import { UserDefine } from '../defs/user-def'
import { theMyself } from '../lobby/model/plaza-user'
import { GameUser } from './model/game-user'
import type { RoomSession } from './room-session'
import { type Handler, type Handlers, ignore } from './wire'

/**
 * Goes with `sigUserChat`. Both users are objects from the session's room, because `chat` drops a
 * message if it can't find one of them.
 */
export interface ChatRecord {
  sendUser: GameUser
  recvUser: GameUser
  color: number
  msg: string
  chatType: number
}

export interface MatchReward {
  rewardId: number
  rewardName: string
  rewardType: number
}

/**
 * Makes a handler for messages that begin with a user's id. The handler ignores messages about users whom the room
 * doesn't have.
 */
const ofKnownUser =
  (handle: (session: RoomSession, user: GameUser, a: ByteArchive) => void): Handler =>
  (session, a) => {
    // The id is consumed here, so `handle` starts at the field after it.
    const user = session.getGameRoom().findUser(a.u32())
    if (user) handle(session, user, a)
  }

function login(session: RoomSession, a: ByteArchive): void {
  // The result decides what follows it: an error text, or the player's id, name and type. After a
  // failure no user is made and `m_pMyself` stays as it was.
  const [result] = a.pop(['int32'])
  if (result !== gs_opdata.LOGIN_ERR_SUCCESS) {
    session.doTrigger(sig.sigLoginError, result, a.text())
    return
  }

  const user = new GameUser(a.u32(), session.getGameRoom())
  user.setName(CustomSerializer.MfcLoadString(a))
  user.setUserType(a.i16())
  // The player joins the room and becomes `m_pMyself` before the signal, so that its listeners can
  // use both.
  session.getGameRoom().addUser(user)
  session.m_pMyself = user
  session.doTrigger(sig.sigLoginSuccess)
}

/**
 * Both numbers must be valid: a table without a chair doesn't count as a seat.
 */
const isSeat = (tableId: number, chairId: number) =>
  tableId !== GameDefine.INVALID_TABLE_ID && chairId !== GameDefine.INVALID_CHAIR_ID

/**
 * Compares only the bits under the mask, so that other bits in the same status don't hide an
 * onlooker.
 */
const looksOn = (status: number) => (status & GameDefine.ROOM_US_GAME_MASK) === GameDefine.ROOM_US_GAME_LOOKON

/**
 * Seats the user or makes him an onlooker, and sets his status. `getLastStatus` then gives the status that he had
 * before.
 */
function takeSeat(user: GameUser, tableId: number, chairId: number, status: number): void {
  if (looksOn(status)) user.lookon(tableId, chairId)
  else user.sitDown(tableId, chairId)
  user.setStatus(status, true)
}

/**
 * Moves a user to another seat or status. The order of the steps matters, because `GameFrame` compares his status with
 * his last status to tell what has happened.
 */
function moveUser(user: GameUser, tableId: number, chairId: number, status: number): void {
  let hasTable = user.getTableId() !== GameDefine.INVALID_TABLE_ID
  const leavesTable = tableId === GameDefine.INVALID_TABLE_ID
  // An onlooker who starts to play may keep his table and chair. Without this test he would count
  // as staying put and get a new status without going through `sitDown`.
  const stopsWatching = user.inLookon() && !looksOn(status)
  const staysPut = tableId === user.getTableId() && chairId === user.getChairId() && !stopsWatching

  // A change of seat is a departure and an arrival. A player at table 2, chair 1, who is sent to
  // chair 3 stands up here, and `hasTable` turns false so that `takeSeat` runs below. If the
  // message repeats chair 1, he skips both and only his status is set.
  if (hasTable && !leavesTable && !staysPut) {
    user.standUp()
    hasTable = false
  }
  // Leaving the table calls just `standUp` and doesn't use `status`.
  if (hasTable && leavesTable) user.standUp()
  else if (!hasTable && isSeat(tableId, chairId)) takeSeat(user, tableId, chairId, status)
  else user.setStatus(status)
}

function usersCome(session: RoomSession, a: ByteArchive): void {
  const room = session.getGameRoom()
  eachEntry(a, a.u16(), () => {
    const [id, tableId, chairId, status] = a.pop(['uint32', 'uint16', 'uint16', 'uint32'])
    // A record that can't be read in full leaves `status` undefined. Returning before the lookup
    // keeps such a user out of the room.
    if (status === undefined) return false

    // A user who is already in the room keeps his object, so that references to it stay valid and
    // a repeated record doesn't add him twice.
    let user = room.findUser(id)
    if (!user) {
      user = new GameUser(id, room)
      room.addUser(user)
    }
    if (isSeat(tableId, chairId)) takeSeat(user, tableId, chairId, status)
    // The session must know the field types by now; `TestRoom.login` sends them before the users.
    // Seat and fields are set before the signal, so that its listeners see both.
    const whole = user.updateField(a, session.m_vecUserFiledType)
    session.doTrigger(sig.sigUserCome, user)
    return whole
  })
}

function usersUpdate(session: RoomSession, a: ByteArchive): void {
  eachEntry(a, a.u16(), () => {
    const user = session.getGameRoom().findUser(a.u32())
    // The update of an unknown user must be read too, to find the next record.
    if (!user) return new GameUser().updateField(a, session.m_vecUserFiledType)

    const whole = user.updateField(a, session.m_vecUserFiledType)
    session.doTrigger(sig.sigUserUpdated, user)
    // The mask is cleared only after the signal, so that listeners can still tell which fields
    // this update has changed.
    user.clearUpdateMask()
    user.resetLastMatchInstance()
    return whole
  })
}

function chat(session: RoomSession, a: ByteArchive): void {
  const room = session.getGameRoom()
  const sendUser = room.findUser(a.u32())
  const recvUser = room.findUser(a.u32())
  if (!sendUser || !recvUser) return
  // The order of these properties is the order of reading: colour, text, type. Sorting them
  // differently would misread the message.
  const record: ChatRecord = {
    sendUser,
    recvUser,
    color: a.u32(),
    msg: CustomSerializer.MfcLoadString(a),
    chatType: a.u8(),
  }
  session.doTrigger(sig.sigUserChat, record)
}

function loginBank(session: RoomSession, a: ByteArchive): void {
  // The timer is reset whatever the result, so a refused login ends the wait too.
  session.m_requestTimer[ROOM_SESSION_REQ_LOGIN_BANK]!.reset(0)
  const [result] = a.pop(['int32'])
  // Only a successful answer carries this number; listeners get 0 otherwise.
  const value = result === UserDefine.LOGIN_BANK_ERR_SUCCESS ? a.i32() : 0
  // The token is optional and comes after the number. An answer without one leaves the earlier
  // token in place.
  if (result === UserDefine.LOGIN_BANK_ERR_SUCCESS && a.peek() > 0) session.m_bankAccessToken = a.text()
  session.doTrigger(sig.sigLoginBank, result, value)
}

/**
 * Makes the handlers for withdrawals and deposits, which differ only in the timer they reset and
 * the signal they fire.
 */
const bankAnswer =
  (slot: number, signal: number): Handler =>
  (session, a) => {
    session.m_requestTimer[slot]!.reset(0)
    session.doTrigger(signal, ...a.pop(['int32']))
  }

function matchResult(session: RoomSession, a: ByteArchive): void {
  const result = a.u8()
  const reward: MatchReward = { rewardId: a.u32(), rewardName: a.text(), rewardType: a.u8() }
  session.doTrigger(sig.sigMatchResult, result, reward)
}

// Stores the invitations between the player and other users. The message lists the users, but doesn't say who has
// invited whom. Only the leader of a party can invite. So a player with a party has invited these users, and a player
// without a party was invited by them.
function partyInvitations(session: RoomSession, a: ByteArchive): void {
  const me = session.getMyself()
  eachEntry(a, a.u16(), () => {
    const user = session.getGameRoom().findUser(a.u32())
    // A record is just an id, which has been read by now, so skipping a user leaves the archive at
    // the next record.
    if (!user || !me) return
    if (me.getGameParty()) me.addInviteJoinGamePartyUser(user)
    else user.addInviteJoinGamePartyUser(me)
  })
}

function partyInvitationAnswered(session: RoomSession, a: ByteArchive): void {
  const result = a.i8()
  const me = session.getMyself()
  const user = session.getGameRoom().findUser(a.u32())
  if (!user) return
  // A failed invitation is removed from the side where `partyInvitations` stores it, which is why
  // both functions test the player's party in the same way. The signal fires after success and
  // failure alike.
  if (me && result !== GameDefine.INVITE_JOIN_GAMEPARTY_ERR_SUCCESS) {
    if (me.getGameParty()) me.removeInviteJoinGamePartyUser(user.getId())
    else user.removeInviteJoinGamePartyUser(me.getId())
  }
  session.doTrigger(sig.sigInviteJoinGameParty, result, user)
}

function boxDismissed(session: RoomSession, a: ByteArchive): void {
  const [result] = a.pop(['int8'])
  // Fires while the users are still seated, so that listeners can look at the table as it was.
  session.doTrigger(sig.sigUserDismissBox, result)
  // If the room has refused to close, everybody keeps his seat.
  if (result !== gs_opdata.GAMEBOX_ERR_SUCCESS) return
  for (const user of session.getMyself()?.getTable()?.findAllUser() ?? []) user.standUp()
}

function netSpeedAnswer(session: RoomSession, a: ByteArchive): void {
  const user = session.getGameRoom().findUser(a.u32())
  // `delete` both checks and ends the test: a second answer with the same request id finds nothing
  // and fires no signal. The entry goes even if the user has left.
  const isPending = session.m_mapNetSpeedTest.delete(a.m_data.getRequestId())
  if (isPending && user) session.doTrigger(sig.sigNetSpeedTestAnswer, user, a.u32())
}

/**
 * Answers the speed test of another client by sending the packet back. The other client measures how long this takes.
 */
function netSpeedRequest(session: RoomSession, a: ByteArchive): void {
  // Only the opcode is changed here. The request id matters to the receiver, because
  // `netSpeedAnswer` finds its test by it.
  a.m_data.setOpcode(op.GR_MDM_USER, op.GR_SUB_USER_TEST_NET_ANSWER)
  session.sendPacket(a.m_data)
}

/**
 * Entries made with `notice` need no code of their own: they name a signal and the types of the
 * fields it passes on.
 */
export const userHandlers: Handlers = {
  [op.GR_SUB_R_USER_LOGIN]: login,
  [op.GR_SUB_R_USER_LOGINOTHERWHERE]: (session) => {
    // Closing comes first, so that listeners find the session already closed.
    session.close()
    session.doTrigger(sig.sigLoginOtherWhere)
  },
  [op.GR_SUB_R_USER_KICKEDOUTROOM]: (session, a) => {
    session.close()
    session.doTrigger(sig.sigKickedOutRoom, a.u8(), a.text())
  },

  [op.GR_SUB_R_USER_COME_EX]: usersCome,
  [op.GR_SUB_R_USER_UPDATE]: usersUpdate,
  [op.GR_SUB_R_USER_STATUS]: ofKnownUser((session, user, a) => {
    const [tableId, chairId, status] = a.pop(['uint16', 'uint16', 'uint32'])
    if (status === undefined) return
    // The user is moved before the signal, so that listeners see his new seat and status.
    moveUser(user, tableId, chairId, status)
    session.doTrigger(sig.sigUserStatusUpdated, user)
  }),
  [op.GR_SUB_R_USER_LEFT]: ofKnownUser((session, user) => {
    // The signal comes before the removal, so that listeners can still find the user in the room.
    session.doTrigger(sig.sigUserLeft, user)
    session.getGameRoom().removeUser(user.getId())
  }),
  [op.GR_SUB_R_USER_LOOKON]: notice(sig.sigLookonResult, 'int32'),
  [op.GR_SUB_R_USER_SITDOWN]: notice(sig.sigSitDownResult, 'int32'),
  [op.GR_SUB_R_USER_MATCH_TABLE]: notice(sig.sigMatchTable, 'uint8'),
  [op.GR_SUB_R_USER_MATCH_TABLE_AGAIN]: notice(sig.sigUserMatchTableAgain, 'int8'),
  [op.GR_SUB_R_USER_CUSTOM_TABLE]: notice(sig.sigCustomTable, 'uint8'),
  [op.GR_SUB_R_USER_KICKOUTDESK]: notice(sig.sigKickOutTable, 'int32'),
  [op.GR_SUB_R_USER_LESS_TABLE_MIN_SCORE_OPERATION]: notice(
    sig.sigUserLessTableMinScoreOperation,
    'uint32',
    'uint8',
    'int32',
  ),

  // Messages about private rooms, which the protocol calls boxes.
  [op.GR_SUB_R_USER_CREATE_BOX]: notice(sig.sigUserCreateBox, 'int8'),
  [op.GR_SUB_R_USER_JOIN_BOX]: notice(sig.sigUserJoinBox, 'int8'),
  [op.GR_SUB_R_USER_DISMISS_BOX]: boxDismissed,

  [op.GR_SUB_R_USER_CHAT]: chat,
  [op.GR_SUB_R_USER_WHISPER]: ofKnownUser((session, user, a) => {
    session.doTrigger(sig.sigUserWhisper, user, a.u32(), CustomSerializer.MfcLoadString(a))
  }),
  [op.GR_SUB_R_USER_SPEAKER]: ofKnownUser((session, user, a) => {
    session.doTrigger(sig.sigUserSpeaker, user, CustomSerializer.MfcLoadString(a))
  }),
  [op.GR_SUB_R_USER_SPEAKER_OVERALL]: notice(sig.sigUserSpeakerOverall, 'string', 'string'),
  [op.GR_SUB_R_USER_INVITE]: ofKnownUser((session, user, a) => {
    session.doTrigger(sig.sigUserInvite, user, a.u16())
  }),

  [op.GR_SUB_R_USER_LOGIN_BANK]: loginBank,
  [op.GR_SUB_R_USER_WITHDRAW_BANK_WEALTH]: bankAnswer(ROOM_SESSION_REQ_WITHDRAW_WEALTH, sig.sigBankWithdraw),
  [op.GR_SUB_R_USER_DEPOSIT_BANK_WEALTH]: bankAnswer(ROOM_SESSION_REQ_DEPOSITE_WEALTH, sig.sigBankDeposit),
  [op.GR_SUB_R_USER_GAME_CURRENCY_EXCHANGE]: notice(sig.sigCurrencyExchange, 'uint32'),

  [op.GR_SUB_R_USER_SIGN_MATCH]: notice(sig.sigSignMatch, 'uint32'),
  [op.GR_SUB_R_USER_QUIT_MATCH]: notice(sig.sigQuitMatch, 'uint32'),
  [op.GR_SUB_R_USER_MATCH_RESULT]: matchResult,

  [op.GR_SUB_R_USER_INVITE_JOIN_GAMEPARTY]: partyInvitationAnswered,
  [op.GR_SUB_R_USER_INVITE_JOIN_GAMEPARTY_INFO]: partyInvitations,
  [op.GR_SUB_R_USER_INVITE_JOIN_GAMEPARTY_REQ]: ofKnownUser((session, user) => {
    // Only a user with a party can invite, so a request from anyone else is dropped. The
    // invitation is stored on the inviter, as in `partyInvitations` for a player without a party.
    if (!user.getGameParty()) return
    const me = session.getMyself()
    if (me) user.addInviteJoinGamePartyUser(me)
    session.doTrigger(sig.sigInviteJoinGamePartyReq, user)
  }),
  [op.GR_SUB_R_USER_CREATE_GAMEPARTY]: ignore,
  [op.GR_SUB_R_USER_KICKEDOUT_GAMEPARTY_BYUSER]: ignore,
  [op.GR_SUB_R_USER_APPLY_JOIN_GAMEPARTY]: ignore,
  [op.GR_SUB_R_USER_APPLY_JOIN_GAMEPARTY_REQ]: ignore,
  [op.GR_SUB_R_USER_JOIN_GAMEPARTY]: ignore,
  [op.GR_SUB_R_USER_GAMEPARTY_DISMISSED]: ignore,

  [op.GR_SUB_R_USER_CHECK_PLAZA_STATUS]: notice(sig.sigUserCheckPlazaStatus, 'int8'),
  [op.GR_SUB_R_USER_PLAZA_TEAM_CHECK_OVER]: notice(sig.sigUserPlazaTeamCheckOver, 'uint8'),
  [op.GR_SUB_R_USER_PLAZA_TEAM_CONTINUE_GAME_PROMPT]: notice(sig.sigUserPlazaTeamContinueGame, 'uint32'),
  [op.GR_SUB_R_USER_PLAZA_TEAM_CONTINUE_GAME_PROMPT_ANSWER]: notice(
    sig.sigUserPlazaTeamContinueGameAnswer,
    'uint32',
    'bool',
  ),
  [op.GR_SUB_R_USER_PLAZA_TEAM_MEMBER_STATUS_CHANGED]: (session, a) => {
    const memberId = a.u32()
    // Without a team the whole chain is skipped, including the read of the status, but the signal
    // still fires.
    theMyself.getTeam()?.getTeamUser(memberId).setTeamStatus(a.i8())
    session.doTrigger(sig.sigSubUserPlazaTeamMemberStatusChanged, memberId)
  },
  [op.GR_SUB_R_USER_PLAZA_TEAM_STATUS_CHANGED]: (session, a) => {
    theMyself.getTeam()?.setTeamStatus(a.i8())
    session.doTrigger(sig.sigSubUserPlazaTeamStatusChanged)
  },

  [op.GR_SUB_R_USER_TEST_NET_ANSWER]: netSpeedAnswer,
  [op.GR_SUB_R_USER_TEST_NET_REQUEST]: netSpeedRequest,

  // Messages about props are ignored, because this client doesn't count props.
  [op.GR_SUB_R_USER_PROPS_OWN_DATA_LIST]: ignore,
  [op.GR_SUB_R_USER_PROPS_OWN_DATA_UPDATE]: ignore,
  [op.GR_SUB_R_USER_GAMEPROPS_UPDATE2]: ignore,
}
