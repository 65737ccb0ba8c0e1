/*
 * Checks how rooms are filtered, ranked, picked by crowding and matched to a purse, using small
 * trees built for each case. A ranking case overrides parts of the second room, the player or the
 * query, then compares the whole order as one string, so it shows both which rooms drop out and
 * which come first. The later tables call the population, purse and property functions with plain
 * numbers and text. No case depends on another.
 */
import { expect, test } from 'vitest'
import { getRawRoomInfo, parseExtendProperties } from './node-props'
import { eggsToSpend } from './purse'
import { type Chooser, canAfford, chooseByPopulation, openRoomsOf, type QueryOptions, rankRooms } from './room-choice'
import { game, type RoomMarks, room, station } from './test-tree'

const [NOVICE, FAST_START, BOXES] = [2, 64, 4096]

/** `second` changes the classic game's second room. */
const tree = (second: RoomMarks) =>
  game(
    station(
      'classic',
      { props: 'PlayMethod=1' },
      room(11, { minScore: 1000, maxScore: 20000 }),
      room(12, { minScore: 10000, maxScore: 100000, ...second }),
      room(13, { minScore: 50000, maxScore: 500000 }),
    ),
    station('unshuffled', { props: 'PlayMethod=3' }, room(31, { minScore: 1000, maxScore: 20000 })),
  )

/**
 * His 15000 coins lie within the ranges of rooms 11, 12 and 31 but below the 50000 that room 13
 * needs, so 13 is absent unless a case changes the coins or ignores them.
 */
const player: Chooser = { happybean: 15000, wealth: 0, channel: 'release', isNovice: false }

// Room 31 usually comes last because `weightOf` assumes play method 1 when no last method is
// known, which puts 11 and 12 ahead by 20000. With 0 coins and `ignoreCurrency`, no room fits, so
// the order within a method turns round and the lowest room leads. An empty string means that no
// room is left.
test.each<[string, RoomMarks, Partial<Chooser>, QueryOptions, string]>([
  ['the highest classic room that fits comes first', {}, {}, {}, '12 11 31'],
  ['both ends of a range are in it', {}, { happybean: 100000 }, {}, '13 12'],
  ['too poor, whatever his gold eggs are worth', {}, { happybean: 999, wealth: 500 }, {}, ''],
  ['too poor, and the nearest room is asked for', {}, { happybean: 0 }, { ignoreCurrency: true }, '11 12 13 31'],
  ['too rich', {}, { happybean: 500001 }, {}, ''],
  ['a room that names no maximum', { maxScore: 0 }, { happybean: 500001 }, {}, '12'],
  ['closed', { opened: false }, {}, {}, '11 31'],
  ['in maintenance', { maintaining: true }, {}, {}, '11 31'],
  ['on the black list of all', { props: 'BlackList=all' }, {}, {}, '11 31'],
  ['hidden for this channel', { props: 'BlackList=Vivo,release' }, {}, {}, '11 31'],
  ['hidden for another channel', { props: 'BlackList=Vivo' }, {}, {}, '12 11 31'],
  ['of another game', { gameId: 232 }, {}, {}, '11 31'],
  ['a match', { scoreType: 4 }, { wealth: 15000 }, {}, '11 31'],
  ['the door to private rooms', { option: BOXES }, {}, {}, '11 31'],
  ['played for gold eggs', { scoreType: 2 }, { wealth: 15000 }, { scoreType: 2 }, '12'],
  ['hidden, but for novices', { option: NOVICE, props: 'BlackList=all' }, { isNovice: true }, {}, '12 11 31'],
  ['for novices, and he is none', { option: NOVICE, props: 'BlackList=all' }, {}, {}, '11 31'],
  ['a dark room outranks a wish', { props: 'RoomTag=9' }, {}, { favPlayMethod: 3 }, '12 31 11'],
  ['a wish outranks the last method', {}, {}, { favRoomType: '1', lastPlayMethod: 3 }, '31 11 12'],
  ['the method of the room that he comes from', {}, {}, { lastRoomId: 31 }, '31 12 11'],
  ['the very room that he comes from', {}, {}, { lastRoomId: 11, sameRoomFirst: true }, '11 12 31'],
  ['only the last method', {}, {}, { limitPlayMethod: true, lastPlayMethod: 3 }, '31'],
])('ranking: %s', (_, second, who, options, expected) => {
  const ranked = rankRooms(tree(second), { ...player, ...who }, { gameId: 218, ...options })
  expect(ranked.map((node) => node.getName()).join(' ')).toBe(expected)
})

// A room counts as full from 80% of its capacity, so 80 players are too many here and 60 are not.
// The expected number is the room's position in the list.
test.each<[string, RoomMarks[], number | undefined]>([
  ['the liveliest', [{ population: 10 }, { population: 60 }], 1],
  ['not one that is full', [{ population: 90 }, { population: 80 }, { population: 40 }], 2],
  ['the least crowded of full ones', [{ population: 90 }, { population: 85 }], 1],
  ['one without a capacity is never full', [{ population: 10 }, { population: 500, maxCapacity: 0 }], 1],
  ['not a closed one', [{ population: 60, opened: false }, { population: 10 }], 1],
  ['none in maintenance', [{ maintaining: true }], undefined],
])('of rooms that are entered as one: %s', (_, rooms, expected) => {
  // `FAST_START` keeps the station together as one candidate. Without it, `rankRooms` would go
  // down into the station and return its rooms.
  const group = station('group', { option: FAST_START }, ...rooms.map((marks, id) => room(id, marks)))
  expect(chooseByPopulation(openRoomsOf(group))?.getId()).toBe(expected)
  const ranked = rankRooms(game(group), player, { gameId: 218 })
  expect(ranked).toEqual(expected === undefined ? [] : [group])
})

// An egg is worth 20 coins: 800 + 10 * 20 reaches 1000, while 9 eggs give only 980. With 5000
// coins the eggs are left out, or they would push the balance over the maximum.
test.each([
  { happybean: 800, wealth: 10, fits: true },
  { happybean: 800, wealth: 9, fits: false },
  { happybean: 5000, wealth: 999, fits: true },
  { happybean: 5001, wealth: 0, fits: false },
])('$happybean coins and $wealth gold eggs in a room from 1000 to 5000: $fits', ({ fits, ...purse }) => {
  expect(canAfford(purse, getRawRoomInfo(room(11, { minScore: 1000, maxScore: 5000 }))!)).toBe(fits)
})

// From 1500 coins, the target needs 6500 / 20 = 325 eggs and the minimum 2500 / 20 = 125. So 200
// eggs are all spent, but 100 are kept.
test.each([
  ['up to the target', 1500, 400, 325],
  ['no more than he has', 1500, 200, 200],
  ['none when they would not get him in', 1500, 100, 0],
  ['none when nothing is missing', 4000, 400, 0],
])('gold eggs for a room from 4000 that recommends 8000: %s', (_, happybean, wealth, eggs) => {
  expect(eggsToSpend({ happybean, wealth }, 4000, 8000)).toBe(eggs)
})

// Pairs without a key or a value are dropped, the last duplicate wins, and a second `=` ends the
// value. Only `url` is decoded, and it stays as it is if its escapes are malformed.
test.each([
  ['a=&=b&c&d=1=2&d=3=4', { d: '3' }],
  ['url=a%3Db&other=a%3Db', { url: 'a=b', other: 'a%3Db' }],
  ['url=%E4%', { url: '%E4%' }],
])('properties %s', (text, expected) => {
  expect({ ...parseExtendProperties(text) }).toEqual(expected)
})
