import { decodeGbk, encodeGbk } from '../../platform/io/gbk'
import { bytesOf, ClientPacket, EMPTY, EOF } from './client-packet'
import { ut } from './ut'

export const byteArchive = {
  EOF,
  BYTEARCHIVE_ENCODE_UNKNOWN: 0,
  BYTEARCHIVE_ENCODE_GB2312: 1,
  BYTEARCHIVE_ENCODE_UTF8: 2,
} as const

/** The lowest `width` bytes of a number. */
function low(width: number, value: number): Uint8Array {
  const bytes = new Uint8Array(width)
  for (let i = 0; i < width; i++) bytes[i] = value >> (i * 8)
  return bytes
}

// The functions below turn a number into bytes for `push`. Each serves signed and unsigned numbers, because both have
// the same bytes.
export const u8 = (value: number): Uint8Array => low(1, value)
export const u16 = (value: number): Uint8Array => low(2, value)
export const u32 = (value: number): Uint8Array => low(4, value)
export const u64 = (value: number): Uint8Array =>
  Uint8Array.of(...low(4, value), ...low(4, Math.floor(value / 0x100000000)))
export function f64(value: number): Uint8Array {
  const bytes = new Uint8Array(8)
  new DataView(bytes.buffer).setFloat64(0, value, true)
  return bytes
}
export { u8 as i8, u16 as i16, u32 as i32, u64 as i64 }

/** The type names that `pop` takes, each with the type of its result. */
export interface FieldTypes {
  uint8: number
  int8: number
  uint16: number
  int16: number
  uint32: number
  int32: number
  number: number
  int64: number
  uint64: number
  bool: boolean
  double: number
  string: string
  charArr: number | number[]
}

/**
 * Reads and writes a packet's payload field by field.
 *
 * The archive and its packet each have a read position. A read moves both positions, unless the method says otherwise.
 */
export class ByteArchive {
  /** The payload of `m_data`, as it was at the last read or write. */
  inflateData: Uint8Array
  offset: number

  constructor(
    readonly m_data: ClientPacket,
    private readonly m_encoding: number = byteArchive.BYTEARCHIVE_ENCODE_GB2312,
  ) {
    this.inflateData = m_data.inflateData
    this.offset = m_data.offset
  }

  getEncoding(): number {
    return this.m_encoding
  }

  /**
   * Appends values. A text is written with its length, a plain number as 32 bits, a flag as one byte. Bytes, such as
   * `u8(1)` or a nested payload, are appended unchanged. A missing value is left out.
   */
  push(values: readonly unknown[]): void {
    const fields: Uint8Array[] = []
    for (const value of values) {
      if (typeof value === 'string') {
        const text = encodeGbk(value)
        fields.push(u32(text.length), text)
      } else if (typeof value === 'number') fields.push(u32(value))
      else if (typeof value === 'boolean') fields.push(u8(value ? 1 : 0))
      else fields.push(bytesOf(value))
    }
    this.inflateData = this.m_data.extend(this.inflateData, fields)
  }

  /** Appends a text or bytes without a length. */
  write(value: unknown): void {
    this.inflateData = this.m_data.extend(this.inflateData, [bytesOf(value)])
  }

  append(value: unknown): this {
    this.write(value)
    return this
  }

  /**
   * Reads several fields. If the payload is too short for a field, the result has undefined in its place, although the
   * result's type doesn't allow that. A field's own method (`u32()`, `text()`) returns 0 or '' instead.
   */
  pop<const T extends readonly (keyof FieldTypes)[]>(types: T): { -readonly [I in keyof T]: FieldTypes[T[I]] } {
    return types.map((type) => readers[type](this)) as { -readonly [I in keyof T]: FieldTypes[T[I]] }
  }

  // The methods below read one field each. If the payload is too short for the field, they return 0, false or ''.

  u8(): number {
    return readers.uint8(this) ?? 0
  }

  i8(): number {
    return readers.int8(this) ?? 0
  }

  u16(): number {
    return readers.uint16(this) ?? 0
  }

  i16(): number {
    return readers.int16(this) ?? 0
  }

  u32(): number {
    return readers.uint32(this) ?? 0
  }

