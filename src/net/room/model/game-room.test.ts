/*
 * Tests the model of a room: its users, tables, parties and matches, and how they keep their links
 * to one another consistent. Each test starts with a fresh room of four tables with four chairs,
 * ids 0 to 3. Users are placed directly with `user`, or changed through `tell`, which takes the
 * same path as an update from the room. The number 65535 stands for no table, chair or match
 * instance.
 */
import { beforeEach, expect, test } from 'vitest'
import { ByteArchive, u16, u32 } from '../../core/byte-archive'
import { ClientPacket } from '../../core/client-packet'
import { writeLengthForm } from '../../core/length-update'
import { type FieldValues, writeTyped } from '../../core/update-mask'
import { GameDefine } from '../../defs/game-define'
import { UpdateDefine } from '../../defs/update-define'
import { GameParty, gamePartyFields } from './game-party'
import { GameRoom } from './game-room'
import { gameTableFields } from './game-table'
import { GameUser } from './game-user'
import { gameUserFields } from './game-user-fields'

let room: GameRoom

beforeEach(() => {
  room = new GameRoom(5)
  room.createTable(4, 4)
})

/**
 * Adds a user to the room, and seats him only if `seat` is given.
 */
function user(id: number, seat?: [table: number, chair: number]): GameUser {
  const made = new GameUser(id, room)
  room.addUser(made)
  if (seat) made.sitDown(...seat)
  return made
}

/** Updates a user with new values, as a message from the room does. */
function tell(target: GameUser, values: FieldValues): void {
  // The values are written to an archive and read back from it, so `updateField` does its real
  // decoding and sets the update mask.
  const archive = new ByteArchive(new ClientPacket())
  writeTyped(archive, gameUserFields, values)
  target.updateField(archive, [])
}

test('a new user is free, and goes by its id and the common name', () => {
  const made = new GameUser(7, room)
  expect([made.getNickName(), made.getNumber(), made.getTableId(), made.inFree(), made.getClientStatus()]).toEqual([
    '游戏玩家',
    7,
    65535,
    true,
    1,
  ])
})

test('the status word holds the game status and flags, and remembers what it was', () => {
  const made = user(1)
  // 258 is 256 + 2: the low part is the game status, ready, and 256 is the offline flag.
  made.setStatus(258)
  expect([made.inReady(), made.isOffLine(), made.getClientStatus(), made.getLastStatus()]).toEqual([true, true, 19, 0])
  // Neither call changes the last status, which is still 0. The first passes true, so 258 isn't
  // remembered; the second sets the status that he already has.
  made.setStatus(1, true)
  made.setStatus(1)
  expect(made.getLastStatus()).toBe(0)
  made.setStatus(2)
  expect(made.getLastGameStatus()).toBe(GameDefine.ROOM_US_GAME_SIT)
})

test('rates are ten-thousandths of all rounds', () => {
  const made = user(1)
  // Without any rounds the rate is 0, not the NaN of a division by zero.
  expect(made.getWinRate()).toBe(0)
  // Three wins and one loss give 3/4 and 1/4 of 10,000. One of the five results therefore doesn't
  // count as a round for the rates, but its points do count: 5 × 5 = 25.
  for (const result of [1, 1, 1, 2, 0]) made.updateScore(result, 5)
  expect([made.getWinRate(), made.getLostRate(), made.getScore()]).toEqual([7500, 2500, 25])
})

