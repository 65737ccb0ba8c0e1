/*
 * Runs a `GameFrame` against a test room and compares what it passes on. `play` logs the player in
 * and creates the game; packets then come through `frame` or `room.tell`, and changes of users
 * through `room.status`. What reaches the game's own handlers is gathered in `got`, and its
 * signals in `heard`. Several tests call `getTable` first, because until then the game doesn't
 * know its table and tells nothing about the users there.
 */
import { expect, test } from 'vitest'
import { Bitset } from '../core/bitset'
import { ByteArchive, u8, u16 } from '../core/byte-archive'
import { ClientPacket } from '../core/client-packet'
import { CustomSerializer } from '../core/custom-serializer'
import { mfc, packetOf } from '../core/wire'
import { GameDefine } from '../defs/game-define'
import { gs_opcodes as op } from '../defs/gs-opcodes'
import { GameFrame } from './game-frame'
import { GameUser } from './model/game-user'
import { FREE, listen, TestRoom } from './test-room'

class Game extends GameFrame {
  readonly got: unknown[] = []
  readonly heard = listen(this)
  /**
   * The sub-opcode after which the game pauses itself, from inside its own handler. No test sends
   * a game packet numbered 0, so 0 means no pause.
   */
  pauseAfter = 0

  override handleGameOpcode(packet: ClientPacket): void {
    // Each packet adds two entries, its sub-opcode and its number.
    this.got.push(packet.getSubOpcode(), ...new ByteArchive(packet).pop(['uint32']))
    if (packet.getSubOpcode() === this.pauseAfter) this.enableProcessGamePkt(false)
  }

  override handleFrameGameSceneOpcode(packet: ClientPacket): void {
    this.got.push('scene', ...new ByteArchive(packet).pop(['uint8']))
  }
}

/** A game at table 2, with the player on chair 1 and user 5 on chair 3. */
function play() {
  const room = new TestRoom()
  room.login()
  const game = new Game(room.session)
  const frame = (sub: number, ...body: unknown[]) => room.tell(op.GR_MDM_FRAME, sub, ...body)
  return { room, game, frame }
}

test('the game gets its scene and its packets, and answers', () => {
  const { room, game, frame } = play()
  // The array is evaluated from left to right: the table's id is `FREE` until `getTable` has run,
  // and 2 afterwards.
  expect([game.getMyselfChairId(), game.getTableId(), game.getTable()?.getId(), game.getTableId()]).toEqual([
    1,
    FREE,
    2,
    2,
  ])
  // Sets a value other than 0, so that the check below shows that `sendFrameInit` resets it.
  game.setGameScene(4)
  game.sendFrameInit()
  expect(game.getGameScene()).toBe(0)
  frame(op.GR_SUB_R_FRAME_GAMEINFO, u8(3), 6, 77)
  // This one has no owner, so 77 from the message before must remain.
  frame(op.GR_SUB_R_FRAME_GAMEINFO, u8(3), 7)
  frame(op.GR_SUB_R_FRAME_SCENE, u8(9))
  frame(op.GR_SUB_R_FRAME_INITFINISH)
  room.tell(op.GR_MDM_GAME, 12, 34)
  expect([game.getGameScene(), game.getCurrentRound(), game.getOwnerUserId()]).toEqual([3, 7, 77])
  expect(game.got).toEqual(['scene', 9, 12, 34])
  expect(game.heard).toEqual([['FrameInitComplete']])

  // The packet is built with main opcode 0; the frame sends it on the game's channel, as the check
  // below shows.
  game.sendGamePacket(packetOf(0, 0, 13, [u8(1)]))
  expect(room.sent()).toEqual([
    [op.GR_MDM_FRAME, op.GR_SUB_FRAME_INIT, 0, ''],
    [op.GR_MDM_GAME, 13, 0, '01'],
  ])
})

test('what users of the room do is told when it concerns the table', () => {
  const { SIT, READY, PLAY, OFFLINE } = { SIT: 1, READY: 2, PLAY: 4, OFFLINE: GameDefine.ROOM_US_OFFLINE }
  const { room, game } = play()
  room.status(5, 2, 3, PLAY)
  expect(game.heard, 'before the table is known').toEqual([])
  game.getTable()

  // Each row starts from the state that the row before has left, so the order matters.
  // 'UserReconnected', for example, needs the offline rows above it. A null means that no signal
  // is expected.
  const steps: [id: number, table: number, chair: number, status: number, signal: string | null][] = [
    [5, 2, 3, PLAY | OFFLINE, 'UserOffline'],
    [5, 2, 3, READY | OFFLINE, 'UserReady'],
    [5, 2, 3, PLAY, 'UserReconnected'],
    [5, 2, 3, SIT, 'UserSit'],
    [5, FREE, FREE, 0, 'UserLeft'],
    [5, 2, 0, SIT, 'UserCome'],
    [5, 2, 0, READY, 'UserReady'],
    [5, 0, 0, SIT, 'UserLeft'],
    [5, FREE, FREE, 0, null],
    [5, 2, 3, SIT, 'UserCome'],
    [1, 2, 1, PLAY, 'UserPlay'],
    [1, 0, 3, SIT, null],
    [5, 0, 1, SIT, null],
    [1, 2, 1, SIT, 'UserCome'],
    [1, FREE, FREE, 0, 'UserLeft'],
  ]
  for (const [id, table, chair, status, signal] of steps) {
    room.status(id, table, chair, status)
    // `splice(0)` also empties the list, so each step is compared with its own signals only.
    expect(game.heard.splice(0), `user ${id}, table ${table}, status ${status}`).toEqual(
      signal ? [[signal, `#${id}`]] : [],
    )
  }
  expect([game.getTableId(), game.getMyselfChairId()]).toEqual([FREE, FREE])
})

