/*
 * Sends 5000 randomly damaged packets through a room, and checks that no error reaches the sink
 * and that no packet takes a second or longer. The seed is fixed, so the same damage comes back in
 * each run.
 */
import { expect, test, vi } from 'vitest'
import { useErrorSink } from '../../platform/base/errors'
import { seeded } from '../../platform/base/random'
import { f64, i64, u8, u16 } from '../core/byte-archive'
import { ClientPacket } from '../core/client-packet'
import { mfc, packetOf } from '../core/wire'
import { GameDefine } from '../defs/game-define'
import { gs_opcodes as op } from '../defs/gs-opcodes'
import { GameFrame } from './game-frame'
import { comes, TestRoom } from './test-room'

class Game extends GameFrame {
  override handleGameOpcode(): void {}
  override handleFrameGameSceneOpcode(): void {}
}

/** Every message that a room sends, by its channel. */
const messages = Object.entries(op).flatMap(([name, sub]) => {
  const channel = /^GR_SUB_R_([A-Z]+)_/.exec(name)?.[1]
  // `GR_SUB_R_FRAME_SCENE`, for example, leads to `GR_MDM_FRAME`. Names without a matching main
  // opcode are dropped.
  const main = (op as Record<string, number>)[`GR_MDM_${channel === 'SYS' ? 'SYSTEM' : channel}`]
  return main === undefined ? [] : [[main, sub] as const]
})

test('damaged packets do no harm', () => {
  const failures: unknown[] = []
  // Collects the errors, so that the run goes on and the end can show them all.
  useErrorSink((error, where) => failures.push(`${where}: ${error}`))
  for (const method of ['info', 'warn'] as const) vi.spyOn(console, method).mockImplementation(() => {})
  const random = seeded(7)
  const below = (count: number) => Math.floor(random() * count)

  const bodies = [
    [u16(2), ...comes(1, 2, 1, 1, { 3: '一', 32: 3, 34: 1 }), ...comes(5, 2, 3, 2, { 13: 1, 40: 4 })],
    [u16(2), u16(20), 3, 0, u16(1), 8, u16(4), 1, u16(14), u16(1), u16(1), 1, u16(4), 12],
    [218, GameDefine.ST_MATCH, u16(3), u16(4), mfc('欢迎'), 262144, 77, '海选', u16(3), i64(9), f64(2), u8(9)],
    [0, 1, mfc('我'), u16(0), true, 5, 'text', 6, 7, u16(3)],
  ].map((body) => packetOf(0, 0, 0, body).str())

  const damaged = (body: Uint8Array): Uint8Array => {
    // The cut may leave anything from no bytes to the whole body.
    const bytes = body.slice(0, random() < 0.3 ? below(body.length + 1) : body.length)
    for (let flips = below(4); flips > 0 && bytes.length > 0; flips--) bytes[below(bytes.length)] = below(256)
    const at = below(bytes.length)
    // Four bytes of 255 make a huge count or length wherever one is read. `fill` stops at the end
    // of the array.
    if (random() < 0.3) bytes.fill(255, at, at + 4)
    return bytes
  }

  const room = new TestRoom()
  let slowest = 0
  for (let round = 0; round < 5000; round++) {
    // Starts afresh every 500 rounds, because earlier packets may have changed the state of the
    // room. `getTable` makes the table known to the game.
    if (round % 500 === 0) {
      room.session.close()
      room.connect()
      room.login()
      new Game(room.session).getTable()
    }
    const [main, sub] = messages[below(messages.length)]!
    const packet = new ClientPacket(0, main, sub)
    packet.str(damaged(bodies[below(bodies.length)]!))
    const start = performance.now()
    room.session.queuePacket(packet)
    room.session.update(0)
    // Catches loops that trust a damaged count.
    slowest = Math.max(slowest, performance.now() - start)
  }
  expect(failures).toEqual([])
  expect(slowest).toBeLessThan(1000)
})
