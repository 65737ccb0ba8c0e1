/*
 * Applies the messages of a room's info channel to the session's `GameRoom` and tells listeners
 * through signals. `infoHandlers` adds its entries to those of `matchHandlers`, and each handler
 * takes its values from the archive in the order in which they were sent. The messages depend on
 * one another: `roomOption` makes the tables that the table messages look up, and `fieldTypes`
 * stores the type lists by which table records are decoded. A table update is signalled before its
 * update mask is cleared, so that listeners can still ask which fields changed.
 */
import type { ByteArchive } from '../core/byte-archive'
import { CustomSerializer } from '../core/custom-serializer'
import { readTyped } from '../core/update-mask'
import { eachEntry, notice } from '../core/wire'
import { GameDefine } from '../defs/game-define'
import { gs_opcodes as op } from '../defs/gs-opcodes'
import { SIG_NAME as sig } from '../defs/sig-tag'
import { matchHandlers } from './match-handlers'
import { readMatch, readMatchTail } from './match-option'
import type { RoomSession } from './room-session'
import { type Handlers, ignore } from './wire'

export interface IpReportEntry {
  IP: string
  userCount: number
  chairIds: number[]
}

/** Reads the room's options, which the room sends after each login, and creates all of its tables anew. */
function roomOption(session: RoomSession, a: ByteArchive): void {
  const room = session.getGameRoom()
  // Let all users stand up before the tables are replaced. Otherwise `sitDown` would ignore a user who gets the same
  // table and chair again, and the new table would lack him.
  for (const user of room.getGameUserMap().values()) user.standUp()

  // From here on the order of the reads is the layout of the message, so no read can be moved or
  // skipped. Arguments are evaluated from left to right, which keeps two reads in one call in
  // order too.
  room.setGameId(a.u32())
  const scoreType = a.u32()
  room.setScoreType(scoreType)
  room.createTable(a.u16(), a.u16())
  room.setWelcomeMsg(CustomSerializer.MfcLoadString(a))
  room.setRoomOption(a.u32())

  if (scoreType === GameDefine.ST_AUDITION) {
    room.setAuditionMode(a.u16())
    room.setAuditionId(a.u32())
  }
  // The match's id is read first, as the argument of `createMatch`, and `readMatch` goes on behind
  // it. `match` stays null for other score types, which turns off the match parts below.
  const match = scoreType === GameDefine.ST_MATCH ? readMatch(room.createMatch(a.u32()), a) : null
  if (room.hasRoomOption(GameDefine.ROOM_OPT_PLAY_IN_GAMEPARTY)) {
    room.setMaxGamePartyMember(a.u16())
    room.setGamePartyOption(a.u32())
  }
  // The parts from here on may be absent, so each is read only if data is left. The tail can't be
  // read in `readMatch`, because the party fields lie between the two.
  if (match && a.peek() > 0) readMatchTail(match, a)
  if (a.peek() > 0) eachEntry(a, a.u16(), () => room.addTableFilterText(a.text()))
  if (match && a.peek() > 0) match.setTopVisibleRank(a.u32())
}

function fieldTypes(session: RoomSession, a: ByteArchive): void {
  session.m_vecUserFiledType = a.read(a.u16())
  session.m_vecTableFiledType = a.read(a.u16())
}

function tables(session: RoomSession, a: ByteArchive): void {
  eachEntry(a, a.u16(), () => {
    const [id, status] = a.pop(['uint16', 'uint32'])
    const table = session.getGameRoom().getTable(id)
    // False is returned if the table is unknown or the status is missing. The fields of that
    // record are still unread then, so the next record can't be found.
    if (!table || status === undefined) return false
    table.setStatus(status)
    return table.updateField(a, session.m_vecTableFiledType)
  })
}

function tablesUpdate(session: RoomSession, a: ByteArchive): void {
  eachEntry(a, a.u16(), () => {
    const [id] = a.pop(['uint16'])
    const table = session.getGameRoom().getTable(id)
    // The update of an unknown table must be read too, to find the next record.
    if (!table) return readTyped(a, {}, {}, session.m_vecTableFiledType)

    const whole = table.updateField(a, session.m_vecTableFiledType)
    // Signal first: after `clearUpdateMask` a listener could no longer see which fields were
    // updated.
    session.doTrigger(sig.sigTableUpdated, table)
    table.clearUpdateMask()
    return whole
  })
}

function ipReport(session: RoomSession, a: ByteArchive): void {
  const entries: IpReportEntry[] = []
  eachEntry(a, a.u16(), () => {
    // `userCount` is also the length of the chair list that follows. A count of 2 followed by 0
    // and 3 gives `chairIds` [0, 3].
    const entry: IpReportEntry = { IP: a.text(), userCount: a.u16(), chairIds: [] }
    eachEntry(a, entry.userCount, () => {
      entry.chairIds.push(a.u16())
    })
    entries.push(entry)
  })
  session.doTrigger(sig.sigInfoIPReport, entries)
}

export const infoHandlers: Handlers = {
  ...matchHandlers,
  [op.GR_SUB_R_INFO_OPTION]: roomOption,
  [op.GR_SUB_R_INFO_UPDATE_FIELD_TYPE]: fieldTypes,
  [op.GR_SUB_R_INFO_INITFINISH]: (session) => {
    // Set before the signals, so that their listeners already find the session initialised. After
    // a reset, `GameFrame` waits for the second signal to fetch the player and his table again.
    session.m_bInitFinished = true
    session.doTrigger(sig.sigInfoInitFinished)
    session.doTrigger(sig.sigInfoInitReFinished)
  },
  [op.GR_SUB_R_INFO_AUDITION_ENDED]: (session) => {
    session.close()
    session.doTrigger(sig.sigKickedOutRoom, GameDefine.KICKED_OUT_ROOM_NONE, '海选已结束')
  },

  [op.GR_SUB_R_INFO_TABLE_INFO_EX]: tables,
  [op.GR_SUB_R_INFO_TABLE_INFO_UPDATE]: tablesUpdate,
  [op.GR_SUB_R_INFO_TABLESTATUS]: (session, a) => {
    const [id, status] = a.pop(['uint16', 'uint32'])
    const table = session.getGameRoom().getTable(id)
    if (!table || status === undefined) return
    table.setStatus(status)
    session.doTrigger(sig.sigTableStatusUpdated, table)
  },

  [op.GR_SUB_R_INFO_MESSAGE]: (session, a) => {
    session.doTrigger(sig.sigRoomMsg, a.u8(), a.u32(), CustomSerializer.MfcLoadString(a))
  },
  [op.GR_SUB_R_INFO_WEB_MESSAGE]: notice(sig.sigWebMsg, 'string', 'uint32'),
  [op.GR_SUB_R_INFO_MATCHING_CHAIR_USER_COUNT_UPDATE]: notice(sig.sigMatchingChairUserCountUpdate, 'uint32'),
  [op.GR_SUB_R_INFO_IP_REPORT]: ipReport,

  [op.GR_SUB_R_INFO_GAMEPROPS_LIST]: ignore,
  [op.GR_SUB_R_INFO_DELETE_GAMEPROPS]: ignore,
}
