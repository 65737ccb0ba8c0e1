import { decodeGbk } from '../../platform/io/gbk'
import { logger } from '../core/logger'

/**
 * Reads a replay file. When too few bytes are left, some methods return 0, false or '' and skip nothing, and others
 * throw a RangeError. Only `readString` may have skipped the length of the text when it returns ''. Don't make the
 * methods alike, because the games' parsers rely on this difference.
 */
export class ReplayByteArchive {
  private readonly view: DataView
  private offset = 0

  constructor(private readonly bytes: Uint8Array) {
    this.view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  }

  get remainingBytes(): number {
    return this.bytes.length - this.offset
  }

  reset(): void {
    this.offset = 0
  }

  readUint8(): number {
    return this.view.getUint8(this.demand(1, 'readUint8: no more data'))
  }

  readUint16(): number {
    return this.has(2) ? this.view.getUint16(this.skip(2), true) : 0
  }

  readInt32(): number {
    return this.has(4) ? this.view.getInt32(this.skip(4), true) : 0
  }

  readUint32(): number {
    return this.view.getUint32(this.demand(4, 'readUint32: insufficient bytes'), true)
  }

  /** The result is exact only up to 2^53. */
  readInt64(): number {
    return this.has(8) ? Number(this.view.getBigInt64(this.skip(8), true)) : 0
  }

  readFloat32(): number {
    return this.view.getFloat32(this.demand(4, 'readFloat32: insufficient bytes'), true)
  }

  readFloat64(): number {
    return this.view.getFloat64(this.demand(8, 'readFloat64: insufficient bytes'), true)
  }

  readBool(): boolean {
    return this.has(1) && this.readUint8() === 1
  }

  readArray(length: number): Uint8Array {
    const start = this.demand(length, 'readArray: insufficient bytes')
    return this.bytes.slice(start, this.offset)
  }

  /** A text in a field of fixed length, filled up with NULs. */
  readStringData(length: number): string {
    return this.has(length) ? decodeGbk(this.readArray(length)).replaceAll('\0', '') : ''
  }

  readString(): string {
    const length = this.readInt32()
    if (length > 0 && this.has(length)) return this.readStringData(length)
    logger.warn(`[ByteArchive] readString: invalid length ${length}, remaining=${this.remainingBytes}`)
    return ''
  }

  /** Whether `length` more bytes are left. A damaged file can contain any length, even a negative one. */
  private has(length: number): boolean {
    return length >= 0 && length <= this.remainingBytes
  }

  /** Skips `length` bytes, and returns the offset of the first one. */
  private skip(length: number): number {
    this.offset += length
    return this.offset - length
  }

  private demand(length: number, message: string): number {
    if (!this.has(length)) throw new RangeError(message)
    return this.skip(length)
  }
}
