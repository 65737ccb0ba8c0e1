/*
 * Sends hand-built server messages to a `TestTable` and checks what the client has read from them.
 * `head` and `scene` list the fields in the order in which the readers take them, and `restore`
 * sends both between the game info and the finishing frame. A bare number stands for 32 bits,
 * while `u8` and `u16` mark narrower fields, so a wrong width shifts everything after it.
 */
import { expect, test } from 'vitest'
import { u8, u16 } from '../../net/core/byte-archive'
import { gs_opcodes as gs } from '../../net/defs/gs-opcodes'
import { opcodes as op } from './global-def'
import { bytes, cardList, chairs, NONE, TestTable } from './test-table'

/**
 * Fills in fields that the reader skips, so the count must be the sum of their widths:
 * `nothing(19)` in `head` covers three bools and four 32-bit numbers.
 */
const nothing = (count: number) => new Uint8Array(count)

/** The header of a classic room for beginners, where each player's double counts. */
const head = ({ playMode = 0, bombs = 0 } = {}) => [
  ...[u16(15), u16(1), 35],
  ...[u16(0), u16(1), 35, true, u16(0), u16(0)],
  ...[...cardList(), ...cardList(7, 8), ...cardList(), ...cardList()],
  ...[u16(0), 0, false, 500, 1, false, 3, false],
  ...[0, false, 10, 0, 0, 0, 11],
  ...[true, 1000, 2000, 34, u16(0), 35, u16(2), 1, 2, 1, 4],
  ...[9000, 1, nothing(2), false, 0, 0, nothing(6), u16(20), 5000, nothing(7)],
  ...[false, 35, 34, 350, 340, nothing(18)],
  ...[u8(14), true, u8(playMode), nothing(19), false, u8(bombs), 0, u8(3), u8(27), nothing(5)],
  ...[u8(0), nothing(7), u8(60), nothing(14), '', nothing(8), true],
]

/** A scene of a hand: the player holds two cards, his partner leads with a pair. */
const scene = (phase: unknown[], { isBox = false, bombs = [0, 0] } = {}) => [
  ...[100, ...chairs(10, 11, 12, 15), false, true, false, isBox, 0, 1, 2, -3, 4],
  ...[u16(1), u8(2), u8(14), u8(1)],
  ...[...cardList(0x15, 0x16), u8(0), ...chairs(NONE, 0, NONE, 0), ...chairs(0, 1, 2, 3), ...chairs(0, 1, 2, 3)],
  ...[...phase, false, 1, ...bombs],
]

/** Sends the table's state to a player who has come back. */
function restore(number: number, body: unknown[], header = {}) {
  const table = new TestTable()
  // The phase has to be known first, because `readFrameScene` picks its branch by the client's
  // current scene.
  table.frame(gs.GR_SUB_R_FRAME_GAMEINFO, u8(number), 3)
  table.game(op.SUB_S_SCENE_HEAD, ...head(header))
  table.frame(gs.GR_SUB_R_FRAME_SCENE, ...body)
  table.frame(gs.GR_SUB_R_FRAME_INITFINISH)
  return table
}

test('what the room is like', () => {
  const free = [100, ...chairs(10, 11, 12, 15), false, true, false, true, 0, 0, 0, 0, 0, false]
  const table = restore(0, [...free, u16(0), u8(3), u8(4), u8(3)])
  // A free table has its own event, and the reader stops there without looking for a hand.
  expect(table.heardEvents()).toEqual([['GameFrameSceneBoxComplete'], ['GameInitFrameComplete']])
  const { client } = table
  expect(client).toMatchObject({
    firstOutTime: 15,
    leftOutCardTime: 15,
    revenue: 500,
    curRound: 3,
    roomMode: 11,
    promoteScore: 9000,
    superDoubleCard: { minDoubleMoney: 1000, minBuyMoney: 2000, itemId: 34, doubleTime: 0, mallItemId: 340 },
    playWithDoubleMode: true,
    jipaiqiId: 35,
    jipaiqiMallId: 350,
    goalScore: 14,
    promotionLevel: 3,
    lockHbNum: 1000,
    isRealTimeTip: true,
    boxTuoGuanTime: 60,
    baHongTaoMode: true,
    isBoxMode: true,
    toolStateMap: [{}, { 35: true }, {}, {}],
    userAllOutCards: [[], [7, 8], [], []],
    mainCard: [3, 4],
  })
  expect(client.playerList.map(({ chairData }) => chairData.doubleTimesGameTimes)).toEqual([1, 2, 1, 4])
  expect(table.chair(1).cardList).toEqual([])
})

