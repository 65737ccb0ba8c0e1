/*
 * Runs the game's protocol client against a `TestTable`, which feeds it messages as the room would
 * and records both what the client sends and which events it raises. `sent()` and `heardEvents()`
 * hand over what has gathered since their last call, so each check sees only its own step. The
 * app's player is user 1 on chair 1, which is view 0; users 6, 5 and 4 sit on chairs 2, 3 and 0.
 * Many cases build on the state left by the ones before them, so their order matters.
 */
import { expect, test } from 'vitest'
import { roomCtrl } from '../../framework/session/room-ctrl'
import { i64, u8, u16 } from '../../net/core/byte-archive'
import { mvc } from '../../net/core/mvc'
import { mfc } from '../../net/core/wire'
import { gs_opcodes as gs } from '../../net/defs/gs-opcodes'
import { useErrorSink } from '../../platform/base/errors'
import { GameClientEvent, GameRoomEvent } from './game-client-interface'
import { ChatType, opcodes as op, ViewId } from './global-def'
import { handStart, NONE, TestTable } from './test-table'

test('seats: partners who drew bright cards side by side are shown opposite', () => {
  const table = new TestTable()
  const { client } = table
  const views = () => [0, 1, 2, 3].map((chair) => client.getViewFromChair(chair))
  expect(views()).toEqual([3, 0, 1, 2])
  expect([client.getFriendChairId(1), client.getFriendChairId(NONE), client.curPos]).toEqual([3, NONE, -1])

  // In the second case the order round the table is 0, 2, 1, 3. The player's chair 1 is at
  // position 2, and a view is the distance from there: chair 3 is one further (view 1), chair 0 is
  // opposite (view 2), and chair 2 is three further (view 3).
  const cases: [bright: number[], seats: number[], views: number[]][] = [
    [
      [0, 2],
      [0, 1, 2, 3],
      [3, 0, 1, 2],
    ],
    [
      [0, 1],
      [0, 2, 1, 3],
      [2, 0, 3, 1],
    ],
  ]
  for (const [bright, seats, expected] of cases) {
    table.game(op.SUB_S_GAME_START, ...handStart({ bright, seats }))
    expect(views()).toEqual(expected)
    expect(expected.map((view) => client.getChairFromView(view))).toEqual([0, 1, 2, 3])
  }
  expect(client.getFriendChairId(1)).toBe(0)
  // The numbers are listed by chair. After the new seating, chair 3 with 4 is on the right and
  // chair 2 with 2 on the left; by the old seating the right would have been chair 2.
  table.game(op.SUB_S_UPDATE_DOUBLE_TIMES, 1, 1, 2, 4)
  expect(client.getRivalDoubles(), 'of the right and of the left').toEqual([4, 2])
})

test('hooks run before the bus, by priority, and one that fails stops nobody', () => {
  useErrorSink(() => {})
  const { client } = new TestTable()
  const order: string[] = []
  const hook = (name: string, priority?: number) =>
    client.registerEventCallback(GameClientEvent.GameTuoGuan, (view) => void order.push(`${name}${view}`), priority)
  // Registered first but without a priority, this hook still runs after those with 100. Hooks of
  // equal priority keep the order in which they were registered.
  hook('late')
  hook('a', 100)
  client.registerEventCallback(
    GameClientEvent.GameTuoGuan,
    () => {
      order.push('fails')
      throw new Error('fails')
    },
    100,
  )
  hook('b', 100)
  mvc.on(GameClientEvent.GameTuoGuan, (view: number) => void order.push(`bus${view}`))
  client.dispatchEvent(GameClientEvent.GameTuoGuan, 2)
  expect(order).toEqual(['a2', 'fails', 'b2', 'late2', 'bus2'])
})

