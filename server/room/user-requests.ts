import { i8, i32, u8 } from '../../src/net/core/byte-archive'
import { GameDefine } from '../../src/net/defs/game-define'
import { gs_opcodes as op } from '../../src/net/defs/gs-opcodes'
import { gs_opdata } from '../../src/net/defs/gs-opdata'
import { ItemDef } from '../../src/net/defs/item-def'
import type { GameRecord, User } from '../users'
import type { Guest } from './guest'
import type { Handler, Handlers } from './requests'
import type { RoomTable } from './table'

const { INVALID_TABLE_ID } = GameDefine
const ITEM_USED = 0
const NO_ITEM = 2

/** `tooLow` or `tooHigh` if the player's coins don't fit the room, else 0. */
export function misfit({ user, room }: Guest, tooLow: number, tooHigh: number): number {
  const { beans } = user.profile
  if (beans < room.seed.minBeans) return tooLow
  return beans > room.seed.maxBeans ? tooHigh : 0
}

const answerSeat = (guest: Guest, result: number, requestId = 0) =>
  guest.line?.send(op.GR_MDM_USER, op.GR_SUB_R_USER_SITDOWN, [i32(result)], requestId)

/**
 * Gives the player a chair that the room chooses. If he has just played a hand with robots alone, he gets his old chair
 * again. Otherwise he gets a chair at a new table, even if he sits at another table already.
 */
const sitDown: Handler = (guest, body, requestId) => {
  const { room, table: previous } = guest
  const answer = (result: number) => answerSeat(guest, result, requestId)
  if (previous?.game.isPlaying) return answer(GameDefine.SIT_DOWN_ERR_GAME_ALREADY_START)
  if (body.u16() !== INVALID_TABLE_ID || previous?.box) return answer(GameDefine.SIT_DOWN_ERR_NOT_ALLOWED)
  const problem = misfit(guest, GameDefine.SIT_DOWN_ERR_YOUR_SCORE_TOO_LOW, GameDefine.SIT_DOWN_ERR_YOUR_SCORE_TOO_HIGH)
  if (problem) return answer(problem)
  if (previous?.awaitsNextHandOf(guest)) room.stepAway(guest)
  if (room.rejoin(guest)) return answer(GameDefine.SIT_DOWN_ERR_SUCCESS)
  const table = room.openTable()
  if (!table) return answer(GameDefine.SIT_DOWN_ERR_NO_TABLE)
  room.sitDown(guest, table, 0)
  room.fill(table)
  answer(GameDefine.SIT_DOWN_ERR_SUCCESS)
  // Closes the player's previous table, or fills it with robots, only after the answer. The client must learn first
  // that the player has left that table.
  if (previous) room.tidy(previous)
}

const matchTable: Handler = (guest, _body, requestId) => {
  const { room, table } = guest
  if (table?.game.isPlaying || table?.box) return
  const answer = (result: number) =>
    guest.line?.send(op.GR_MDM_USER, op.GR_SUB_R_USER_MATCH_TABLE, [u8(result)], requestId)
  const { MATCH_TABLE_ERR_NOT_FIT_ROOMSCORE: misfits } = GameDefine
  if (misfit(guest, misfits, misfits)) return answer(misfits)
  room.stepAway(guest)
  answer(GameDefine.MATCH_TABLE_ERR_SUCCESS)
  if (room.rejoin(guest)) return answerSeat(guest, GameDefine.SIT_DOWN_ERR_SUCCESS)
  room.match(guest, (other, isSeated) => {
    if (isSeated) answerSeat(other, GameDefine.SIT_DOWN_ERR_SUCCESS)
    else other.tell(op.GR_MDM_USER, op.GR_SUB_R_USER_MATCH_TABLE, u8(GameDefine.MATCH_TABLE_ERR_NO_TABLE))
  })
}

