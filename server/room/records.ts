/*
 * Builds the message bodies that describe a room, its guests and its private tables to clients. A
 * body opens with plain values in a set order, and variable parts follow as typed field blocks,
 * each value under its field id. The full record of a guest and the later updates draw on the same
 * two sources, the profile map and the play record, so a field has the same id in both. Nothing is
 * stored here: each call reads the current state.
 */
import { u16 } from '../../src/net/core/byte-archive'
import { type FieldValues, writeTyped } from '../../src/net/core/update-mask'
import { mfc, written } from '../../src/net/core/wire'
import { GameDefine } from '../../src/net/defs/game-define'
import { UpdateDefine as Field } from '../../src/net/defs/update-define'
import { gameTableFields } from '../../src/net/room/model/game-table'
import { gameUserFields } from '../../src/net/room/model/game-user-fields'
import { optionsOf, type RoomSeed } from '../lobby/game-tree'
import { type FieldIds, type Profile, type User, valuesOf } from '../users'
import { CHAIR_COUNT } from './game-table'
import type { Guest } from './guest'
import type { RoomTable } from './table'

/**
 * A profile part that is missing here isn't shown in rooms, so a change to that part alone makes
 * `guestUpdate` return null.
 */
const profileFields: FieldIds = {
  nickname: Field.USER_GAME_FIELD_NICKNAME,
  gender: Field.USER_GAME_FIELD_GENDER,
  faceId: Field.USER_GAME_FIELD_FACE_ID,
  customFace: Field.USER_GAME_FIELD_CUSTOMFACE,
  wealth: Field.USER_GAME_FIELD_WEALTH,
  beans: Field.USER_GAME_FIELD_HAPPYBEAN,
  charm: Field.USER_GAME_FIELD_CHARM,
  vipGrade: Field.USER_GAME_FIELD_VIP_GRADE,
  gold: Field.USER_GAME_FIELD_GOLD,
}

/**
 * The record isn't part of `Profile`, so `changed` can't name it. `guestUpdate` therefore sends
 * all six values at once.
 */
const recordValues = ({ record }: User): FieldValues => ({
  [Field.USER_GAME_FIELD_SCORE]: record.score,
  [Field.USER_GAME_FIELD_WIN_ROUND]: record.win,
  [Field.USER_GAME_FIELD_LOST_ROUND]: record.lost,
  [Field.USER_GAME_FIELD_DRAW_ROUND]: record.draw,
  [Field.USER_GAME_FIELD_FLEE_ROUND]: record.flee,
  [Field.USER_GAME_FIELD_BREAK_ROUND]: record.broken,
})

const typed = (values: FieldValues) => written((a) => writeTyped(a, gameUserFields, values))

/**
 * These values carry no field ids, so their order is part of the message.
 */
export const roomRecord = (seed: RoomSeed, tables: number) => [
  seed.gameId,
  seed.scoreType,
  u16(tables),
  u16(CHAIR_COUNT),
  mfc(),
  optionsOf(seed),
]

/**
 * `status` can combine two facts: a player who is playing (4) without a connection (256) is sent
 * as 260.
 */
export const seatOf = ({ user, table, chair, status }: Guest) => [
  user.id,
  u16(table?.id ?? GameDefine.INVALID_TABLE_ID),
  u16(chair),
  status,
]

/**
 * The id goes out twice: first in the seat part, then as a field in the typed block.
 */
export const guestRecord = (guest: Guest) => [
  ...seatOf(guest),
  typed({
    ...valuesOf(guest.user.profile, profileFields),
    ...recordValues(guest.user),
    [Field.USER_GAME_FIELD_NUMBER]: guest.user.id,
  }),
]

/**
 * The body of the message that tells a room which parts of a user's profile have changed; null if rooms show none of
 * the `changed` parts. Without `changed`, the message tells his score and how many hands he has won and lost.
 */
export function guestUpdate(user: User, changed?: (keyof Profile)[]): unknown[] | null {
  // An empty `changed` list still counts as given, so it selects the profile and not the record.
  const values = changed ? valuesOf(user.profile, profileFields, changed) : recordValues(user)
  return Object.keys(values).length > 0 ? [user.id, typed(values)] : null
}

/** The fields that only private tables use. */
export const boxFields = ({ box }: RoomTable) =>
  written((a) =>
    writeTyped(a, gameTableFields, {
      [Field.GAME_TABLE_FIELD_MINROUND]: box?.rounds ?? 1,
      [Field.GAME_TABLE_FIELD_OWNER_CHAIRID]: box?.ownerChair ?? GameDefine.INVALID_CHAIR_ID,
      [Field.GAME_TABLE_FIELD_ENABLE_IP_REPORT]: box?.reportsAddresses ?? false,
      [Field.GAME_TABLE_FIELD_BOX_CREATE_OPTION]: box?.additionalOptions ?? '',
    }),
  )