  i32(): number {
    return readers.int32(this) ?? 0
  }

  u64(): number {
    return readers.uint64(this) ?? 0
  }

  i64(): number {
    return readers.int64(this) ?? 0
  }

  f64(): number {
    return readers.double(this) ?? 0
  }

  bool(): boolean {
    return readers.bool(this) ?? false
  }

  text(): string {
    return readers.string(this) ?? ''
  }

  /** Takes the next `length` bytes, which are a nested record, and returns an archive that reads them. */
  record(length: number): ByteArchive {
    const packet = new ClientPacket()
    packet.inflateData = this.view(length)
    return new ByteArchive(packet)
  }

  /**
   * A copy of the next `count` bytes. If fewer bytes are left, returns no bytes and moves to the end of the payload.
   */
  read(count: number): Uint8Array {
    return this.view(count).slice()
  }

  /** Like `read`, but without a copy: only for bytes that are used at once and not kept. */
  view(count: number): Uint8Array {
    const at = this.offset
    const whole = count >= 0 && at + count <= this.inflateData.length
    this.moveTo(whole ? at + count : this.inflateData.length)
    return whole ? this.inflateData.subarray(at, at + count) : EMPTY
  }

  /**
   * Moves the archive's read position back to the start of the payload. The packet's read position stays. The archive
   * is empty until the next field is read (`u32()`, `pop`), which fetches the payload from the packet again.
   */
  clear(): void {
    this.inflateData = EMPTY
    this.offset = 0
  }

  /** Returns a number above 0 while the payload has unread bytes, else `EOF`. */
  peek(): number {
    return this.offset < this.inflateData.length ? this.offset + 1 : EOF
  }

  /**
   * Moves past a field of `width` bytes and returns the position at which the field begins. If the payload is too
   * short, returns -1 and doesn't move.
   */
  take(width: number): number {
    this.inflateData = this.m_data.inflateData
    const at = this.offset
    const fits = at + width <= this.inflateData.length
    this.moveTo(fits ? at + width : at)
    return fits ? at : -1
  }

  private moveTo(offset: number): void {
    this.offset = offset
    this.m_data.offset = offset
  }
}

type Reader<T> = (archive: ByteArchive) => T | undefined

/** Makes the reader of a field of `width` bytes. `read` gets the payload and the position at which the field begins. */
const fixed =
  <T>(width: number, read: (bytes: Uint8Array, at: number) => T): Reader<T> =>
  (archive) => {
    const at = archive.take(width)
    return at < 0 ? undefined : read(archive.inflateData, at)
  }

/** Makes the reader of a field that begins with its length. */
const sized =
  <T>(length: Reader<number>, read: (bytes: Uint8Array) => T): Reader<T> =>
  (archive) => {
    const count = length(archive)
    return count === undefined ? undefined : read(archive.view(count))
  }

const low16 = (b: Uint8Array, at: number) => b[at]! | (b[at + 1]! << 8)
const low32 = (b: Uint8Array, at: number) => low16(b, at) | (low16(b, at + 2) << 16)
const long = (b: Uint8Array, at: number) => ut.getUint64By32([low32(b, at), low32(b, at + 4)], 64, false)

const uint16 = fixed(2, low16)
const uint32 = fixed(4, (b, at) => low32(b, at) >>> 0)

const readers: { [T in keyof FieldTypes]: Reader<FieldTypes[T]> } = {
  uint8: fixed(1, (b, at) => b[at]!),
  int8: fixed(1, (b, at) => (b[at]! << 24) >> 24),
  uint16,
  int16: fixed(2, (b, at) => (low16(b, at) << 16) >> 16),
  uint32,
  int32: fixed(4, low32),
  number: fixed(4, low32),
  int64: fixed(8, long),
  uint64: fixed(8, long),
  bool: fixed(1, (b, at) => b[at] === 1),
  double: fixed(8, (b, at) => new DataView(b.buffer, b.byteOffset).getFloat64(at, true)),
  string: sized(uint32, decodeGbk),
  charArr: sized(uint16, (b) => (b.length === 1 ? b[0]! : [...b])),
}
