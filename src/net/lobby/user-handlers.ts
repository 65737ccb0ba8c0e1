/*
 * Reads the lobby's answers about the player's account, bank, private rooms and aristocrat levels,
 * and passes them on as signals of the session. `userHandlers` joins four tables that are keyed by
 * sub-opcode. A handler takes its fields from the archive one after another, so the order of the
 * reads is the format of the message. What a handler stores, in `theMyself` or in the session, is
 * in place before its signal fires, so that listeners can look it up there.
 */
import { CustomSerializer } from '../core/custom-serializer'
import { serverNow } from '../core/server-clock'
import { eachEntry, eachRecord, notice } from '../core/wire'
import { gs_opdata } from '../defs/gs-opdata'
import { lmb_opcodes as lmb } from '../defs/lmb-opcodes'
import { SIG_NAME as SIG } from '../defs/sig-tag'
import { AristocratInfo, UserDefine } from '../defs/user-def'
import { GameBoxInfo } from './model/game-box-info'
import { theMyself } from './model/plaza-user'
import { UserGameInfo } from './model/user-game-info'
import { OWN_REQUEST } from './requests'
import type { Handler, Handlers } from './wire'

/**
 * One hit of a user search. The last two fields are optional, because a record may end before
 * them.
 */
export interface FoundUser {
  dwUserId: number
  strName: string
  dwFaceId: number
  dwNumber: number
  customFaceId?: string
  gender?: number
}

// Read results by `pop`. If a message is cut off before its result, `pop` gives undefined, while `i32` would give 0,
// which means success.

const login: Handler = (session, a) => {
  const [result] = a.pop(['int32'])
  // An error returns before `reset`, so a failed login leaves the data in `theMyself` as it was.
  if (result !== gs_opdata.LOGIN_ERR_SUCCESS) return session.doTrigger(SIG.sigLoginError, result, a.text())
  theMyself.reset()
  theMyself.setId(a.u32())
  theMyself.setAccount(CustomSerializer.MfcLoadString(a))
  theMyself.setUserType(a.i16())
  // The value isn't used, but it has to be read. Without this line, the session key would be read
  // from the wrong place.
  a.bool()
  theMyself.setSessionKey(a.text())
  theMyself.setLoginType(session.loginType)
  theMyself.setFirstLogin(a.bool())
  theMyself.setLastLoginTime(a.i64())
  session.doTrigger(SIG.sigLoginSuccess)
}

const accountHandlers: Handlers = {
  [lmb.LMB_SUB_R_USER_LOGIN]: login,

  [lmb.LMB_SUB_R_USER_UPDATE](session, a) {
    // `updateField` is an argument, so it runs before the signal fires. The mask is cleared only
    // afterwards; clearing it earlier would hide from listeners what this update set.
    session.doTrigger(SIG.sigUserUpdate, theMyself.updateField(a))
    theMyself.clearUpdateMask()
  },

  [lmb.LMB_SUB_R_USER_CREATE](session, a) {
    theMyself.updateField(a)
    session.doTrigger(SIG.sigUserCreate)
    theMyself.clearUpdateMask()
  },

  [lmb.LMB_SUB_R_USER_QUERY_GAME_PROFILE](session, a) {
    const gameId = a.u32()
    a.u32()
    // A game that is already known keeps its object, so code that holds the object sees the new
    // fields too.
    const info = theMyself.findUserGameInfo(gameId) ?? new UserGameInfo(gameId)
    theMyself.addUserGameInfo(info)
    info.updateField(a)
    session.doTrigger(SIG.sigUserQueryGameProfile, info)
    info.clearUpdateMask()
  },

  [lmb.LMB_SUB_R_USER_KICKED_OUT](session, a) {
    // Close first. If a listener connects again during the signal, a later `close` would end the
    // new connection.
    session.close()
    session.doTrigger(SIG.sigKickedOut, a.u8(), a.text())
  },

  [lmb.LMB_SUB_R_USER_LOGINOTHERWHERE](session) {
    session.close()
    session.doTrigger(SIG.sigLoginOtherWhere)
  },

  [lmb.LMB_SUB_R_USER_THOUSAND_FACES](session, a) {
    const labels = a.text()
    console.info(`查看标签-${labels}`)
    session.doTrigger(SIG.sigUserThousandFaces, labels)
  },

  [lmb.LMB_SUB_R_USER_SEARCH_USER](session, a) {
    a.text()
    const data: FoundUser[] = []
    eachRecord(a, a.u16(), (r) => {
      // Properties are evaluated from top to bottom, so their order here is the order on the wire.
      // Sorting them would mix up the fields.
      const user = { dwUserId: r.u32(), strName: r.text(), dwFaceId: r.u32(), dwNumber: r.i32() }
      // `peek` tells whether the record goes on. If it ends after `dwNumber`, both optional fields
      // stay absent instead of becoming made-up values.
      data.push(r.peek() > 0 ? { ...user, customFaceId: r.text(), gender: r.u8() } : user)
    })
    session.doTrigger(SIG.sigUserSearchUser, { data })
  },

  [lmb.LMB_SUB_R_USER_WEALTHROOM_LOCKED2]: notice(SIG.sigUserWealthRoomLocked, 'uint32', 'string'),
  [lmb.LMB_SUB_R_USER_SYNC_CUSTOM_DATA]: notice(SIG.sigSyncCustomData, 'string', 'string'),
}

