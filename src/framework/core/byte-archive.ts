/*
 * Offers the network layer's reader of the same name through getters instead of methods. Reading a
 * property moves on to the next value, so read the fields in the packet's order and keep a value
 * that is needed twice.
 */
import { ByteArchive as Fields } from '../../net/core/byte-archive'

/** Reads a packet's payload, each property the next value of its type. */
export class ByteArchive {
  private readonly fields: Fields

  constructor(...payload: ConstructorParameters<typeof Fields>) {
    this.fields = new Fields(...payload)
  }

  get int8(): number {
    return this.fields.i8()
  }

  get uint8(): number {
    return this.fields.u8()
  }

  get int16(): number {
    return this.fields.i16()
  }

  get uint16(): number {
    return this.fields.u16()
  }

  get int32(): number {
    return this.fields.i32()
  }

  get uint32(): number {
    return this.fields.u32()
  }

  get bool(): boolean {
    return this.fields.bool()
  }

  get string(): string {
    return this.fields.text()
  }
}
