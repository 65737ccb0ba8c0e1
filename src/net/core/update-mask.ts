import { UpdateDefine } from '../defs/update-define'
import { Bitset } from './bitset'
import { type ByteArchive, f64, u8, u16, u32, u64 } from './byte-archive'

/** The bitmap of the field ids that an update carries. */
export class UpdateMask {
  private count = 0
  private bytes = new Uint8Array(0)

  setCount(bits: number): void {
    this.count = bits
    this.bytes = new Uint8Array(Math.floor((bits + 31) / 32) * 4)
  }

  getCount(): number {
    return this.count
  }

  getBlockCount(): number {
    return this.bytes.length / 4
  }

  getLength(): number {
    return this.bytes.length
  }

  /** Returns the mask's own bytes, not a copy. Writing to these bytes changes the mask. */
  getMask(): Uint8Array {
    return this.bytes
  }

  setBit(i: number): void {
    this.bytes[i >>> 3]! |= 1 << (i & 7)
  }

  unsetBit(i: number): void {
    this.bytes[i >>> 3]! &= ~(1 << (i & 7))
  }

  getBit(i: number): boolean {
    return ((this.bytes[i >>> 3] ?? 0) & (1 << (i & 7))) !== 0
  }

  /**
   * The ids whose bits are set, ascending. The ids are generated one by one, because a list of all ids in a damaged
   * mask could have half a million entries.
   */
  *getIds(): Generator<number> {
    for (let id = 0; id < this.bytes.length * 8; id++) if (this.getBit(id)) yield id
  }

  addMaskValue(block: number, value: number, littleEndian: boolean): void {
    new DataView(this.bytes.buffer).setUint32(block * 4, value, littleEndian)
  }
}

/** Base of objects whose fields a server updates. `m_updateMask` marks the fields that were updated last. */
export class Updatable {
  readonly m_updateMask: Bitset

  constructor(fieldCount: number) {
    this.m_updateMask = new Bitset(fieldCount)
  }

  isFieldUpdate(id: number): boolean {
    return this.m_updateMask.test(id)
  }

  clearUpdateMask(): void {
    this.m_updateMask.reset()
  }
}

/** The types in which an update can carry a value, named as `ByteArchive.pop` names them. */
interface Values {
  uint8: number
  int8: number
  uint16: number
  int16: number
  uint32: number
  int32: number
  int64: number
  double: number
  bool: boolean
  string: string
}
export type Form = keyof Values
export type Value = Values[Form]

/** The names of T's properties that hold a value of type V, and of T's methods that take such a value. */
type Takes<T, V> = {
  [K in keyof T]-?: T[K] extends (...args: infer A) => unknown
    ? [V] extends A
      ? K
      : never
    : V extends T[K]
      ? K
      : never
}[keyof T]
/** The names of T's properties that are lists of values of type V. */
type Holds<T, V> = { [K in keyof T]-?: T[K] extends V[] ? K : never }[keyof T]

/** The type of a field's value, and where the value goes: to a property, to a method, or to a place in a list. */
export type Field<T> = {
  [F in Form]: readonly [form: F, to: Takes<T, Values[F]>] | readonly [form: F, to: Holds<T, Values[F]>, place: number]
}[Form]

/** An object's fields by their ids, for the functions that read and write updates. */
export type Fields<T> = { readonly [id: number]: Field<T> }

export function readValue(archive: ByteArchive, form: Form): Value | undefined {
  return archive.pop([form])[0]
}

const widths = { uint8: u8, int8: u8, uint16: u16, int16: u16, uint32: u32, int32: u32, int64: u64, double: f64 }

/** `value` as `ByteArchive.push` takes it: a number in the width of its field, a text or a flag as it is. */
export function written<T>(fields: Fields<T>, id: number, value: Value): unknown {
  const field = fields[id]
  if (!field) throw new Error(`no form is known for the field ${id}`)
  const [form] = field
  return form === 'string' || form === 'bool' ? value : widths[form](Number(value))
}

export function storeValue<T extends object>(target: T, [, to, place]: Field<T>, value: Value): void {
  const record = target as Record<PropertyKey, unknown>
  const held = record[to]
  if (typeof held === 'function') held.call(target, value)
  else if (place === undefined) record[to] = value
  else (held as Value[])[place] = value
}

/** Reads the mask that begins every update. */
export function readMask(archive: ByteArchive): UpdateMask {
  const [count = 0] = archive.pop(['uint16'])
  const blocks: number[] = []
  while (blocks.length < count) {
    const [bits] = archive.pop(['uint32'])
    // Stop at the end of the message, because a damaged `count` may be far too high.
    if (bits === undefined) break
    blocks.push(bits)
  }
  const mask = new UpdateMask()
  mask.setCount(blocks.length * 32)
  blocks.forEach((bits, block) => {
    mask.addMaskValue(block, bits, true)
  })
  return mask
}

/**
 * The new values that an update carries, by field id. An update needs its values in ascending order of the ids, and a
 * plain object keeps number keys in this order.
 */
export type FieldValues = { readonly [id: number]: Value }

/** Writes the mask for `values`, and returns the values in the order in which they must follow the mask. */
export function writeMask(archive: ByteArchive, values: FieldValues): [id: number, value: Value][] {
  const present = Object.entries(values).map(([id, value]): [number, Value] => [Number(id), value])
  const mask = new UpdateMask()
  mask.setCount(Math.max(-1, ...present.map(([id]) => id)) + 1)
  for (const [id] of present) mask.setBit(id)
  archive.push([u16(mask.getBlockCount()), mask.getMask()])
  return present
}

const formOfType: { [type: number]: Form } = {
  [UpdateDefine.UPDATE_FIELD_TYPE_INT8]: 'uint8',
  [UpdateDefine.UPDATE_FIELD_TYPE_INT16]: 'uint16',
  [UpdateDefine.UPDATE_FIELD_TYPE_INT32]: 'uint32',
  [UpdateDefine.UPDATE_FIELD_TYPE_INT64]: 'int64',
  [UpdateDefine.UPDATE_FIELD_TYPE_STRING]: 'string',
  [UpdateDefine.UPDATE_FIELD_TYPE_DOUBLE]: 'double',
}

/**
 * Reads an update whose values carry no lengths. Rooms send such updates for users and tables. `types` holds the type
 * codes that the room has told, for fields that `fields` lacks. The values of these fields go to `others`.
 *
 * Returns false at a field whose type is unknown. The rest of the message can't be read then, because the length of
 * that field is unknown too.
 */
export function readTyped<T extends object>(
  archive: ByteArchive,
  target: T,
  fields: Fields<T>,
  types: ArrayLike<number>,
  marks?: Bitset,
  others?: Value[],
): boolean {
  for (const id of readMask(archive).getIds()) {
    marks?.set(id)
    const field = fields[id]
    const form = field ? field[0] : formOfType[types[id] ?? -1]
    if (!form) return false
    const value = readValue(archive, form)
    if (value === undefined) continue
    if (field) storeValue(target, field, value)
    else others?.push(value)
  }
  return true
}

export function writeTyped<T>(archive: ByteArchive, fields: Fields<T>, values: FieldValues): void {
  for (const [id, value] of writeMask(archive, values)) archive.push([written(fields, id, value)])
}
