/*
 * Sends the message about the end of a hand and checks both the `HandEnd` record and the state
 * left on the client. `handEnd` builds the bytes, and `end` delivers them to a new table and picks
 * the record out of the events heard. `roomCtrl` and `GameInstance` are shared by all tables, so
 * `end` sets the parts of them that matter before each message.
 */
import { expect, test } from 'vitest'
import { roomCtrl } from '../../framework/session/room-ctrl'
import { u8, u16, u64 } from '../../net/core/byte-archive'
import { gs_opcodes as gs } from '../../net/defs/gs-opcodes'
import { GameInstance } from './game-instance'
import { opcodes as op } from './global-def'
import type { HandEnd } from './settlement'
import { bytes, cardList, TestTable } from './test-table'

const nothing = (count: number) => new Uint8Array(count)

interface End {
  reason?: number
  ranks?: number[]
  isBox?: boolean
  boxEnd?: boolean
  totals?: number[]
}

/**
 * The fields from `nothing(16)` to `nothing(1)` add up to the 152 bytes that the reader skips. In
 * a private room each chair adds a 32-bit number and a counted list of eight-byte entries: chair 0
 * has one entry, and the other three have none, which makes 3 * 5 = 15 bytes.
 */
const handEnd = ({
  reason = 0,
  ranks = [1, 2, 3, 4],
  isBox = false,
  boxEnd = false,
  totals = [10, 20, 30, 40],
}: End) => [
  ...[u8(reason), u16(3), 200, -200, 200, -200, bytes(...ranks)],
  ...[...cardList(), ...cardList(), ...cardList(), ...cardList(7, 8)],
  ...[...totals, nothing(4), 0, 0, 0, 0, bytes(0, 0, 0, 2)],
  ...[nothing(16), 4, nothing(32), 0, false, nothing(32), nothing(2), nothing(4), nothing(4 * 14), nothing(1)],
  ...(isBox ? [0, u8(1), nothing(8), nothing(15)] : []),
  ...[false, u8(5), u8(2), 0, 0, 0, 0, boxEnd, u64(1700000000000)],
]

/** A hand at whose end the winners' bombs count 3 and the losers' 2. */
function end(options: End, round = 1) {
  const table = new TestTable()
  table.frame(gs.GR_SUB_R_FRAME_GAMEINFO, u8(104), round)
  table.client.set({ _winBombTimes: 3, loseBombTimes: 2, isBoxMode: options.isBox ?? false, _infiniteBeans: 6 })
  table.client.toolStateMap = [{}, { 35: true }]
  // Must agree with `isBoxMode`: the reader uses that field for the message's layout, but this one
  // to recognize a dissolved ordinary room.
  roomCtrl.box = options.isBox ?? false
  GameInstance.instance.boxDismissEndData = null
  // Forgets earlier requests, so that only those caused by the end of the hand are compared.
  table.asked.length = 0
  table.game(op.SUB_S_GAME_END, ...handEnd(options))
  const event = table.heardEvents().find(([name]) => name === 'GameEnd')
  return { table, record: event?.[1] as HandEnd | undefined }
}

// The player's rank is the second number and his partner's the fourth; their sum selects the
// outcome. In the first row 1 + 2 = 3 gives `winType` 0 and `rate` 4, and the winners' bomb factor
// 3 applies.
test.each([
  [[3, 1, 4, 2], { isWin: true, winType: 0, rate: 4, bombTimes: 3, myRank: 1 }],
  [[1, 2, 3, 4], { isWin: false, winType: 3, rate: 2, bombTimes: 2 }],
  [[1, 2, 4, 3], { isWin: false, winType: 1, rate: 1 }],
  [[1, 3, 2, 4], { isWin: false, winType: 2, rate: 4 }],
  [[2, 4, 3, 1], { isWin: true, winType: 1, rate: 1 }],
])('ranks %j of the chairs, the player on the second', (ranks, outcome) => {
  expect(end({ ranks }).record).toMatchObject(outcome)
})

test('the record of a hand, and the table after it', () => {
  const { table, record } = end({})
  const { client } = table
  // `playerScore` starts with the player's own chair and goes on through chairs 1, 2, 3, 0, hence
  // -200 first.
  expect(record).toMatchObject({
    reason: 0,
    chairId: 3,
    myChairId: 1,
    infiniteBeans: 6,
    gameEndTime: 1700000000000,
    playerScore: [-200, 200, -200, 200],
  })
  expect(record).not.toHaveProperty('boxEnd')
  expect(record?.playerData.map(({ name, type }) => [name, type])).toEqual([
    ['小四', 0],
    ['我自己的名字', 1],
    ['小六小六小六小', 0],
    ['小五', 2],
  ])
  expect(record?.playerData[3]).toMatchObject({ cardList: [7, 8], cardNum: 2, totalScore: 40, state: 2, id: 5 })
  expect(client).toMatchObject({ isGameEnd: true, mainCardValue: [5, 2], _infiniteBeans: 0, toolStateMap: [] })
  expect(client.getGameScene()).toBe(0)
  // The scores are written after the chair's reset, so they survive while the rank is cleared.
  expect(table.chair(3)).toMatchObject({ rank: 0, lastScore: -200, totalScore: 40 })
  expect(table.asked).toEqual([['queryScore']])
})

test('a table that is dissolved', () => {
  const { table, record } = end({ reason: 1 })
  expect([record, table.client.getGameScene(), table.asked]).toEqual([undefined, 0, [['showToast', '游戏已经解散', 2]]])

  const box = { reason: 1, isBox: true }
  const kept = (options: End, round: number) => {
    const { table, record } = end(options, round)
    expect([record, table.client.getGameScene()]).toEqual([undefined, 0])
    return GameInstance.instance.boxDismissEndData
  }
  // In the first round, totals of zero mean that no hand was completed, so nothing is stored.
  // Totals other than zero are enough, even in round 1.
  expect(kept({ ...box, totals: [0, 0, 0, 0] }, 1)).toBeNull()
  expect(kept(box, 1)).not.toBeNull()
  // The room's regular last hand isn't stored, even with a later round and totals.
  expect(kept({ ...box, boxEnd: true }, 3)).toBeNull()
  expect(kept(box, 3)).toMatchObject({ reason: 1, boxEnd: false, playerScore: [-200, 200, -200, 200] })
  // Puts the shared flag back, so that it doesn't outlast this test.
  roomCtrl.box = false
})