test('requests', () => {
  const table = new TestTable()
  const { client } = table
  const play = () => client.sendOutCard(2, 5, 0, [0, 26])
  play()
  client.sendPass()
  client.sendShortMsg(ChatType.Emoji, 0)
  client.sendUserBuyDoubleToolState(1, true)
  // From here on it is the player's turn, so the next play is held back only because of the card
  // -1. The cases below need this turn as well.
  client.curChairId = 1
  client.sendOutCard(2, 5, 0, [0, -1])
  expect(table.sent(), 'out of turn, without a code, or with a card that is not held').toEqual([])

  // Numbers of more than one byte go out with the low byte first. In the sorted cards, 01 is the
  // count of entries, 09 the type and 02 the count of lists; then each list follows its two-byte
  // length: 0200 with 01 11, and 0100 with 02.
  const cases: [request: () => void, sub: number, body: string][] = [
    [play, op.SUB_C_OUT_CARD, '02050200001a'],
    [() => client.sendPass(), op.SUB_C_PASS, '00'],
    [
      () => client.sendSortCard([{ cardType: 9, cards: [[1, 17], [2]] }]),
      op.SUB_C_SAVE_SORTED_CARD_TYPES,
      '01090202000111010002',
    ],
    [() => client.sendJinGong(7), op.SUB_C_JINGONG, '07'],
    [() => client.sendHuanGong(8), op.SUB_C_HUANGONG, '08'],
    [() => client.sendDoubleTimes(1, 34, 1), op.SUB_C_DOUBLE_TIMES, '0100'],
    [() => client.sendDoubleTimes(2, 34, 1), op.SUB_C_DOUBLE_TIMES, '0200220000000100'],
    [() => client.sendUserBuyDoubleToolState(2, false), op.SUB_C_USER_NEED_BUY_DOUBLE_TOOl, '020200'],
    [() => client.sendUseTool(35, 1), op.SUB_C_USE_TOOL, '230000000100'],
    [() => client.sendGameDelegate(1), op.SUB_C_TUO_GUAN, '01000000'],
    [() => client.sendShortMsg(ChatType.Text, 0), op.SUB_C_SHORT_MSG, '64'],
  ]
  for (const [request, sub, body] of cases) {
    request()
    expect(table.sent()[0]).toEqual([gs.GR_MDM_GAME, sub, 0, body])
    // The room's answer ends the wait that a request starts. Without an answer, a second pass is
    // held back, as the check after this loop shows.
    table.tell(gs.GR_MDM_SYSTEM, gs.GR_SUB_R_SYS_SYNC, i64(0))
  }

  const passes = () => {
    client.sendPass()
    return table.sent().length > 0
  }
  const answers = [passes(), passes()]
  table.clock.advance(6000)
  expect([...answers, passes()], 'to a room that says nothing').toEqual([true, false, true])

  const ask = () => client.exchangeSeat(ViewId.RIGHT)
  ask()
  table.clock.advance(4000)
  ask()
  expect(table.sent()).toEqual([[gs.GR_MDM_FRAME, gs.GR_SUB_FRAME_SEAT_EXCHANGE_REQ, 0, '020000000000']])
  // This is 5 seconds after the first request but only 1 second after the refused one, so a
  // refused attempt doesn't start the wait again.
  table.clock.advance(1000)
  ask()
  expect(table.sent()).toHaveLength(1)
})