test('a user leaves one seat for another and remembers it', () => {
  const made = user(1, [2, 1])
  // There is no table 9, so he keeps his seat at table 2.
  made.sitDown(9, 0)
  expect([made.getTableId(), made.getChairId(), made.inSit()]).toEqual([2, 1, true])
  made.sitDown(3, 0)
  expect([made.getTableId(), made.getLastTableId(), made.getLastChairId()]).toEqual([3, 2, 1])
  expect(room.getTable(2)?.getPlayerCount()).toBe(0)

  // Looking on gives up the chair at table 3. He is listed as a looker at table 2 and takes no
  // chair there.
  made.lookon(2, 1)
  expect([made.inLookon(), room.getTable(3)?.getChair(0), room.getTable(2)?.getLookerSet()]).toEqual([
    true,
    null,
    [made],
  ])
  made.standUp()
  expect([made.inFree(), made.getTable(), room.getTable(2)?.getLookerCount()]).toEqual([true, null, 0])

  // Here he sits on a chair while his status says that he looks on. `standUp` must still empty the
  // chair, or the table would keep a user who has left.
  made.sitDown(2, 1)
  made.setStatus(GameDefine.ROOM_US_GAME_LOOKON)
  made.standUp()
  expect([made.inFree(), room.getTable(2)?.getChair(1)]).toEqual([true, null])
})

test('who takes an occupied chair frees its user', () => {
  const before = user(1, [0, 2])
  const after = user(2, [0, 2])
  const watching = user(3)
  // A looker at the same chair doesn't drive out its user. `findAllUser` lists the seated user
  // before the looker.
  watching.lookon(0, 2)
  expect([before.inFree(), before.getChairId(), room.getTable(0)?.findAllUser()]).toEqual([
    true,
    65535,
    [after, watching],
  ])
})

test('an empty chair is found wherever it is, and none when there is none', () => {
  const table = room.getTable(0)!
  // The gap lies between taken chairs, so neither the number of players nor the last taken chair
  // would lead to it.
  for (const chair of [0, 1, 3]) user(chair + 1, [0, chair])
  expect(table.findEmptyChair()).toBe(2)
  user(9, [0, 2])
  expect([table.findEmptyChair(), table.hasEmptyChair()]).toEqual([65535, false])
})

test('tables fill up: the fullest open one comes first', () => {
  // Counts on across the tables, because the twelve users need different ids.
  let id = 0
  ;[4, 2, 3, 3].forEach((players, table) => {
    for (let chair = 0; chair < players; chair++) user(++id, [table, chair])
  })
  // Table 0 is full. Tables 2 and 3 tie with three players each, and the lower id wins.
  // `changeTable(2)` passes over table 2 and gives table 3.
  expect([room.findEmptyChairTable()?.getId(), room.changeTable(2)?.getId()]).toEqual([2, 3])
  // A table that is playing is passed over although it has an empty chair.
  room.getTable(2)?.setStatus(GameDefine.TABLE_STATUS_PLAYING)
  expect([room.findEmptyChairTable()?.getId(), room.findEmptyTable()]).toEqual([3, null])
})

test('tables are made all at once or one by one', () => {
  // Nothing is made for 65535, so the room still ends at table 3.
  expect([room.createTable(65535), room.getTable(4)]).toEqual([null, null])
  expect([room.createTable(4)?.getChairCount(), room.getTableCount()]).toEqual([4, 5])
})

test('a table takes its update, and tells when it broke off', () => {
  const table = room.getTable(0)!
  const archive = new ByteArchive(new ClientPacket())
  // Field 4 lands at index 1 of `m_gameData`, and the entries around it keep their 0.
  writeTyped(archive, gameTableFields, { 0: '房', 4: -5, 9: true, 10: 'a=1' })
  expect(table.updateField(archive, [])).toBe(true)
  expect([table.getName(), table.m_gameData, table.isEnableIPReport(), table.getBoxCreateOption()]).toEqual([
    '房',
    [0, -5, 0, 0],
    true,
    'a=1',
  ])
  expect([table.isFieldUpdate(4), table.isFieldUpdate(5)]).toEqual([true, false])
  // This record can't be read to its end. The false that comes back is what the handlers of table
  // messages pass on to `eachEntry`.
  archive.push([u16(2), u32(0), u32(1)])
  expect(table.updateField(archive, [])).toBe(false)
})