test('a game that holds its packets back gets them later, in order', () => {
  const { room, game } = play()
  const send = (...subs: number[]) => {
    for (const sub of subs) room.tell(op.GR_MDM_GAME, sub, 0)
  }
  game.enableProcessGamePkt(false)
  send(1, 2, 3)
  game.enableProcessGamePkt(true)
  // Packets are allowed again, but 1 to 3 are still waiting for `update`. Packet 4 has to queue
  // behind them, or it would overtake them.
  send(4)
  expect(game.got).toEqual([])
  // The pause comes in the middle of the update: 1 and 2 are delivered, 3 and 4 stay in the queue.
  game.pauseAfter = 2
  game.update(0)
  expect(game.got).toEqual([1, 0, 2, 0])
  game.enableProcessGamePkt(true)
  game.update(0)
  // The queue is empty by now, so 5 is delivered without another `update`. The check skips the
  // four entries of packets 1 and 2.
  send(5)
  expect(game.got.slice(4)).toEqual([3, 0, 4, 0, 5, 0])
})

test('after a lost connection the game goes on with the new user at the new table', () => {
  const { room, game } = play()
  game.getTable()
  room.peer.close()
  room.session.update(0)
  room.connect()
  // Without a login there is neither a user nor a table, but the number of the chair is kept.
  expect([game.getMyself(), game.getTableId(), game.getMyselfChairId()]).toEqual([null, FREE, 1])
  const me = room.login()
  expect(game.getMyself()).toBe(me)
  expect(game.getTable()).toBe(me.getTable())
})

test('messages at the table', () => {
  const { game, frame } = play()
  game.getTable()
  const bits = new ClientPacket()
  const set = new Bitset(3)
  set.set(1)
  CustomSerializer.SaveBitset(new ByteArchive(bits), set)
  // The set has three bits but comes back as 32, with bit 0 first: 01 for bit 1, then 30 zeros.
  const zeros = '0'.repeat(30)

  // A null stands for a message that must be ignored: user 9 isn't at the table, and chairs 0 and
  // 2 are empty.
  const cases: [sub: number, body: unknown[], heard: unknown[] | null][] = [
    [op.GR_SUB_R_FRAME_USERCHAT, [9, 5, 0, mfc('喂')], null],
    [op.GR_SUB_R_FRAME_MESSAGE, [u8(1), 2, mfc('喂'), u8(2)], ['HubMsg', 1, 2, '喂', 2]],
    [op.GR_SUB_R_FRAME_MESSAGE, [u8(1), 2, mfc('喂'), u8(3)], ['SysMsg', 1, 2, '喂']],
    [op.GR_SUB_R_FRAME_STANDUP_REQ, [u16(3), '散'], ['StandUpReq', '#5', '散', '', 0]],
    [op.GR_SUB_R_FRAME_STANDUP_REQ, [u16(3), '散', 6, bits.str()], ['StandUpReq', '#5', '散', `01${zeros}`, 6]],
    [op.GR_SUB_R_FRAME_STANDUP_REQ, [u16(0), '散'], null],
    [op.GR_SUB_R_FRAME_STANDUP_ANS, [u8(1), u16(1)], ['StandUpAns', 1, '#1']],
    [op.GR_SUB_R_FRAME_PLAYER_CALL, [u16(3), u16(2)], null],
    [op.GR_SUB_R_FRAME_KICKEDBYUSER, [1, 5], ['KickedByUser', '#1', '#5']],
    [op.GR_SUB_R_FRAME_SEAT_EXCHANGE_ANS, [true, u16(0), u16(2)], ['SeatExchangeAns', true, 0, 2]],
    [op.GR_SUB_R_FRAME_USE_INTERACTIVE_ITEM2, [-3, 1, 60, 5], ['UseInteractiveItem2', -3, '#1', '#5', 60]],
    [
      op.GR_SUB_R_FRAME_CONSUME_INTERACTIVE_ITEM_VOUCHER,
      [0, 1, 60, 5, 2],
      ['UseConsumeInteractiveItem', 0, '#1', '#5', 60, 2],
    ],
  ]
  for (const [sub, body, heard] of cases) {
    frame(sub, ...body)
    expect(game.heard.splice(0), `message ${sub}`).toEqual(heard ? [heard] : [])
  }
})

test('nobody learns who wants to leave where cheating is fought', () => {
  const { room, game } = play()
  game.sendStandUpReq('A')
  room.room.setRoomOption(GameDefine.ROOM_OPT_ANTICHEATING)
  game.sendStandUpReq('A')
  // The bodies are in hex. The first is a length of 1 in four bytes, then 41 for the letter A; the
  // second has a length of 0 and no text.
  expect(room.sent().map(([, , , body]) => body)).toEqual(['0100000041', '00000000'])
})

test('a frame on a user alone replays what it is fed', () => {
  const replay = new Game(new GameUser(3, null))
  replay.handleOpcode(packetOf(0, op.GR_MDM_GAME, 8, [1]))
  // There is no session here, so sending must do nothing and must not throw.
  replay.sendGetReady()
  expect(replay.got).toEqual([8, 1])
  expect(() => new Game({} as never)).toThrow('')
})
