import { encodeGbk } from '../../platform/io/gbk'

/** `peek` returns this value when the whole payload has been read. */
export const EOF = -1

export const EMPTY = new Uint8Array()

/** `value` as bytes: a text in GBK, a buffer as it is, nothing for anything else. */
export function bytesOf(value: unknown): Uint8Array {
  if (typeof value === 'string') return encodeGbk(value)
  if (value instanceof Uint8Array) return value
  if (value instanceof ArrayBuffer) return new Uint8Array(value)
  if (ArrayBuffer.isView(value)) return new Uint8Array(value.buffer, value.byteOffset, value.byteLength)
  return new Uint8Array()
}

/** One message: request id, opcodes and a payload with a read position. */
export class ClientPacket {
  /** The payload. It may be a part of a larger buffer, so don't read its `buffer` directly. */
  inflateData: Uint8Array = EMPTY
  /** How many bytes of the payload have been read. */
  offset = 0

  private _dwRequestId = 0
  private _wMOpcode = 0
  private _wSOpcode = 0
  private _dwOption = 0
  /**
   * Holds the payload that `extend` built last, with spare space behind it, so that appending a field doesn't copy the
   * payload.
   */
  private buffer: Uint8Array = EMPTY
  /** The payload that `extend` built last, a view on `buffer`. */
  private lastBuilt: Uint8Array = EMPTY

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

  /** Returns the payload. If `value` is given, sets the payload to `value` first. */
  str(value?: string | ArrayBuffer | ArrayBufferView): Uint8Array {
    if (value) this.inflateData = bytesOf(value).slice()
    return this.inflateData
  }

  /** Returns a number above 0 while the payload has unread bytes, else `EOF`. */
  peek(): number {
    return this.offset < this.inflateData.length ? this.offset + 1 : EOF
  }

  /**
   * If `whence` is 'cur', moves the packet's read position by `count` bytes, and sets the position of `archive` to the
   * same place. Returns -1 when `count` isn't a number.
   */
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

  /** Sets the payload to `before` followed by `more`, and returns it. */
  extend(before: Uint8Array, more: readonly Uint8Array[]): Uint8Array {
    let size = before.length
    for (const bytes of more) size += bytes.length
    // Append in place only to the payload that was built last. Behind an older payload, `buffer` may already hold other
    // fields.
    if (before !== this.lastBuilt || size > this.buffer.length) {
      this.buffer = new Uint8Array(Math.max(64, size * 2))
      this.buffer.set(before)
    }
    let end = before.length
    for (const bytes of more) {
      this.buffer.set(bytes, end)
      end += bytes.length
    }
    this.lastBuilt = this.buffer.subarray(0, size)
    this.inflateData = this.lastBuilt
    return this.lastBuilt
  }
}
