/*
 * Times how a lobby session reads a packet with 5,000 rooms, beside `JSON.parse` of the same
 * rooms. The packet is built once, and the runs read it again and again with the same session.
 */
import { i32, u8, u16 } from '../src/net/core/byte-archive'
import { ClientPacket } from '../src/net/core/client-packet'
import { CustomSerializer } from '../src/net/core/custom-serializer'
import { mfc, written } from '../src/net/core/wire'
import { lmb_opcodes as lmb } from '../src/net/defs/lmb-opcodes'
import { PlazaSession } from '../src/net/lobby/plaza-session'

const ROOMS = 5000

const rooms = Array.from({ length: ROOMS }, (_, i) => ({
  id: 1000 + i,
  name: `高级场${i}号房`,
  address: 'wss://room.example;',
  port: 9000 + (i % 100),
  gameId: 218,
  scoreType: 3,
  capacity: 400,
  sort: i,
  display: ['底分100', ''],
  scores: [1000, 500000],
}))

/** The packet with the rooms, already decompressed, as the session reads it. */
function roomList(): ClientPacket {
  const packet = new ClientPacket(0, lmb.LMB_MDM_GAMETREE, lmb.LMB_SUB_R_GAMETREE_ROOMLIST)
  const body = written((a) => {
    a.push([ROOMS, 0])
    CustomSerializer.MfcSaveCount(a, ROOMS)
    for (const r of rooms) {
      // Each record is written on its own first, because its length goes in front of it.
      const record = written((a) => {
        // The fields carry no names, so their order and widths have to match what the session
        // reads.
        a.push([r.id, mfc(r.name), mfc(r.address), u16(r.port), r.gameId, u8(r.scoreType), u16(r.capacity)])
        a.push([0, 0, 0, i32(r.sort), ...r.display, ...r.scores])
      })
      CustomSerializer.MfcSaveCount(a, record.length)
      a.push([record])
    }
  })
  packet.str(body)
  return packet
}

/** The median of several runs, after the code has warmed up. */
function median(run: () => void): number {
  const times = Array.from({ length: 60 }, () => {
    const start = performance.now()
    run()
    return performance.now() - start
  })
  // Drops the first 20 of 60 runs, then takes index 20 of the 40 that are left, the upper of the
  // two middle ones.
  return times.slice(20).sort((a, b) => a - b)[20] as number
}

export function lobbyListBench(): { name: string; ms: number; yardstick: string; yardstickMs: number }[] {
  const session = new PlazaSession()
  const packet = roomList()
  const json = JSON.stringify(rooms)
  return [
    {
      name: `lobby list: read ${ROOMS} rooms`,
      ms: median(() => {
        // Goes back to the start, since the runs share one packet.
        packet.offset = 0
        session.handleOpcode(packet)
      }),
      yardstick: 'JSON.parse of the same records',
      yardstickMs: median(() => JSON.parse(json)),
    },
  ]
}
