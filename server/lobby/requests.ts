/*
 * Finds the handler for a request by its main opcode and sub opcode and holds the handlers for the
 * profile, the game tree, items, quests and slots. Those for the bank, private tables and teams
 * come from other modules and are merged in under the user opcode. A handler reads its arguments
 * from the body, acts on the visitor's user or lobby, and replies through `answer` or directly on
 * the visitor's line.
 */
import { type ByteArchive, i32, u16 } from '../../src/net/core/byte-archive'
import { CustomSerializer } from '../../src/net/core/custom-serializer'
import { eachEntry } from '../../src/net/core/wire'
import { lmb_opcodes as lmb } from '../../src/net/defs/lmb-opcodes'
import { UserDefine } from '../../src/net/defs/user-def'
import type { Profile } from '../users'
import { bankHandlers } from './bank-requests'
import { boxHandlers } from './box-requests'
import { gameRecord, messageRecord, nodeRecord, pagesOf, roomRecord, roomState } from './game-tree'
import { scoreRecord } from './records'
import { leaveTeam, teamHandlers } from './team-requests'
import type { Visitor } from './visitor'
import { sized } from './wire'

/** Sends an answer with the request's main opcode and id. */
export type Answer = (sub: number, ...body: unknown[]) => void
/**
 * Reading moves the body forward, so the reads must come in the order in which the client wrote
 * the values.
 */
export type Handler = (visitor: Visitor, body: ByteArchive, answer: Answer) => void
export type Handlers = { readonly [sub: number]: Handler }

const ITEM_USED = 0
const NO_ITEM = 2
const NOT_USABLE = 6

/**
 * An attribute that isn't listed here is ignored, which keeps a client from setting its own
 * wealth.
 */
const editableFields: { readonly [attribute: number]: 'gender' | 'faceId' } = {
  [UserDefine.USER_ATTR_GENDER]: 'gender',
  [UserDefine.USER_ATTR_FACE_ID]: 'faceId',
}

const modifyProfile: Handler = ({ user }, body) => {
  const values: Partial<Profile> = {}
  eachEntry(body, CustomSerializer.MfcLoadCount(body), () => {
    // Both parts of an entry are read even if the attribute is unknown, or the next entry would
    // start at the wrong place.
    const key = editableFields[body.u16()]
    const value = Number(CustomSerializer.MfcLoadString(body))
    // Values arrive as text. 255 is accepted, while 256, 1.5 and "abc" are dropped without an
    // answer. If an attribute comes twice, the last valid value counts.
    if (key && Number.isInteger(value) && value >= 0 && value <= 0xff) values[key] = value
  })
  if (Object.keys(values).length > 0) user.change(values)
}

/**
 * Sends the tree of games and rooms that the hall shows. The nodes of the tree come last, because the client builds the
 * tree as soon as the nodes arrive.
 */
const gameTree: Handler = ({ lobby, line }) => {
  const { games, rooms, nodes, messages = [] } = lobby.content
  const lists: [sub: number, records: Uint8Array[]][] = [
    [lmb.LMB_SUB_R_GAMETREE_GAMELIST, games.map(gameRecord)],
    [lmb.LMB_SUB_R_GAMETREE_ROOMLIST, rooms.map(roomRecord)],
    [lmb.LMB_SUB_R_GAMETREE_NODES, nodes.map(nodeRecord)],
  ]
  for (const [sub, records] of lists) {
    // The states go out after the rooms that they refer to and before the nodes, so that the tree
    // is built with the player numbers and options in place.
    if (sub === lmb.LMB_SUB_R_GAMETREE_NODES) {
      const states = rooms.flatMap((room) => sized(room.id, roomState(room, lobby.populationOf(room))))
      line.send(lmb.LMB_MDM_GAMEROOM, lmb.LMB_SUB_R_GAMEROOM_UPDATE_INFO2, [u16(rooms.length), ...states])
    }
    for (const page of pagesOf(records)) line.send(lmb.LMB_MDM_GAMETREE, sub, page)
  }
  for (const page of pagesOf(messages.map(messageRecord)))
    line.send(lmb.LMB_MDM_CONFIG, lmb.LMB_SUB_R_CONFIG_SYS_MSGS, page)
}

const useItem: Handler = ({ user, lobby }, body, answer) => {
  const itemId = body.u32()
  const effect = lobby.content.itemEffects?.[itemId]
  // The effect is looked up first, so an item that can't be used here isn't taken from the user.
  // `take` runs only for a usable item and tells whether he had one.
  const result = !effect ? NOT_USABLE : user.take(itemId) ? ITEM_USED : NO_ITEM
  answer(lmb.LMB_SUB_R_ITEM_USE, i32(result), itemId)
  if (result === ITEM_USED) effect?.(user)
}

/**
 * When merged groups share a sub opcode, the later one silently replaces the earlier, so the
 * numbers under one main opcode must differ.
 */
const handlers: { readonly [main: number]: Handlers } = {
  [lmb.LMB_MDM_USER]: {
    // Leaving comes first so that the team hears of it at once. A connection that merely breaks
    // keeps the place in the team for a while.
    [lmb.LMB_SUB_USER_LOGOUT](visitor) {
      leaveTeam(visitor)
      visitor.line.close()
    },
    [lmb.LMB_SUB_USER_MODIFYPROFILE]: modifyProfile,
    // The game's id is only echoed, since the user has one score record for all games.
    [lmb.LMB_SUB_USER_QUERY_GAME_PROFILE]: ({ user }, body, answer) =>
      answer(lmb.LMB_SUB_R_USER_QUERY_GAME_PROFILE, body.u32(), 0, scoreRecord(user)),
    ...bankHandlers,
    ...boxHandlers,
    ...teamHandlers,
  },
  [lmb.LMB_MDM_PLAZA]: { [lmb.LMB_SUB_PLAZA_QUERY_DISTRICT_GAMETREE]: gameTree },
  [lmb.LMB_MDM_MAIL]: { [lmb.LMB_SUB_R_MAIL_UNREAD_COUNT]: (visitor) => visitor.tellMail() },
  [lmb.LMB_MDM_ITEM]: { [lmb.LMB_SUB_ITEM_USE]: useItem },
  [lmb.LMB_MDM_QUEST]: {
    [lmb.LMB_SUB_QUEST_SHARE_WEIXIN]: ({ user }, body) => user.happened('share', body.u32()),
  },
  [lmb.LMB_MDM_EQUIPSLOT]: {
    // The slot is read before the item. `equip` runs before the answer is sent, so its slot update
    // reaches the client first.
    [lmb.LMB_SUB_EQUIPSLOT_EQUIP]: ({ user }, body, answer) =>
      answer(lmb.LMB_SUB_R_EQUIPSLOT_EQUIP, i32(user.equip(body.u32(), body.u32()) ? 0 : 1)),
    // Item 0 empties the slot.
    [lmb.LMB_SUB_EQUIPSLOT_UNWIELD]: ({ user }, body, answer) =>
      answer(lmb.LMB_SUB_R_EQUIPSLOT_UNWIELD, i32(user.equip(body.u32(), 0) ? 0 : 1)),
  },
}

/** The handler of a request from a user who has logged in. */
export const handlerOf = (main: number, sub: number): Handler | undefined => handlers[main]?.[sub]