test('who sits at the table, and what they do', () => {
  const table = new TestTable()
  const { client } = table
  const shown = () => [0, 1, 2, 3].map((view) => client.getPlayerWithPos(view)?.strShowName ?? null)
  expect(shown()).toEqual(['我自己的名字', '小六小六小六...', '小五', '小四'])

  const chat = (text: string) => table.frame(gs.GR_SUB_R_FRAME_USERCHAT, 5, 0, 0, mfc(text))
  // The arguments of `status` are user, table, chair and state. User 6 becomes ready with state 2;
  // when 256 is added, only the going offline is told, not the readiness again. In a chat text,
  // the part before the semicolon is the type.
  const cases: [happens: () => void, events: unknown[][]][] = [
    [() => table.status(6, 2, 2, 1), []],
    [() => table.status(6, 2, 2, 2), [['GameUserReady', 1]]],
    [() => table.status(6, 2, 2, 2 | 256), [['GameUserOffLine', 1]]],
    [() => chat('0;你好'), [['GameUserChat', { pos: 2, msg: '你好', type: '0' }]]],
    [() => chat('2;x'), [['GameUserChat', { pos: 2, msg: '', type: '2' }]]],
    [() => table.frame(gs.GR_SUB_R_FRAME_STANDUP_REQ, u16(0), '散'), [['StandUpReq', '散']]],
    [() => table.frame(gs.GR_SUB_R_FRAME_STANDUP_ANS, u8(1), u16(2)), [['StandUpAns']]],
    [() => table.frame(gs.GR_SUB_R_FRAME_USE_INTERACTIVE_ITEM2, 3, 5, 60, 1), []],
    [
      () => table.frame(gs.GR_SUB_R_FRAME_CONSUME_INTERACTIVE_ITEM_VOUCHER, 0, 5, 60, 1, 10),
      [['UseInteractiveItem', { useViewId: 2, targetViewId: 0, propId: 60, count: 10 }]],
    ],
    [() => table.frame(gs.GR_SUB_R_FRAME_SEAT_EXCHANGE_ANS, false, u16(0), u16(1)), []],
    [
      () => table.frame(gs.GR_SUB_R_FRAME_SEAT_EXCHANGE_ANS, true, u16(0), u16(1)),
      [['ChangeSeat', { isMyself: true, answerChairId: 0, reqChairId: 1 }]],
    ],
    [() => table.status(4, NONE, NONE, 0), [['GameUserLeft', 3]]],
    [() => table.status(4, 2, 0, 1), [['GameUserCome', 3]]],
  ]
  for (const [happens, events] of cases) {
    happens()
    // Updates of a user's data are left out, so that the lists above name just the events that a
    // case is about.
    expect(table.heardEvents().filter(([name]) => name !== GameRoomEvent.GameUserUpdate)).toEqual(events)
  }
  // The list goes by chair. Chair 2 has answered with 1; chair 0, which asked for the vote, is
  // back at 0 after its player left and returned.
  expect(client.playerList.map(({ chairData }) => chairData.standUpState)).toEqual([0, 0, 1, 0])

  client.isBoxMode = true
  table.status(1, NONE, NONE, 0)
  expect(table.heardEvents(), 'a private room that waits for its first round').toEqual([])
})

test('the table empties when the player leaves it', () => {
  const table = new TestTable()
  table.status(1, NONE, NONE, 0)
  expect(table.heardEvents()).toEqual([0, 1, 2, 3].map((view) => ['GameUserLeft', view]))
  // The app's own player stays known at view 0 although he has left; the others are gone.
  expect([0, 1].map((view) => table.client.getPlayerWithPos(view)?.strShowName)).toEqual(['我自己的名字', undefined])

  table.client.destroy()
  // This would seat the player again, but a destroyed client no longer reacts to the room.
  table.status(1, 2, 1, 1)
  expect(table.heardEvents()).toEqual([])
})

test('what the room was set up as', () => {
  const { client } = new TestTable()
  const node = (type: number, properties: string | null, parent: unknown = null) => ({
    getType: () => type,
    getExtendProperties: () => properties,
    getParent: () => parent,
  })
  client.roomMode = 11
  const cases: [properties: string | null, mode: number][] = [
    ['PlayMethod=6&RoomType=3&url=a%3D', 63],
    ['x=1', 0],
    [null, 0],
  ]
  expect(client.getRoomModeByRoomNode()).toBe(11)
  for (const [properties, mode] of cases) {
    // The properties count only on the ancestor of type 3, so `RoomType=9` on the node itself is
    // ignored. PlayMethod 6 and RoomType 3 give 63. If they are missing there, the result is 0 and
    // not the `roomMode` of 11.
    roomCtrl.roomNode = node(5, 'RoomType=9', node(4, null, node(3, properties))) as never
    expect(client.getRoomModeByRoomNode()).toBe(mode)
  }
  // `roomCtrl` is shared, so the made-up node must not stay behind.
  roomCtrl.roomNode = null

  expect(client.boxCreateOption).toEqual({})
  // The space after the comma is dropped, and so is `x`, which has no value. The values stay
  // strings.
  client.getTable()!.boxCreateOption = 'OpenLiPai=0, RealTimeVoice=1,x='
  expect(client.boxCreateOption).toEqual({ OpenLiPai: '0', RealTimeVoice: '1' })
})
