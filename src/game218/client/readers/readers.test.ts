/*
 * Feeds messages to a `TestTable` and checks the client's state, the seats and the events that
 * come out. The player sits on chair 1, so chairs 1, 2, 3 and 0 appear at views 0, 1, 2 and 3.
 * `heardEvents` hands over the events since its last call, so each check sees only what came after
 * the one before. Within a test the state carries over from message to message, and later
 * expectations rest on earlier ones.
 */
import { expect, test, vi } from 'vitest'
import { u8, u16 } from '../../../net/core/byte-archive'
import { packetOf } from '../../../net/core/wire'
import { useErrorSink } from '../../../platform/base/errors'
import { seeded } from '../../../platform/base/random'
import { GameShare, opcodes as op } from '../global-def'
import { bytes, cardList, chairs, handStart, NONE, TestTable } from '../test-table'
import { readers } from './index'

/** A play: the next chair, who played, his cards. */
const plays = (next: number, chair: number, ...cards: number[]) => [
  ...[u16(next), u16(chair), u8(cards.length), u8(cards[0]!), ...cardList(...cards)],
  ...[false, 200, 2],
]
/**
 * A `holder` of NONE means that everybody has passed and the next player leads freely.
 */
const passes = (next: number, chair: number, holder: number) => chairs(next, chair, holder)

test('a hand, from the deal to a lead that is taken over', () => {
  const table = new TestTable()
  const { client } = table
  // A leftover from an earlier hand, which the start has to set back to 1.
  client._winBombTimes = 4
  table.game(op.SUB_S_GAME_START, ...handStart())
  expect(client).toMatchObject({
    baseScore: 100,
    mainCardValue: [2, 5],
    mainCard: [2, 5],
    nowMainCard: 5,
    baiDaCard: 0x35,
    _winBombTimes: 1,
    curRound: 1,
    selfStartWealth: 6000,
    strRoundKey: 'key',
    curChairId: NONE,
  })
  table.game(op.SUB_S_DIS_CARD, ...cardList(0x15, 0x15, 0x16))
  // The deal gives each chair a count of 27, even though only three cards are sent here.
  expect([client.getGameScene(), table.chair(1).cardList, table.chair(0).dwCardNum]).toEqual([101, [21, 21, 22], 27])
  table.game(op.SUB_S_GAME_PLAY, u16(1), u8(2), bytes(0, 0, 0, 0), ...cardList(0x16, 0x15, 0x15))
  // The count is now 3: `GAME_PLAY` brings the own hand again, and the count follows it.
  expect([client.getGameScene(), client.curPos, table.chair(1).dwCardNum]).toEqual([104, 0, 3])
  expect(table.heardEvents()).toEqual([['GameStart'], ['GameDisCard'], ['GameCanPlay', { flag: 2 }]])

  // 0x99 isn't in the hand. It is shown as played and lowers the count from 3 to 1, but only one
  // 0x15 leaves the hand, so two cards remain there.
  table.game(op.SUB_S_OUT_CARD, ...plays(2, 1, 0x15, 0x99))
  table.game(op.SUB_S_OUT_CARD, ...plays(3, 2, 0x17))
  // `plays` sends the number of cards as the type and the first card as the key, hence 1 and 0x17.
  expect(client).toMatchObject({ curChairId: 3, maxChairId: 2, lastChairId: 2, maxCardType: 1, maxKeyCard: 0x17 })
  expect(table.chair(1)).toMatchObject({ cardList: [0x16, 0x15], curOutCardList: [0x15, 0x99], dwCardNum: 1 })
  // Chair 2 is an opponent whose cards are unknown: the list stays empty and only the count falls,
  // from 27 to 26.
  expect(table.chair(2)).toMatchObject({ cardList: [], dwCardNum: 26 })
  table.game(op.SUB_S_OUT_CARD, ...plays(0, 3, 0x18))
  table.game(op.SUB_S_OUT_CARD, ...plays(0, 3, 0x19, 0x1a))
  expect(client.userAllOutCards[3]).toEqual([0x19, 0x1a, 0x18])
  expect(table.heardEvents()[0]).toEqual(['GameOutCard', { gameEnd: false, cardType: 2, curChairId: 1 }])

  // The partner goes out with the highest play: the lead is the player's.
  table.game(op.SUB_S_FRIEND_CARDS, u16(3), ...cardList(0x21, 0x22))
  // Three cards played have left the count at 24. It is set to 2 so that the next play empties the
  // hand, which the pass checks by this count.
  table.chair(3).dwCardNum = 2
  table.game(op.SUB_S_OUT_CARD, ...plays(0, 3, 0x21, 0x22))
  expect([table.chair(3).cardList, client.friendChairId]).toEqual([[], 3])
  table.game(op.SUB_S_USER_STATUS, bytes(0, 0, 0, 1))
  // Chair 3 still holds the highest play, so nothing is closed yet and the type stays 2.
  table.game(op.SUB_S_PASS, ...passes(1, 0, 3))
  expect([client.bJieFeng, client.maxCardType]).toEqual([false, 2])
  // Now the play is closed, chair 3 has no cards, and chair 1 is his partner: all conditions for
  // taking over the lead are met.
  table.game(op.SUB_S_PASS, ...passes(1, 2, NONE))
  expect(table.heardEvents().at(-1)).toEqual([
    'GameCardPass',
    { lastChairId: 1, curChairId: 0, maxChairId: NONE, isJieFeng: true },
  ])
  expect([client.maxCardType, table.chair(2).lastOutCardList, table.chair(3).rank]).toEqual([0, [0x17], 1])
  // Repeats the same pass with only the count changed, so that the count alone decides the result.
  table.chair(3).dwCardNum = 1
  table.game(op.SUB_S_PASS, ...passes(1, 2, NONE))
  expect(client.bJieFeng, 'a partner who still holds cards leads himself').toBe(false)
})