test('users are found by id and name, the lowest id first', () => {
  // User 7 is added first, so a search in the order of arrival would find him instead of user 3.
  for (const id of [7, 3]) user(id).setName('小红')
  expect([room.findUser('小红')?.getId(), room.findUser(5), room.findUser('\0')]).toEqual([3, null, null])
  expect(room.findUserByNickname('游戏玩家')?.getId()).toBe(3)
})

test('a new connection forgets the options and keeps who and what is there', () => {
  user(1)
  room.setRoomOption(0x700)
  // All bits asked for must be set. 0x700 contains 0x300, but of 0x900 it has only 0x100 and lacks
  // 0x800.
  expect([room.hasRoomOption(0x300), room.hasRoomOption(0x900)]).toEqual([true, false])
  room.reset()
  expect([room.getRoomOption(), room.getTableCount(), room.findUser(1)?.getId()]).toEqual([0, 4, 1])
})

test('a party is led by the member whose id it names, and a user that leaves it remembers it for one update', () => {
  const party = new GameParty(30, room)
  room.addGameParty(party)
  const archive = new ByteArchive(new ClientPacket())
  // Names user 1 as leader before he exists, so `getLeader` gives null until he joins.
  writeLengthForm(archive, gamePartyFields, { [UpdateDefine.GAMEPARTY_FIELD_LEADER_ID]: 1 })
  party.updateField(archive.m_data)
  const [leader, guest] = [user(1), user(2)]
  guest.addInviteJoinGamePartyUser(leader)
  expect([party.getLeader(), leader.getInvitedJoinGamePartyUserCount()]).toEqual([null, 1])

  // Joining also withdraws the invitation, on the side of the guest who made it. One member
  // already fills the party, because this test sets no maximum for the room.
  tell(leader, { [UpdateDefine.USER_GAME_FIELD_GAMEPARTY_ID]: 30 })
  expect([leader.isGamePartyCreator(), party.isFull(), guest.getInviteJoinGamePartyUserCount()]).toEqual([
    true,
    true,
    0,
  ])

  // Ends the update in which he joined, so that the next one is only about leaving. The party he
  // left stays available until the mask is cleared again, which gives listeners time to read it.
  leader.clearUpdateMask()
  tell(leader, { [UpdateDefine.USER_GAME_FIELD_GAMEPARTY_ID]: 0 })
  expect([party.getUserCount(), leader.getGameParty(), leader.getLeftGameParty()]).toEqual([0, null, party])
  leader.clearUpdateMask()
  expect(leader.getLeftGameParty()).toBe(null)
})

test('a user enrols, finishes and leaves a match through its own fields', () => {
  const match = room.createMatch(1)
  match.createInstance(2)
  const [first, second] = [match.getInstance(0)!, match.getInstance(1)!]
  const made = user(1)
  const flags = UpdateDefine.USER_GAME_FIELD_MATCH_FLAGS
  const instance = UpdateDefine.USER_GAME_FIELD_MATCH_INST_INDEX

  tell(made, { [instance]: 0 })
  expect([made.getMatchInstance(), first.getMatchingUserCount()]).toEqual([first, 1])
  // Sent twice to show that the same flags take him out of the count only once: it goes from 1 to
  // 0 and stays there.
  tell(made, { [flags]: 3 })
  tell(made, { [flags]: 3 })
  expect(first.getMatchingUserCount()).toBe(0)
  // His flags move with him: instance 1 counts him as a matcher, but not among the matching users.
  tell(made, { [instance]: 1 })
  expect([first.getMatchingUserCount(), second.getMatcherCount(), second.getMatchingUserCount()]).toEqual([0, 1, 0])
  // Going from 3 to 1 drops the bit of value 2, and he counts as matching again.
  tell(made, { [flags]: 1 })
  expect(second.getMatchingUserCount()).toBe(1)
  tell(made, { [instance]: 65535 })
  expect([made.getMatchInstance(), second.getMatcherCount()]).toEqual([null, 0])
})
