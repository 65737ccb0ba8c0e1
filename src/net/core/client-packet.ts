import { encodeGbk } from '../../platform/io/gbk'

/** What `peek` answers when everything has been read. */
export const EOF = -1

export const EMPTY = new Uint8Array()

/** The bytes that a value stands for: a text's in GBK, a byte buffer's own, none for anything else. */
export function bytesOf(value: unknown): Uint8Array {
  if (typeof value === 'string') return encodeGbk(value)
  if (value instanceof Uint8Array) return value
  if (value instanceof ArrayBuffer) return new Uint8Array(value)
  if (ArrayBuffer.isView(value)) return new Uint8Array(value.buffer, value.byteOffset, value.byteLength)
  return new Uint8Array()
}

/** One message: who asked, what it is, and a payload with a read position. */
export class ClientPacket {
  /** The payload. It may be a view on a larger buffer: go by its length, never by its `buffer`. */
  inflateData: Uint8Array = EMPTY
  /** How much of the payload has been read. */
  offset = 0

  private _dwRequestId = 0
  private _wMOpcode = 0
  private _wSOpcode = 0
  private _dwOption = 0
  /** Where the payload grows, so that a long one isn't copied for every field. */
  private room: Uint8Array = EMPTY
  /** The payload that grew there last. */
  private grown: Uint8Array = EMPTY

  constructor(from?: ClientPacket)
  constructor(requestId: number, mainOpcode: number, subOpcode: number)
  constructor(first: ClientPacket | number = 0, mainOpcode = 0, subOpcode = 0) {
    if (typeof first === 'number') {
      this.setRequestId(first)
      this.setOpcode(mainOpcode, subOpcode)
    } else {
      this.setRequestId(first.getRequestId())
      this.setOpcode(first.getMainOpcode(), first.getSubOpcode())
      this.setOption(first.getOption())
      this.inflateData = first.inflateData.slice()
    }
  }

  getRequestId(): number {
    return this._dwRequestId
  }

  setRequestId(id: number): void {
    this._dwRequestId = id >>> 0
  }

  getMainOpcode(): number {
    return this._wMOpcode
  }

  getSubOpcode(): number {
    return this._wSOpcode
  }

  setOpcode(main: number, sub: number): void {
    this._wMOpcode = main & 0xffff
    this._wSOpcode = sub & 0xffff
  }

  getOption(): number {
    return this._dwOption
  }

  setOption(option: number): void {
    this._dwOption = option >>> 0
  }

  /** Appends a text in GBK, or bytes. */
  write(value: unknown): void {
    this.extend(this.inflateData, [bytesOf(value)])
  }

  /** Replaces the payload when a value is given; answers the payload. */
  str(value?: string | ArrayBuffer | ArrayBufferView): Uint8Array {
    if (value) this.inflateData = bytesOf(value).slice()
    return this.inflateData
  }

  /** Above 0 while something is left to read, else `EOF`. */
  peek(): number {
    return this.offset < this.inflateData.length ? this.offset + 1 : EOF
  }

  /** Skips bytes, for an archive over this packet too; -1 when the count is no number. */
  seekg(count: unknown, whence: string, archive?: { offset: number }): 0 | -1 {
    if (typeof count !== 'number' || Number.isNaN(count)) return -1
    if (whence === 'cur') {
      this.offset = Math.max(0, this.offset + count)
      if (archive) archive.offset = this.offset
    }
    return 0
  }

  isEOF(): boolean {
    return this.offset >= this.inflateData.length
  }

  clear(): void {
    this.inflateData = EMPTY
    this.offset = 0
  }

  /** Makes the payload what was written before, followed by more. */
  extend(before: Uint8Array, more: readonly Uint8Array[]): Uint8Array {
    let size = before.length
    for (const bytes of more) size += bytes.length
    // Only what grew there last may go on in place: nobody else holds the bytes behind it.
    if (before !== this.grown || size > this.room.length) {
      this.room = new Uint8Array(Math.max(64, size * 2))
      this.room.set(before)
    }
    let end = before.length
    for (const bytes of more) {
      this.room.set(bytes, end)
      end += bytes.length
    }
    this.grown = this.room.subarray(0, size)
    this.inflateData = this.grown
    return this.grown
  }
}
