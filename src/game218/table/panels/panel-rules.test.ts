/*
 * Checks the pure rules behind the panels with tables of cases: unseen cards, possible straight
 * flushes, doubling, multipliers and the room line. The card cases go through `after`, which turns
 * a string of seen cards into the functions that `unseenCards` returns.
 */
import { expect, test } from 'vitest'
import { bytesOf, levelSeven } from '../../rules/cards-model-fixture'
import { doublingChoices } from './doubling'
import { totalMultiplier } from './multiplier'
import { privateRoomLine, roomLine } from './room-line'
import { unseenCards, WILD } from './unseen-cards'

/**
 * `told` is the level passed to `unseenCards`; 0 stands for a level that isn't known.
 */
const after = (seen: string, isEightWilds = false, told = 7) =>
  unseenCards(levelSeven(isEightWilds).idToCards(bytesOf(seen)), told, isEightWilds)

// The counts are in the order wild, 15, 14, ace, seven. In the second row one of two wild cards is
// gone, three of eight aces, and one of the six sevens that aren't wild: 1, 1, 2, 5, 5.
test.each([
  ['nothing seen', after(''), [2, 2, 2, 8, 6]],
  ['a wild card is not a seven', after('♥7 ♠7 ♠A ♠A ♦A ●R'), [1, 1, 2, 5, 5]],
  ['eight wild cards', after('♥7 ♠7 ♣7 ●B ●B', true), [5, 2, 0, 8, 0]],
  ['no level known', after('♠A', false, 0), [2, 2, 2, 7, 8]],
  ['a card gives the level away', after('♠7', false, 0), [2, 2, 2, 8, 5]],
])('unseen wild cards, jokers, aces and sevens: %s', (_, unseen, counts) => {
  expect([WILD, 15, 14, 1, 7].map(unseen.count)).toEqual(counts)
})

// Each row but the third uses up both wild cards. Any five cards in sequence include a five or a
// ten, so losing both copies of each rules out the whole suit. With the sixes and tens gone, only
// ace to five is left; with the fives and nines gone, only ten to ace.
test.each([
  ['every run needs a five or a ten', '♥7 ♥7 ♠5 ♠5 ♠T ♠T', 4, false],
  ['one copy is enough', '♥7 ♥7 ♠5 ♠5 ♠T', 4, true],
  ['a wild card fills the gap', '♥7 ♠5 ♠5 ♠T ♠T', 4, true],
  ['the ace begins a run', '♥7 ♥7 ♠6 ♠6 ♠T ♠T', 4, true],
  ['and ends one', '♥7 ♥7 ♠5 ♠5 ♠9 ♠9', 4, true],
  ['but not when it is gone', '♥7 ♥7 ♠5 ♠5 ♠9 ♠9 ♠A ♠A', 4, false],
  ['the hearts of the level are no natural cards', '♥7 ♥7 ♥4 ♥4 ♥Q ♥Q', 3, false],
  ['those of other suits are', '♥7 ♥7 ♠4 ♠4 ♠Q ♠Q', 4, true],
])('a straight flush that may still come: %s', (_, seen, suit, can) => {
  expect(after(seen).canStraightFlush(suit)).toBe(can)
})

// Both limits are inclusive, and a held card allows the super double even with too few coins for a
// plain one.
test.each([
  [799, 0, false, false],
  [799, 1, false, true],
  [800, 0, true, false],
  [800, 1, true, true],
  [1600, 0, true, true],
])('with %i coins and %i cards: double %s, super double %s', (coins, held, canDouble, canSuperDouble) => {
  expect(doublingChoices({ coins, held, minDoubleMoney: 800, minBuyMoney: 1600 })).toEqual({
    canDouble,
    canSuperDouble,
  })
})

test("each player's multiplier has his own doubling and the mean of the other side's", () => {
  const playerData = ([1, 0, 2, 0] as const).map((type, chair) => ({ type, doubleTimes: [2, 1, 4, 2][chair]! }))
  const end = { bombTimes: 1, rate: 1, rivalDoubles: [1, 2], playerData }
  // Chair 0 gets 2 × (1 + 2) / 2 = 3, and chair 1 gets 1 × (2 + 4) / 2 = 3.
  expect(playerData.map((player) => totalMultiplier(end, player))).toEqual([3, 3, 6, 6])
  expect(totalMultiplier({ ...end, bombTimes: 2, rate: 4 }, playerData[0]!)).toBe(24)
})

// The public lines end with two spaces, which are part of the expected text; the private ones
// don't.
test.each([
  [roomLine(31, 100), '底分: 100  不洗牌新手场  '],
  [roomLine(17, null), '经典场  '],
  [
    privateRoomLine(123456, { tuoguanTime: 15, isRealTimeTip: false, limitCardsTipCnt: 10, isPlayWithJinGong: true }),
    '房间号: 123456  托管15秒  剩10张报牌  有进还贡',
  ],
  [
    privateRoomLine(123456, { tuoguanTime: 0, isRealTimeTip: true, limitCardsTipCnt: 27, isPlayWithJinGong: false }),
    '房间号: 123456  无托管  实时报牌',
  ],
])('the line of a room: %s', (line, words) => expect(line).toBe(words))
