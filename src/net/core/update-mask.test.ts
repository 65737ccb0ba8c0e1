/*
 * Checks the bit layout of a mask and the two forms of an update: the typed form, where bare
 * values follow the mask, and the length form, where a 16-bit length precedes each value. The
 * tests share one class and one field table. The byte 99 behind an update is a marker: reading it
 * next proves that the reader stopped exactly where it should.
 */
import { expect, test } from 'vitest'
import { Bitset } from './bitset'
import { ByteArchive, u8, u16, u32 } from './byte-archive'
import { ClientPacket } from './client-packet'
import { readLengthForm, writeLengthForm } from './length-update'
import { type Fields, readTyped, UpdateMask, writeTyped } from './update-mask'

class Thing {
  wealth = 0
  name = ''
  slots = [0, 0]
  open = false
  total = 0
  add(value: number) {
    this.total += value
  }
}

/**
 * Covers each kind of target: a property, a place in a list, and a method. The ids 33 and 40 lie
 * in the mask's second block of 32 bits.
 */
const fields: Fields<Thing> = {
  5: ['string', 'name'],
  13: ['uint32', 'wealth'],
  14: ['int32', 'slots', 1],
  33: ['bool', 'open'],
  40: ['uint16', 'add'],
}

/** A message of these values, with a reader at its start. */
function message(...values: unknown[]) {
  const archive = new ByteArchive(new ClientPacket())
  archive.push(values)
  return archive
}

test('a mask keeps bit i at bit i mod 8 of byte i div 8', () => {
  const mask = new UpdateMask()
  // The mask has no bytes before `setCount`, and a write past the end of a typed array is ignored.
  mask.setBit(0)
  expect([mask.getBit(0), mask.getMask().length]).toEqual([false, 0])
  mask.setCount(40)
  mask.setBit(33)
  // 40 bits are rounded up to two blocks, which are 8 bytes. Bit 33 is bit 1 of byte 4, so this
  // byte is 2.
  expect([mask.getBlockCount(), mask.getLength(), mask.getMask()[4]]).toEqual([2, 8, 2])
  // This sets bits 0 and 31 and replaces block 0 only, so bit 33 in block 1 stays set.
  mask.addMaskValue(0, 0x80000001, true)
  expect([...mask.getIds()]).toEqual([0, 31, 33])
  mask.unsetBit(33)
  expect(mask.getBit(33)).toBe(false)
})

test('both forms write what they read, in ascending order of the ids', () => {
  const values = { 40: 7, 13: 1000, 5: '小明', 33: true, 14: -3 }
  const expected = { wealth: 1000, name: '小明', slots: [0, -3], open: true, total: 7 }

  const typed = message()
  writeTyped(typed, fields, values)
  typed.push([u8(99)])
  const fromTyped = new Thing()
  // Five fields arrive, but only four marks are expected, because 34 bits end at id 33 and id 40
  // falls outside.
  const marks = new Bitset(34)
  expect(readTyped(typed, fromTyped, fields, [], marks)).toBe(true)
  expect({ ...fromTyped }).toEqual(expected)
  expect([5, 13, 14, 33].every((id) => marks.test(id)) && marks.count() === 4).toBe(true)
  expect(typed.u8()).toBe(99)

  const sized = message()
  writeLengthForm(sized, fields, values)
  sized.push([u8(99)])
  const fromSized = new Thing()
  expect(readLengthForm(sized.m_data, fromSized, fields)).toEqual([5, 13, 14, 33, 40])
  expect({ ...fromSized }).toEqual(expected)
  expect(new ByteArchive(sized.m_data).u8()).toBe(99)
})

test('wealth alone is one block with bit 13, and only the length form says how long it is', () => {
  // One block, as a 16-bit number with the low byte first, and then its four bytes. Bit 13 is bit
  // 5 of byte 1, which gives 0x20. The value 1000 is 0x03e8, so it begins with 0xe8, 3.
  const mask = [1, 0, 0, 0x20, 0, 0]
  const typed = message()
  writeTyped(typed, fields, { 13: 1000 })
  expect([...typed.inflateData]).toEqual([...mask, 0xe8, 3, 0, 0])
  const sized = message()
  writeLengthForm(sized, fields, { 13: 1000 })
  expect([...sized.inflateData]).toEqual([...mask, 4, 0, 0xe8, 3, 0, 0])
})

/**
 * Type codes by field id. Ids 20 to 22 match the values in the first row below: a 32-bit number, 8
 * bytes and a text. The code 6 at id 23 belongs to no type.
 */
const types = new Array<number>(32).fill(0)
types[20] = 2
types[21] = 5
types[22] = 4
types[23] = 6

test.each([
  ['values of told types are passed over', (1 << 20) | (1 << 21) | (1 << 22), [u32(7), new Uint8Array(8), 'ab'], true],
  ['a type that is none ends the update', 1 << 23, [], false],
  ['an id behind the told types ends it', 1 << 31, [], false],
])('fields that only the server knows: %s', (_, bits, values, whole) => {
  const archive = message(u16(1), u32(bits | (1 << 13)), u32(1000), ...values, u8(99))
  const thing = new Thing()
  // The slice ends at id 30, so id 31 has no type code at all. Id 13 comes before all of these
  // ids, so `wealth` is stored even when the result is false.
  expect(readTyped(archive, thing, fields, types.slice(0, 31))).toBe(whole)
  expect(thing.wealth).toBe(1000)
  expect(archive.u8()).toBe(99)
})

test('the length form steps over a field it does not know, whatever kind of message it is given', () => {
  // Id 9 isn't in `fields`. Its length of 3 is all that the reader needs to find the value of id
  // 13.
  const bytes = () => message(u16(1), u32((1 << 9) | (1 << 13)), u16(3), Uint8Array.of(1, 2, 3), u16(4), u32(5), u8(99))
  for (const archive of [bytes(), bytes().m_data]) {
    const thing = new Thing()
    readLengthForm(archive, thing, fields)
    expect(thing.wealth).toBe(5)
    expect((archive instanceof ByteArchive ? archive : new ByteArchive(archive)).u8()).toBe(99)
  }
})

test('a value that the message cuts off keeps the old one, or counts as 0 where that is asked', () => {
  // The length promises 4 bytes, but only one follows.
  const cut = () => message(u16(1), u32(1 << 13), u16(4), u8(1))
  const thing = new Thing()
  thing.wealth = 8
  readLengthForm(cut(), thing, fields)
  expect(thing.wealth).toBe(8)
  readLengthForm(cut(), thing, fields, undefined, 'zero')
  expect(thing.wealth).toBe(0)
})

test('a mask that promises more than the message has ends with the message', () => {
  // The count promises 65535 blocks, but two follow. The second holds 2, which is bit 1 of block 1
  // and so id 33. The id is reported although it has no value.
  expect(readLengthForm(message(u16(0xffff), u32(0), u32(2)), new Thing(), fields)).toEqual([33])
  expect(readTyped(message(u16(0xffff)), new Thing(), fields, types)).toBe(true)
})