// Both cards must be stored on the seats before the end message, which lists only pairs of chairs:
// the snapshots look up each chair's `gongCard`. The 9 sent at the start goes to `jinGongCards`
// and doesn't show up in them.
test('tribute', () => {
  const table = new TestTable()
  table.game(op.SUB_S_START_JINGONG, bytes(0, 1, 0, 0), bytes(0, 9, 0, 0))
  table.game(op.SUB_S_JINGONG, u16(1), u8(0x3d))
  expect([table.client.getGameScene(), table.chair(1).canJinGong, table.chair(1).gongCard]).toEqual([102, true, 0x3d])
  table.game(op.SUB_S_START_HUANGONG, bytes(1, 0, 0, 0))
  table.game(op.SUB_S_HUANGONG, u16(0), u8(0x12))
  expect([table.client.getGameScene(), table.chair(0).canHuanGong]).toEqual([103, true])
  table.game(op.SUB_S_JINGONG_END, u16(1), ...chairs(1, 0))
  expect(table.client.gongPaiSwapSnapshots).toEqual([{ chair1: 1, chair2: 0, card1: 0x3d, card2: 0x12 }])
  expect(table.heardEvents()).toEqual([
    ['GameStartJinGong'],
    ['GameJinGong', 0],
    ['GameStartHuanGong'],
    ['GameHuanGong', 3],
    ['GameJHGongEnd', [[1, 0]]],
  ])
})

// The columns are the mode, the factor before, the count sent, the factor after, and the sign and
// number to show. In the last row a count of 0 still makes a factor of 1, while the number shown
// is 0 / 1 = 0.
test.each([
  [GameShare.PLAY_WITH_BOMB_TYPE_ADD, 1, 0, 1, '+', 0],
  [GameShare.PLAY_WITH_BOMB_TYPE_ADD, 1, 2, 3, '+', 2],
  [GameShare.PLAY_WITH_BOMB_TYPE_MCL, 2, 4, 4, 'x', 2],
  [GameShare.PLAY_WITH_BOMB_TYPE_MCL, 1, 0, 1, 'x', 0],
])('bomb mode %i: from %i, a count of %i makes %i', (mode, before, count, winBombTimes, operator, curBombTimes) => {
  const table = new TestTable()
  table.client.set({ playBombType: mode, _winBombTimes: before })
  // The second number is the losing side's count. A count of 0 gives the factor 1 in both modes: 0
  // + 1 or 0 || 1.
  table.game(op.SUB_S_UPDATE_BOMB_TIMES, count, 0)
  expect(table.heardEvents()).toEqual([['GameBombTimesUpdate', { operator, curBombTimes, winBombTimes }]])
  expect(table.client.getLoseBombTimes()).toBe(1)
})