/**
 * Makes a handler that reports an answer of the bank. Answers to requests that the player hasn't made himself are
 * ignored.
 */
const ownResult =
  (signal: number): Handler =>
  (session, a, packet) => {
    if (packet.getRequestId() === OWN_REQUEST) session.doTrigger(signal, ...a.pop(['int32']))
  }

/** Makes a handler for results of the asset bank. Only an error is followed by a text. */
const assetResult =
  (signal: number): Handler =>
  (session, a) => {
    // If the message ends before the code, `error` is undefined. That isn't 0, so the cut message
    // is reported as a failure.
    const [error] = a.pop(['uint32'])
    session.doTrigger(signal, error, error === 0 ? '' : a.text())
  }

const bankHandlers: Handlers = {
  [lmb.LMB_SUB_R_USER_LOGIN_BANK](session, a, packet) {
    const [result] = a.pop(['int32'])
    const ok = result === UserDefine.LOGIN_BANK_ERR_SUCCESS
    const wealth = ok ? a.i32() : 0
    // The token is kept whoever made the request; only the signal below is limited to the player's
    // own requests. After a failure, or if no token follows, the earlier token stays.
    if (ok && a.peek() > 0) session.bankAccessToken = a.text()
    if (packet.getRequestId() === OWN_REQUEST) session.doTrigger(SIG.sigLoginBank, result, wealth)
  },

  [lmb.LMB_SUB_R_USER_WITHDRAW_WEALTH]: ownResult(SIG.sigBankWithdraw),
  [lmb.LMB_SUB_R_USER_DEPOSIT_WEALTH]: ownResult(SIG.sigBankDeposit),
  [lmb.LMB_SUB_R_USER_CHECK_BANK_PASS_INIT]: notice(SIG.sigCheckBankPassInit, 'bool'),
  [lmb.LMB_SUB_R_USER_INIT_BANK_PASS]: notice(SIG.sigInitBankPass, 'int32'),
  [lmb.LMB_SUB_R_USER_MODIFY_BANK_PASS]: notice(SIG.sigModifyBankPass, 'int32'),
  [lmb.LMB_SUB_R_USER_MODIFY_PASSWORD]: notice(SIG.sigModifyPassword, 'int32'),

  [lmb.LMB_SUB_R_USER_ASSET_BANK_GET_BALANCE](session, a) {
    const [error] = a.pop(['uint32'])
    // Both branches fill the same four positions: code, text, u16, u64. An error 5 therefore
    // arrives as 5, its text, 0, 0.
    if (error === 0) session.doTrigger(SIG.sigUserAssetBankGetBalance, error, '', a.u16(), a.u64())
    else session.doTrigger(SIG.sigUserAssetBankGetBalance, error, a.text(), 0, 0)
  },

  [lmb.LMB_SUB_R_USER_ASSET_BANK_DEPOSIT]: assetResult(SIG.sigUserAssetBankDeposit),
  [lmb.LMB_SUB_R_USER_ASSET_BANK_WITHDRAW]: assetResult(SIG.sigUserAssetBankWithdraw),
}

/**
 * Gives the player's box for this code, and creates and registers it if there is none. Callers
 * read new fields into the result, so a box that is already shown somewhere is updated in place.
 */
function boxOf(code: number): GameBoxInfo {
  const box = theMyself.findGameBoxInfo(code) ?? new GameBoxInfo(code)
  theMyself.addGameBoxInfo(box)
  return box
}

/**
 * Makes a handler for results about private rooms. Only a success is followed by ids. After a failure, the signal
 * carries 0 in place of each id.
 */
const boxResult =
  (signal: number, idCount: number): Handler =>
  (session, a) => {
    const [result] = a.pop(['int8'])
    const ok = result === gs_opdata.GAMEBOX_ERR_SUCCESS
    // With an `idCount` of 2, a success followed by 7 and 9 fires with the result, 7, 9, and a
    // failure with the result, 0, 0. A message cut off before its result counts as a failure.
    session.doTrigger(signal, result, ...Array.from({ length: idCount }, () => (ok ? a.u32() : 0)))
  }

