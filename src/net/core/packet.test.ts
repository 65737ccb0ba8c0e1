/*
 * Sends packets through composeMessage and readMessage and compares what comes back, for plain,
 * packed, oversized and damaged input. A SocketDataCrypt keeps state from one message to the next,
 * so sender and receiver need one each and must handle the same messages in the same order. Tests
 * that look at a single message use a new pair instead.
 */
import { zlibSync } from 'fflate'
import { expect, test, vi } from 'vitest'
import { seeded } from '../../platform/base/random'
import { ClientPacket } from './client-packet'
import { composeMessage, packet, readMessage } from './packet'
import { SocketDataCrypt } from './socket-data-crypt'

const hex = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex')

function packetWith(payload: Uint8Array, option = 0): ClientPacket {
  const result = new ClientPacket(7, 1, 2)
  result.setOption(option)
  result.str(payload)
  return result
}

/**
 * Storing in a Uint8Array keeps the value modulo 256, so byte 37 is 259 - 256 = 3.
 */
const counted = (size: number) => Uint8Array.from({ length: size }, (_, i) => i * 7)

test('an empty packet takes 40 bytes', () => {
  // 16 bytes of head, 16 of command, no payload and 8 of tail make 40, which the head holds as
  // 2800, low byte first.
  const message = composeMessage(new ClientPacket(0, 1, 2), new SocketDataCrypt()) as Uint8Array
  expect(hex(message.subarray(0, 16))).toBe('100000000afd0afd0000000028001000')
  expect(hex(message.subarray(32))).toBe('0800000013000000')
  // Copies the area, because decrpytRecv unscrambles the bytes in place. Its result has to equal
  // the check code in the tail, 0x13 = 19.
  const area = message.slice(16, 32)
  expect(new SocketDataCrypt().decrpytRecv(area)).toBe(19)
  expect(hex(area)).toBe('10000000000000000100020000000000')
})

test('packets of every length come back in their order, and only in it', () => {
  const mine = new SocketDataCrypt()
  const theirs = new SocketDataCrypt()
  // 61400 is the largest payload: 61440 less the 40 bytes of headers. The 5 after it shows that
  // the two sides are still in step.
  for (const size of [0, 1, 2, 3, 4, 61400, 5]) {
    const message = composeMessage(packetWith(counted(size)), mine) as Uint8Array
    const read = readMessage(message, theirs) as ClientPacket
    expect([read.getRequestId(), read.getMainOpcode(), read.getSubOpcode()]).toEqual([7, 1, 2])
    expect(hex(read.str())).toBe(hex(counted(size)))
  }
  expect(composeMessage(packetWith(counted(61401)), mine)).toBeNull()
  // The new crypt starts from the beginning while mine has moved on, so the check code differs.
  // theirs misses this message, so both sides are initialized before the next one.
  expect(readMessage(composeMessage(packetWith(counted(3)), mine) as Uint8Array, new SocketDataCrypt())).toBe('invalid')
  mine.initialize()
  theirs.initialize()
  expect(readMessage(composeMessage(packetWith(counted(3)), mine) as Uint8Array, theirs)).toBeInstanceOf(ClientPacket)
})

test('packed payloads are unpacked, damaged and endless ones refused', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const read = (payload: Uint8Array) => {
    const message = composeMessage(packetWith(payload, packet.PACKET_OPT_ZIP), new SocketDataCrypt()) as Uint8Array
    const result = readMessage(message, new SocketDataCrypt())
    return typeof result === 'string' ? result : hex(result.str())
  }
  // Four bytes precede the zlib data, 44, 1, 0, 1 for 300 bytes. The reader only asks whether one
  // of them is non-zero; four zeros mean an empty payload.
  const packed = (data: Uint8Array) => Uint8Array.of(data.length, data.length >> 8, 0, 1, ...zlibSync(data))
  expect(read(packed(counted(300)))).toBe(hex(counted(300)))
  expect(read(Uint8Array.of(0, 0, 0, 0))).toBe('')
  expect(read(Uint8Array.of(1, 0, 0))).toBe('short')
  expect(read(packed(counted(300)).fill(0xff, 40, 60))).toBe('damaged payload')
  // 5,000,000 bytes exceed the limit of 4 MiB = 4,194,304, although the packed form is small.
  expect(read(packed(new Uint8Array(5e6)))).toBe('damaged payload')
})

test('a message that was cut or changed anywhere is refused without harm', () => {
  const random = seeded(1)
  const whole = composeMessage(packetWith(counted(50)), new SocketDataCrypt()) as Uint8Array
  for (let round = 0; round < 3000; round++) {
    // About half the rounds keep all 90 bytes, so that changed bytes are tested without a cut as
    // well.
    const message = whole.slice(0, random() < 0.5 ? whole.length : Math.floor(random() * whole.length))
    // A cut can leave no bytes at all; writing to index 0 of an empty Uint8Array is then ignored.
    for (let i = 0; i < 3; i++) message[Math.floor(random() * message.length)] = random() * 256
    const read = readMessage(message, new SocketDataCrypt())
    // A change that the check code doesn't cover leaves the payload whole.
    if (typeof read !== 'string') expect(hex(read.str())).toBe(hex(counted(50)))
  }
})
