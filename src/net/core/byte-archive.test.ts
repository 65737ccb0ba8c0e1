/*
 * Pins the byte format of the network packets and the read position that an archive shares with
 * its packet. `written` turns a series of writes into hex, and `over` makes an archive from hex,
 * so the tables compare plain strings and values. Numbers are little-endian.
 */
import { expect, test } from 'vitest'
import { Bitset } from './bitset'
import { ByteArchive, f64, i64, u8, u16, u64 } from './byte-archive'
import { ClientPacket } from './client-packet'
import { CustomSerializer } from './custom-serializer'

const hex = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex')

function written(write: (archive: ByteArchive) => void): string {
  const packet = new ClientPacket()
  write(new ByteArchive(packet))
  return hex(packet.str())
}

function over(bytes: string): ByteArchive {
  const packet = new ClientPacket()
  packet.str(Buffer.from(bytes, 'hex'))
  return new ByteArchive(packet)
}

const bitsTo = (size: number, last: number) => {
  const bits = new Bitset(size)
  for (let i = 0; i <= last; i++) bits.set(i)
  return bits
}

// A text has a 4-byte length that counts bytes, so two Chinese characters count 4; `append` writes
// no length. A plain number takes 4 bytes and loses its fraction, and `undefined`, `null` and `{}`
// write nothing. Lengths that don't fit are escaped: 255 is written as ff and then 2 bytes, 65535
// as ff, ffff and then 4 bytes. A bit set is a 2-byte count of 32-bit words and then the words, so
// 33 bits need two.
test.each<[string, (archive: ByteArchive) => void, string]>([
  ['texts', (a) => a.push(['ab', '', '翻簇']), '02000000616200000000 04000000b7adb4d8'],
  ['plain values', (a) => a.push([-1, 3.9, true, undefined, null, {}]), 'ffffffff0300000001'],
  ['widths', (a) => a.push([u8(-1), u16(0x1234), i64(-2), u64(2 ** 32 + 1)]), 'ff3412feffffffffffffff0100000001000000'],
  [
    'reals and raw text',
    (a) =>
      a
        .append('')
        .append('ab')
        .push([f64(1)]),
    '6162000000000000f03f',
  ],
  ['length 254', (a) => CustomSerializer.MfcWriteStringLength(a, 254), 'fe'],
  ['length 255', (a) => CustomSerializer.MfcWriteStringLength(a, 255), 'ffff00'],
  ['length 65535', (a) => CustomSerializer.MfcWriteStringLength(a, 65535), 'ffffffffff0000'],
  ['count 65534', (a) => CustomSerializer.MfcSaveCount(a, 65534), 'feff'],
  ['count 65535', (a) => CustomSerializer.MfcSaveCount(a, 65535), 'ffffffff0000'],
  ['26 bits', (a) => CustomSerializer.SaveBitset(a, bitsTo(26, 2)), '010007000000'],
  ['32 bits', (a) => CustomSerializer.SaveBitset(a, bitsTo(32, 31)), '0100ffffffff'],
  ['33 bits', (a) => CustomSerializer.SaveBitset(a, bitsTo(33, 32)), '0200ffffffff01000000'],
])('writes %s', (_, write, bytes) => {
  expect(written(write)).toBe(bytes.replace(' ', ''))
})

// A number that needs more bytes than are left gives `undefined` and consumes nothing: after the
// failed `uint32`, the `uint8` still reads 1. A `charArr` of one byte comes back as a bare number,
// a longer one as an array. A string whose length runs past the end gives an empty text, and
// nothing can be read after it.
test.each<[string, Parameters<ByteArchive['pop']>[0], unknown[]]>([
  ['02', ['bool'], [false]],
  ['010203', ['uint32', 'uint8'], [undefined, 1]],
  ['0000008000000000', ['int64'], [2 ** 31]],
  ['ffffffffffffffff', ['uint64'], [-1]],
  ['fffffffffeff', ['int8', 'uint8', 'int16', 'uint16'], [-1, 255, -1, 65534]],
  ['ffffffffffffffff', ['int32', 'uint32'], [-1, 4294967295]],
  ['000000000000f83f', ['double'], [1.5]],
  ['010007020007080200', ['charArr', 'charArr', 'string'], [7, [7, 8], undefined]],
  ['05000000616263', ['string', 'uint8'], ['', undefined]],
])('reads %s', (bytes, types, values) => {
  expect(over(bytes).pop(types)).toEqual(values)
})

test('every escaped length comes back', () => {
  // The sizes lie on both sides of each escape. The 9 behind the text shows that the load stops
  // exactly at the text's end.
  for (const size of [0, 254, 255, 65534, 65535]) {
    const archive = new ByteArchive(new ClientPacket())
    CustomSerializer.MfcSaveString(archive, 'x'.repeat(size))
    archive.push([u8(9)])
    expect(CustomSerializer.MfcLoadString(archive)).toHaveLength(size)
    expect(archive.m_data.peek()).toBeGreaterThan(0)
    expect([archive.u8(), archive.m_data.peek()]).toEqual([9, -1])
  }
  // Two words, 5 and 0, and then the byte 7. The digits start with the lowest bit, so 5 reads 101.
  const bits = over('0200050000000000000007')
  expect(CustomSerializer.LoadBitset(bits)).toBe(`101${'0'.repeat(29)}`)
  expect(bits.u8()).toBe(7)
  expect(CustomSerializer.LoadBitset(over('0000'))).toBe('')
})

test('an archive and its packet stay in step', () => {
  const archive = over('0102030405060708')
  const packet = archive.m_data
  archive.u16()
  expect(packet.peek()).toBe(3)
  // Skips the bytes 3 and 4. The text '2' is refused and moves nothing, so the next byte is still
  // 5.
  expect(packet.seekg(2, 'cur', archive)).toBe(0)
  expect(packet.seekg('2', 'cur', archive)).toBe(-1)
  // A new archive starts at the packet's position, but its reads don't move the first archive,
  // whose record below starts at 5 again.
  expect(new ByteArchive(packet).u8()).toBe(5)
  // The record covers only the bytes 5 and 6. Its `u32` finds too few bytes, gives 0 and stays in
  // place, and the outer archive goes on at 7.
  const record = archive.record(2)
  expect([record.u8(), record.u32(), record.u8(), record.peek()]).toEqual([5, 0, 6, -1])
  expect([archive.u8(), packet.offset]).toEqual([7, 7])
  archive.clear()
  expect(archive.u8()).toBe(1)
})

test('a copied packet keeps its bytes when the first one grows', () => {
  const packet = new ClientPacket(1, 2, 3)
  packet.write('ab')
  const copy = new ClientPacket(packet)
  const before = packet.str()
  copy.write('x')
  packet.write('y')
  // Writing through an archive appends to the same packet, so z lands behind y. Neither the copy
  // nor the bytes taken earlier with `str` may change.
  new ByteArchive(packet).write('z')
  expect([hex(packet.str()), hex(copy.str()), hex(before)]).toEqual(['6162797a', '616278', '6162'])
  expect([copy.getRequestId(), copy.getMainOpcode(), copy.getSubOpcode(), copy.offset]).toEqual([1, 2, 3, 0])
})