/** Sets up the private table that the lobby has reserved for its owner. */
const createBox: Handler = (guest, body) => {
  const { room } = guest
  const box = room.world.boxes.find(body.u32())
  const answer = (result: number) => guest.tell(op.GR_MDM_USER, op.GR_SUB_R_USER_CREATE_BOX, i8(result))
  if (!box || box.room !== room) return answer(gs_opdata.GAMEBOX_ERR_NOT_EXISTS)
  if (box.ownerId !== guest.user.id) return answer(gs_opdata.GAMEBOX_ERR_NO_RIGHT)
  if (box.table || guest.table) return answer(gs_opdata.GAMEBOX_ERR_CREATED_BOX)
  if (!box.setUp(body)) {
    room.world.boxes.close(box)
    return answer(gs_opdata.GAMEBOX_ERR_FAILED)
  }
  const table = room.openTable(box)
  if (!table) return answer(gs_opdata.GAMEBOX_ERR_NO_EMPTY_TABLE)
  answer(gs_opdata.GAMEBOX_ERR_SUCCESS)
  room.sitDown(guest, table, 0)
  answerSeat(guest, GameDefine.SIT_DOWN_ERR_SUCCESS)
  room.fillLater(table)
}

/** The chair that a friend gets at a private table, or -1 and the reason why he gets none. */
function boxChair(guest: Guest, table: RoomTable | null | undefined): [chair: number, result: number] {
  if (!table || table.room !== guest.room) return [-1, gs_opdata.GAMEBOX_ERR_NOT_EXISTS]
  if (guest.table || table.game.isPlaying || table.game.round > 0) return [-1, gs_opdata.GAMEBOX_ERR_TABLE_IN_PLAY]
  const chair = table.openChair
  return [chair, chair < 0 ? gs_opdata.GAMEBOX_ERR_TABLE_FULL : gs_opdata.GAMEBOX_ERR_SUCCESS]
}

const joinBox: Handler = (guest, body) => {
  const table = guest.room.world.boxes.find(body.u32())?.table
  const isBack = table && guest.table === table
  const [chair, result] = isBack ? [guest.chair, gs_opdata.GAMEBOX_ERR_SUCCESS] : boxChair(guest, table)
  if (table && chair >= 0 && !isBack) guest.room.sitDown(guest, table, chair)
  guest.tell(op.GR_MDM_USER, op.GR_SUB_R_USER_JOIN_BOX, i8(result))
}

/**
 * Ends a private table if the table's owner asks for it before the first hand. Later, the players must vote on it. The
 * owner's request then gets no answer: his client asks for the vote by itself when the hand begins.
 */
const dismissBox: Handler = (guest) => {
  const { table } = guest
  if (table?.box?.ownerId === guest.user.id && table.game.round === 0) guest.room.dismiss(table)
}

/**
 * Makes the handler for an item that resets a number of the player's record, such as his score. The item is used up,
 * and `clear` resets the number.
 */
const cleared =
  (itemId: number, clear: (record: GameRecord, user: User) => void): Handler =>
  (guest) => {
    const { user, room } = guest
    const isUsed = user.take(itemId)
    if (isUsed) {
      clear(user.record, user)
      room.tellRecords([guest])
    }
    guest.tell(op.GR_MDM_ITEM, op.GR_SUB_R_ITEM_USE, i32(isUsed ? ITEM_USED : NO_ITEM), itemId)
  }

export const userHandlers: Handlers = {
  [op.GR_SUB_USER_SITDOWN]: sitDown,
  [op.GR_SUB_USER_MATCH_TABLE]: matchTable,
  [op.GR_SUB_USER_CANCEL_MATCH_TABLE]: (guest) => {
    if (!guest.table) guest.stopWaiting()
  },
  [op.GR_SUB_USER_LOGOUT]: (guest) => guest.room.depart(guest, false),

  [op.GR_SUB_USER_CREATE_BOX]: createBox,
  [op.GR_SUB_USER_JOIN_BOX]: joinBox,
  [op.GR_SUB_USER_DISMISS_BOX]: dismissBox,

  [op.GR_SUB_USER_CLEARNEGGAMESCORE]: cleared(ItemDef.ITEM_ID_CLEAR_NEG_SCORE, (record) => {
    record.score = Math.max(0, record.score)
  }),
  [op.GR_SUB_USER_CLEARPOSGAMESCORE]: cleared(ItemDef.ITEM_ID_CLEAR_POS_SCORE, (record) => {
    record.score = Math.min(0, record.score)
  }),
  [op.GR_SUB_USER_CLEARFLEEROUND]: cleared(ItemDef.ITEM_ID_CLEAR_FLEE, (record) => {
    record.flee = 0
  }),
  [op.GR_SUB_USER_CLEAR_NEG_CHARM]: cleared(ItemDef.ITEM_ID_CLEAR_NEG_CHARM, (_record, user) => {
    user.change({ charm: Math.max(0, user.profile.charm) })
  }),
}