test('other messages of a hand', () => {
  const table = new TestTable()
  const { client } = table
  // With 15 seconds as the usual time, the message that grants 10 marks view 1 as punished.
  client.set({ outCardTime: 15, roomMode: 11 })
  // Each row has the message, its body, the exact events and, if given, parts of the client and of
  // chair 3. The rows share one table, so their order matters. After `DOUBLE_OVER` has given chair
  // 3 the choice 1, for example, the multiplier 1 from `UPDATE_DOUBLE_TIMES` leaves the flag at 1,
  // because it is only recalculated while `inPlay()` is true.
  const cases: [sub: number, body: unknown[], events: unknown[][], state?: object, chair3?: object][] = [
    [op.SUB_S_TUO_GUAN, [u16(3), true], [['GameTuoGuan', 2]], {}, { bTuoGuan: true }],
    [op.SUB_S_SHORT_MSG, [u16(2), u8(101)], [['GameUserChat', { pos: 1, msgType: 101 }]]],
    [
      op.SUB_S_ALL_USE_TOOL,
      [...chairs(0, 0, 0, 1), 23002, 7, 8, 9, 0],
      [['GameUserDataUpdate']],
      {},
      { toolInfo: [{ slotId: 23002, toolId: 7, expiredTime: 8, toolCounts: 9 }] },
    ],
    [op.SUB_S_USE_TOOL, [35, u16(0), u16(2), ...cardList(1), bytes(0, 0, 0, 0, 0, 0)], []],
    [
      op.SUB_S_USE_TOOL,
      [35, u16(0), u16(1), ...cardList(1, 2), bytes(0, 0, 0, 0, 0, 0)],
      [['UseItem', { pos: 0, toolId: 35 }]],
      { userAllOutCards: [[1, 2], [], [], []] },
    ],
    [op.SUB_S_XI_PAI, [u16(3)], [['GameXiPaiSingle', 3]]],
    [op.SUB_S_START_DOUBLE, [...cardList(), 300], [['GameStartDoubleScene']], { baseScore: 300, m_GameScene: 107 }],
    [
      op.SUB_S_USER_DOUBLE,
      [u16(3), u8(2), true],
      [['GameUserDouble', 2], ['GameDoubleEnd']],
      {},
      { doubleTimesFlag: 2, doubleTimesGameTimes: 4 },
    ],
    [op.SUB_S_DOUBLE_OVER, [bytes(2, 1, 0, 1)], [['GameDoubleResult']], {}, { doubleTimesGameTimes: 2 }],
    [op.SUB_S_UPDATE_DOUBLE_TIMES, [4, 2, 1, 1], [], {}, { doubleTimesGameTimes: 1, doubleTimesFlag: 1 }],
    [
      op.SUB_S_USER_NEED_BUY_DOUBLE_TOOl,
      [u16(1), 34, true],
      [['NeedBuyDoubleTool', { chairId: 1, toolId: 34, isNeedBuyFlag: true }]],
    ],
    [op.SUB_S_RANDOM_MAIN, [u8(14), u8(9)], [['RandomMain']], { mainCard: [1, 9], nowMainCard: 1, baiDaCard: 0x31 }],
    [op.SUB_S_ARISTOCRAT_INFO, [...Array(4).fill([3, 0, false, true]).flat()], [], {}, { isFrozen: true }],
    [op.SUB_S_RICH_WEEKLY_CARD, [bytes(0, 0, 0, 1)], [['UpdateUserRichCardVaild']], {}, { haveRichCard: true }],
    [op.SUB_S_SAVING_BOX, [-5, 6, 7], [['UpdateUserSaveBox', -5]]],
    [
      op.SUB_S_UPDATE_OUTCARD_TIME,
      [u16(10), ...chairs(0, 0, 0, 0, 0), true, u16(2)],
      [['UpdateOutCardTime', { viewId: 1, isTiggPunishTip: true }]],
      { leftOutCardTime: 10, _timePunishState: [undefined, true] },
    ],
    [
      op.SUB_S_SORTED_CARD_TYPES,
      [u8(2), u8(9), u8(1), ...cardList(1, 17), u8(9), u8(1), ...cardList(2, 18)],
      [
        [
          'CardSorts',
          [
            {
              cardType: 9,
              cards: [
                [1, 17],
                [2, 18],
              ],
            },
          ],
        ],
      ],
    ],
    [op.SUB_S_SORTED_CARD_TYPES, [], [['CardSorts', []]], { _pendingSortedCardTypes: [] }],
  ]
  // A row without expected state gets an empty object, which `toMatchObject` accepts for any
  // state.
  for (const [sub, body, events, state = {}, chair3 = {}] of cases) {
    table.game(sub, ...body)
    expect(table.heardEvents(), `message ${sub}`).toEqual(events)
    expect(client, `message ${sub}`).toMatchObject(state)
    expect(table.chair(3), `message ${sub}`).toMatchObject(chair3)
  }
  // The multipliers last sent were 4, 2, 1 and 1. The own chair has 2 and the rivals on chairs 0
  // and 2 have 4 and 1, so the result is 2 * 2.5 = 5.
  expect(client.getRivalAvgDoubleTimes(), 'the own 2 times the mean of 1 and 4').toBe(5)
})

