/*
 * Checks the two pure functions behind the replay screens: `rowOf`, which turns a listed hand into
 * a row or leaves it out, and `readGameCode`, which parses a typed code. The hands are seen from
 * player 8.
 */
import { expect, test } from 'vitest'
import { readGameCode } from './game-code'
import { type ReplayRecord, type RoomKind, rowOf } from './records'

const room = { playMethod: 3, roomTypeName: '中级' }
/**
 * The rank is the user id minus 6, so player 8 comes second. All players share one score.
 */
const record = (result_score: number, users = [7, 8, 9, 10]): ReplayRecord => ({
  game_round_key: 'k',
  game_room_id: 1,
  end_time: '2024-03-05 09:07:30',
  game_info: { players: users.map((user_id) => ({ user_id, result_score, rank: user_id - 6 })) },
})

test.each([
  [record(0), { roomName: '中级场', time: '结束：03/05 09:07', score: '+0', isWin: true, rank: 2 }],
  [record(-12345), { score: '-1.23万', isWin: false }],
  [{ ...record(1), end_time: 'soon' }, { time: '' }],
])('a row tells the hand from the player’s seat', (listed, row) => {
  expect(rowOf(listed, 8, room)).toMatchObject(row)
})

test.each<[string, ReplayRecord, RoomKind | null]>([
  ['three players', record(1, [7, 8, 9]), room],
  ['others', record(1, [1, 2, 3, 4]), room],
  ['nobody', { game_room_id: 1 }, room],
  ['an unknown room', record(1), null],
  ['a room without a grade', record(1), { playMethod: 5, roomTypeName: '' }],
])('a hand of %s is not listed', (_, listed, kind) => {
  expect(rowOf(listed, 8, kind)).toBeNull()
})

// A trailing underscore leaves the game part empty, so the usual game 218 applies. A fourth part
// is ignored.
test.each<[string, number | null]>([
  ...['abc', 'abc_', '_123', 'abc_12a', 'abc_123_x'].map((text): [string, null] => [text, null]),
  ['abc_123', 218],
  ['abc_123_', 218],
  ['abc_123_202_9', 202],
])('the code %s names game %s', (text, gameId) => {
  // Where `gameId` is null, the expected value is null too.
  expect(readGameCode(text, 218)).toEqual(gameId && { uuid: 'abc', mainUid: 123, gameId })
})
