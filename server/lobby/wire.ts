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

/** Writes a count or length in two bytes, or in more bytes if the number is too large for two. */
export const count = (value: number) => written((a) => CustomSerializer.MfcSaveCount(a, value))

export const update = <T>(fields: Fields<T>, values: FieldValues) =>
  written((a: ByteArchive) => writeLengthForm(a, fields, values))