test('a great loss is worth an offer', () => {
  const table = new TestTable()
  // Empties the record of offers first, so that the result tells only about this message.
  const loss = (stake: number, change: number, percent: number) => {
    table.asked.length = 0
    table.game(op.SUB_S_MIN_GAME_STAGE_COMEBACK, stake, change, u16(percent))
    return table.asked.length > 0
  }
  // A loss exactly at the threshold counts: 300 * 100 equals 30 * 1000, but falls short of 31 *
  // 1000. The case with 290 guards the comparison of whole products, since 290 / 1000 * 100 comes
  // to slightly less than 29 in floating point. With a stake of 0, any loss but 0 counts.
  expect([loss(1000, -300, 30), loss(1000, -300, 31), loss(1000, -290, 29), loss(0, -1, 99), loss(0, 0, 0)]).toEqual([
    ...[true, false, true, true, false],
  ])
})

// Sends random pieces of messages under random sub-opcodes and then plays the start of a normal
// hand on the same table. No reader may throw, and whatever the noise left in the client must not
// show in the new hand.
test('damaged messages do no harm: the next hand is as good as any', () => {
  const failures: unknown[] = []
  useErrorSink((error, where) => failures.push(`${where}: ${error}`))
  for (const method of ['debug', 'info', 'warn'] as const) vi.spyOn(console, method).mockImplementation(() => {})
  // A fixed seed repeats the same sequence in each run, so a failure can be reproduced.
  const random = seeded(3)
  const below = (count: number) => Math.floor(random() * count)
  const table = new TestTable()
  const bodies = [handStart(), plays(2, 1, 21, 22), [...cardList(1, 2, 3), ...chairs(1, 2, 3, 0), 77, 'text']]
  for (let round = 0; round < 4000; round++) {
    const body = packetOf(0, 0, 0, bodies[below(bodies.length)]).str().slice()
    // The cut can fall anywhere from 0 to the full length, so empty and complete bodies occur,
    // too.
    const payload = body.subarray(0, below(body.length + 1))
    // Overwrites up to three bytes, which also damages counts and chair numbers inside the body.
    for (let flips = below(4); flips > 0 && payload.length > 0; flips--) payload[below(payload.length)] = below(256)
    // Taken from the combined table, so a newly added reader is covered without a change here.
    const subs = Object.keys(readers)
    table.put(Number(subs[below(subs.length)]), payload)
  }
  // Errors go to the sink set above, so they are checked here and don't stop the loop.
  expect(failures).toEqual([])

  table.game(op.SUB_S_GAME_START, ...handStart())
  table.game(op.SUB_S_DIS_CARD, ...cardList(0x15, 0x16))
  table.game(op.SUB_S_GAME_PLAY, u16(1), u8(0), bytes(0, 0, 0, 0), ...cardList(0x15, 0x16))
  table.game(op.SUB_S_OUT_CARD, ...plays(2, 1, 0x15))
  expect(table.chair(1)).toMatchObject({ cardList: [0x16], dwCardNum: 1, curOutCardList: [0x15] })
  // Damaged chair numbers must not have added players to the list. Chair 2 is next, which is view
  // 1.
  expect([table.client.playerList.length, table.client.curPos]).toEqual([4, 1])
})
