import type { ByteArchive } from '../../src/net/core/byte-archive'
import { u16 } from '../../src/net/core/byte-archive'
import { CustomSerializer } from '../../src/net/core/custom-serializer'
import { writeLengthForm } from '../../src/net/core/length-update'
import type { Fields, FieldValues } from '../../src/net/core/update-mask'
import { written } from '../../src/net/core/wire'

export const bytes = (...values: unknown[]) => written((a) => a.push(values))

/** The values as one record, with its length before it. */
export function sized(...values: unknown[]): unknown[] {
  const record = bytes(...values)
  return [u16(record.length), record]
}

/** A count or length as it goes over the wire: in two bytes, or in more when it doesn't fit into them. */
export const count = (value: number) => written((a) => CustomSerializer.MfcSaveCount(a, value))

export const update = <T>(fields: Fields<T>, values: FieldValues) =>
  written((a: ByteArchive) => writeLengthForm(a, fields, values))
