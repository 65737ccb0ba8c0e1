/*
 * Turns what the server knows of a user into the bodies of messages for the client: profile,
 * items, slots, quests, score and VIP standing. Records describe a whole state, while updates tell
 * of a change. The functions only read the user, so a caller must change him first and build the
 * message afterwards.
 */
import { i64, u16, u64 } from '../../src/net/core/byte-archive'
import { GameDefine } from '../../src/net/defs/game-define'
import { UpdateDefine as Field } from '../../src/net/defs/update-define'
import { questFields } from '../../src/net/lobby/model/quest'
import { userGameInfoFields } from '../../src/net/lobby/model/user-game-info'
import { userFields } from '../../src/net/lobby/model/user-profile'
import { type FieldIds, type Profile, type QuestState, type User, valuesOf } from '../users'
import { bytes, sized, update } from './wire'

/** The number by which messages name the operator's only VIP programme. Payments earn points in this programme. */
const VIP_SCHEME = 2

/**
 * The full record and the later updates both go through this map, so a property has the same field
 * number in each.
 */
const profileFields: FieldIds = {
  account: Field.USER_FIELD_NAME,
  nickname: Field.USER_FIELD_NICKNAME,
  gender: Field.USER_FIELD_GENDER,
  faceId: Field.USER_FIELD_FACE_ID,
  customFace: Field.USER_FIELD_CUSTOMFACE,
  wealth: Field.USER_FIELD_WEALTH,
  beans: Field.USER_FIELD_HAPPYBEAN,
  gold: Field.USER_FIELD_GOLD,
  diamond: Field.USER_FIELD_DIAMOND,
  tickets: Field.USER_FIELD_AWARD_TICKET,
  charm: Field.USER_FIELD_CHARM,
  vipGrade: Field.USER_FIELD_VIP_GRADE,
  bindMobile: Field.USER_FIELD_IF_BIND_MOBILE,
}

/**
 * The id and the bank flag are added by hand because they aren't part of the profile. The client
 * learns only whether a bank password is set, not the password.
 */
export const userRecord = (user: User) =>
  update(userFields, {
    ...valuesOf(user.profile, profileFields),
    [Field.USER_FIELD_NUMBER]: user.id,
    [Field.USER_FIELD_BANK_PWD_INITED]: user.bankPassword !== null,
  })

export const userUpdate = (user: User, changed: (keyof Profile)[]) =>
  update(userFields, valuesOf(user.profile, profileFields, changed))

/** One entry of the list of items that a client gets after the login. */
export function itemRecord(user: User, itemId: number): Uint8Array {
  // An item that the user doesn't have is sent with count 0 and expiry 0.
  const { count = 0, expiry = 0 } = user.items.get(itemId) ?? {}
  return bytes(itemId, count, i64(expiry))
}

/**
 * The update for an item whose count or expiry has changed. The count comes twice: first in two bytes, for older
 * clients.
 */
export function itemUpdate(user: User, itemId: number): unknown[] {
  const { count = 0, expiry = 0 } = user.items.get(itemId) ?? {}
  // A count of 70000 goes out as 65535 in the two bytes and in full after the expiry. Without the
  // limit it wouldn't fit into them.
  return [itemId, u16(Math.min(count, 0xffff)), i64(expiry), count, i64(0), u64(0)]
}

/**
 * An empty slot is sent as item 0.
 */
export const slotRecord = (user: User, slotId: number) => sized(slotId, true, user.slots.get(slotId) ?? 0)

/**
 * The counts fill consecutive fields: `counts[0]` goes to `USER_QUEST_FIELD_EVENT1`, `counts[2]`
 * two fields further. Fractions are cut off, so 2.7 is shown as 2.
 */
export const questUpdate = (quest: QuestState) =>
  update(questFields, {
    [Field.USER_QUEST_FIELD_STATUS]: quest.status,
    [Field.USER_QUEST_FIELD_REWARD]: quest.rewarded,
    ...Object.fromEntries(quest.counts.map((count, i) => [Field.USER_QUEST_FIELD_EVENT1 + i, Math.floor(count)])),
  })

export const scoreRecord = ({ record }: User) =>
  update(userGameInfoFields, {
    [GameDefine.USER_GAME_ATTR_SCORE]: record.score,
    [GameDefine.USER_GAME_ATTR_WINROUND]: record.win,
    [GameDefine.USER_GAME_ATTR_LOSTROUND]: record.lost,
    [GameDefine.USER_GAME_ATTR_DRAWROUND]: record.draw,
    [GameDefine.USER_GAME_ATTR_FLEEROUND]: record.flee,
    [GameDefine.USER_GAME_ATTR_BREAKROUND]: record.broken,
  })

/** `now` in seconds. */
export const vipRecord = ({ vip }: User, now: number) =>
  sized(VIP_SCHEME, vip.point, vip.level, vip.level > 0 && vip.expiry <= now, i64(vip.expiry))

/**
 * Has no flag for an expired level, unlike `vipRecord`, and so doesn't need the time.
 */
export const vipUpdate = ({ vip }: User) => [VIP_SCHEME, vip.point, vip.level, '', i64(vip.expiry)]