const boxHandlers: Handlers = {
  [lmb.LMB_SUB_R_USER_CREATE_BOX]: boxResult(SIG.sigUserCreateBox, 2),
  [lmb.LMB_SUB_R_USER_JOIN_BOX]: boxResult(SIG.sigUserJoinBox, 2),
  [lmb.LMB_SUB_R_USER_QUERY_BOX]: boxResult(SIG.sigUserQueryBox, 3),

  [lmb.LMB_SUB_R_USER_QUERY_CREATED_BOX_LIST](session, a) {
    const boxes: GameBoxInfo[] = []
    eachRecord(a, a.u16(), (r) => {
      const box = boxOf(r.u32())
      box.updateField(r)
      // The signal below names at most one box, so the mask of each box is cleared at once.
      box.clearUpdateMask()
      boxes.push(box)
    })
    const last = boxes.at(-1) ?? null
    // The code is given only for a list of exactly one box. No boxes give 0 and null; three boxes
    // give 0 and the third box.
    session.doTrigger(SIG.sigQueryGameBoxInfo, boxes.length === 1 ? last?.getBoxCode() : 0, last)
  },

  [lmb.LMB_SUB_R_USER_UPDATE_BOX_LIST](session, a) {
    eachEntry(a, a.u16(), () => {
      // The fields come before the code and the flag that decide what to do with them, so they are
      // set aside as a record and read later, or not at all.
      const update = a.record(a.u16())
      const code = a.u32()
      const present = a.bool()
      // A box that is gone is only looked up, because `boxOf` would create it just to remove it.
      const box = present ? boxOf(code) : theMyself.findGameBoxInfo(code)
      // This ends only the current entry. Its parts have all been read by now, so the next entry
      // starts at the right place.
      if (!box) return
      if (present) box.updateField(update)
      session.doTrigger(SIG.sigUpdateGameBoxInfo, box, present)
      box.clearUpdateMask()
      // Remove the box after the signal, so that a listener can still find it by its code.
      if (!present) theMyself.removeGameBoxInfo(code)
    })
  },
}

const aristocratHandlers: Handlers = {
  [lmb.LMB_SUB_R_USER_QUERY_ARISTOCRAT_INFO](_session, a) {
    eachEntry(a, a.u16(), () => {
      // Unused, but it stands before the scheme's id in each entry and must be read.
      a.u16()
      const schemeId = a.u32()
      const info = new AristocratInfo()
      info.point = a.u32()
      info.level = a.u32()
      info.isFrozen = a.bool()
      info.expirdate = a.i64()
      theMyself.setAristocratInfo(schemeId, info)
    })
  },

  [lmb.LMB_SUB_R_USER_UPDATE_ARISTOCRAT_INFO](session, a) {
    const schemeId = a.u32()
    const previous = theMyself.getAristocratInfoById(schemeId)
    // A new object is filled, because the signal also carries `previous`, which must keep its old
    // values for comparison.
    const info = new AristocratInfo()
    info.assign(previous)
    info.point = a.u32()
    info.level = a.u32()
    const packages = a.text()
    // A message without a date keeps the one copied from `previous`. The date is in seconds and
    // `serverNow` in milliseconds: with a date of 500, the level is frozen once the clock reaches
    // 500000.
    if (a.peek() > 0) info.expirdate = a.i64()
    // An `expirdate` of 0 means that the level never expires.
    info.isFrozen = info.expirdate > 0 && serverNow() / 1000 >= info.expirdate
    theMyself.setAristocratInfo(schemeId, info)
    session.doTrigger(SIG.sigUpdateAristocratInfo, schemeId, packages, previous)
  },

  [lmb.LMB_SUB_R_USER_QUERY_ARISTOCRAT_LEVEL_DATA](_session, a) {
    eachEntry(a, a.u16(), () => {
      a.u16()
      // Arguments are evaluated from left to right, which gives the order on the wire: scheme,
      // level, date.
      theMyself.setAristocratLevelData(a.u32(), { level: a.u32(), expirdate: a.i64() })
    })
  },

  [lmb.LMB_SUB_R_USER_UPDATE_ARISTOCRAT_LEVEL_DATA](session, a) {
    const schemeId = a.u32()
    const levelData = { level: a.u32(), expirdate: a.i64() }
    theMyself.setAristocratLevelData(schemeId, levelData)
    session.doTrigger(SIG.sigUpdateAristocratLevelData, schemeId, levelData)
  },
}

/**
 * If two tables had the same sub-opcode, the later one would silently replace the earlier one.
 */
export const userHandlers: Handlers = {
  ...accountHandlers,
  ...bankHandlers,
  ...boxHandlers,
  ...aristocratHandlers,
}