test('play modes', () => {
  const modes = [0, 1, 4, 6].map((playMode) => restore(0, [], { playMode }).client)
  expect(modes.map(({ buxipai, playMode }) => [playMode, buxipai])).toEqual([
    [0, false],
    [1, false],
    [4, true],
    [6, false],
  ])
})

// Each row has the phase's number, its bytes, the client's fields and the fields of the partner on
// chair 3. Values by chair come in groups of four, so the partner's is the last of each:
// `chairs(9, 2, 8, 5)` gives him 5 cards.
test.each([
  [101, [u16(4)], { leftTime: 4 }, { dwCardNum: 27 }],
  [102, [bytes(0, 0, 0, 1), bytes(0, 0, 0, 9), bytes(0, 0, 0, 0x19), u16(5)], { leftTime: 5 }, { canJinGong: true }],
  [103, [bytes(0, 0, 0, 1), bytes(0, 0, 0, 1), bytes(0, 0, 0, 0x19), u16(6)], { leftTime: 6 }, { gongCard: 0x19 }],
  [
    104,
    [
      ...[u16(0), u16(3), u8(2), u8(7), bytes(0, 0, 0, 1), bytes(0, 0, 0, 2)],
      ...[...cardList(), ...cardList(), ...cardList(), ...cardList(0x17, 0x27)],
      ...[...cardList(), ...cardList(), ...cardList(), ...cardList(0x13)],
      ...[...chairs(9, 2, 8, 5), ...cardList(), bytes(0, 0, 0, 1), u16(7)],
    ],
    { leftOutCardTime: 7, curChairId: 0, maxChairId: 3, maxCardType: 2, friendChairId: 3 },
    { bTuoGuan: true, rank: 2, curOutCardList: [0x17, 0x27], lastOutCardList: [0x13], dwCardNum: 5, cardList: [] },
  ],
  [107, [u16(3), bytes(0, 0, 0, 1), ...chairs(0, 0, 0, 2)], { leftTime: 3 }, { maskDoubleTime: true, dwCardNum: 27 }],
])('back in scene %i', (number, phase, state, partner) => {
  const table = restore(number, scene(phase, { bombs: [3, 2] }))
  expect(table.heardEvents()).toEqual([['GameFrameSceneComplete'], ['GameInitFrameComplete']])
  // The banker on chair 1 belongs to the second team, whose level 14 becomes rank ((14 - 1) % 13)
  // + 1 = 1, and with the suit of hearts the wild card is 0x31. Bomb counts of 3 and 2 give 4 and
  // 3 under bomb type 0.
  expect(table.client).toMatchObject({ nowMainCard: 1, baiDaCard: 0x31, _winBombTimes: 4, loseBombTimes: 3, ...state })
  expect(table.chair(3)).toMatchObject({ totalScore: 4, ...partner })
  expect(table.chair(1).cardList).toEqual([0x15, 0x16])
})

test('bombs that multiply', () => {
  // Under bomb type 2 the 4 stays 4, while 0 becomes 1.
  const { client } = restore(101, scene([u16(4)], { bombs: [4, 0] }), { bombs: 2 })
  expect([client.getWinBombTimes(), client.getLoseBombTimes()]).toEqual([4, 1])
})
