/*
 * Feeds small byte arrays to `ReplayByteArchive` and checks after each read both the outcome and
 * how many bytes are left. The first table has the reads that give a value or fall back to 0,
 * false or '', the second those that throw.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { encodeGbk } from '../../platform/io/gbk'
import { ReplayByteArchive } from './replay-byte-archive'

beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})

type Reader = (archive: ReplayByteArchive) => unknown

const text = (...characters: string[]) => characters.flatMap((character) => [...encodeGbk(character)])

// Numbers are little-endian, so the bytes 1, 2 give 0x201. A numeric read that comes up short
// leaves `remaining` at the full length. `readString` differs: with a length of 10 and six bytes
// after it, the four length bytes are already skipped, so 6 remain.
test.each<[bytes: number[], read: Reader, value: unknown, remaining: number]>([
  [[1, 2, 3], (a) => a.readUint16(), 0x201, 1],
  [[1], (a) => a.readUint16(), 0, 1],
  [[0xff, 0xff, 0xff, 0xff], (a) => a.readInt32(), -1, 0],
  [[1, 2, 3], (a) => a.readInt32(), 0, 3],
  [[0, 0, 0, 128, 0, 0, 0, 0], (a) => a.readInt64(), 2147483648, 0],
  [Array(8).fill(255), (a) => a.readInt64(), -1, 0],
  [Array(7).fill(255), (a) => a.readInt64(), 0, 7],
  [[0, 0, 0x80, 0x3f], (a) => a.readFloat32(), 1, 0],
  [[2], (a) => a.readBool(), false, 0],
  [[], (a) => a.readBool(), false, 0],
  [[1, 2, 3], (a) => a.readArray(2), new Uint8Array([1, 2]), 1],
  [text('翻簇a', '\0\0'), (a) => a.readStringData(7), '翻簇a', 0],
  [[65, 66], (a) => a.readStringData(3), '', 2],
  [[2, 0, 0, 0, ...text('翻'), 9], (a) => a.readString(), '翻', 1],
  [[10, 0, 0, 0, 1, 2, 3, 4, 5, 6], (a) => a.readString(), '', 6],
  [[255, 255, 255, 255, 1], (a) => a.readString(), '', 1],
])('%j is read', (bytes, read, value, remaining) => {
  // A file may be a part of a larger buffer.
  const archive = new ReplayByteArchive(new Uint8Array([7, 7, ...bytes, 7, 7, 7, 7, 7, 7, 7, 7]).subarray(2, -8))
  // The order matters: `remainingBytes` must be taken after the read.
  expect([read(archive), archive.remainingBytes]).toEqual([value, remaining])
})

test.each<[name: string, read: Reader]>([
  ['readUint32', (a) => a.readUint32()],
  ['readFloat32', (a) => a.readFloat32()],
  ['readFloat64', (a) => a.readFloat64()],
  ['readArray', (a) => a.readArray(4)],
  ['readArray', (a) => a.readArray(-1)],
])('%s refuses to read past the end', (name, read) => {
  const archive = new ReplayByteArchive(new Uint8Array(3))
  expect(() => read(archive)).toThrow(new RangeError(`${name}: insufficient bytes`))
  // The check comes before the skip, so a refused read doesn't move the offset.
  expect(archive.remainingBytes).toBe(3)
})
