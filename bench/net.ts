/*
 * Measures what a packet of 60 KB costs on its way: composing and reading the message, then
 * reading and writing its fields. Each figure stands beside a plain copy of the same bytes. Other
 * benches give their figures as a `Measurement` too.
 */
import { ByteArchive, u16 } from '../src/net/core/byte-archive'
import { ClientPacket } from '../src/net/core/client-packet'
import { composeMessage, readMessage } from '../src/net/core/packet'
import { SocketDataCrypt } from '../src/net/core/socket-data-crypt'

export interface Measurement {
  name: string
  ms: number
  /** What the figure is compared with. It is measured in the same run. */
  yardstick: string
  yardstickMs: number
}

/** The median of many runs, after the code has warmed up. */
function median(run: () => void): number {
  const times: number[] = []
  for (let i = 0; i < 400; i++) {
    const start = performance.now()
    run()
    times.push(performance.now() - start)
  }
  // Leaves out the first 200 of 400 runs and takes index 100 of the rest.
  return times.slice(200).sort((a, b) => a - b)[100] as number
}

const RECORDS = 3400

/** A payload of 60 KB: records of an id, a kind and a name. */
function fullPacket(): ClientPacket {
  const packet = new ClientPacket(1, 1002, 1001)
  const archive = new ByteArchive(packet)
  for (let id = 0; id < RECORDS; id++) archive.push([id, u16(id), '翻簇room'])
  return packet
}

function packetBench(): Measurement[] {
  const packet = fullPacket()
  const bytes = packet.str().slice()
  // One crypt for each end, kept through all runs. What the first composes the second reads at
  // once, so both meet the messages in the same order.
  const server = new SocketDataCrypt()
  const client = new SocketDataCrypt()
  const yardstick = 'copying the same bytes'
  const yardstickMs = median(() => bytes.slice())
  const travel = () => readMessage(composeMessage(packet, server) as Uint8Array, client) as ClientPacket
  return [
    { name: '60 KB packet: compose, scramble, unscramble, check', ms: median(travel), yardstick, yardstickMs },
    {
      name: `60 KB packet: read its ${RECORDS * 3} fields`,
      ms: median(() => {
        // A new packet for each run, because popping uses the fields up. Making it counts in the
        // time.
        const archive = new ByteArchive(new ClientPacket(packet))
        // The types must stand in the order of the pushes in `fullPacket`.
        while (archive.peek() > 0) archive.pop(['uint32', 'uint16', 'string'])
      }),
      yardstick,
      yardstickMs,
    },
    { name: `60 KB packet: write its ${RECORDS * 3} fields`, ms: median(fullPacket), yardstick, yardstickMs },
  ]
}

export function netBench(): Measurement[] {
  return packetBench()
}
