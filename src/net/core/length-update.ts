import type { Bitset } from './bitset'
import { ByteArchive, u16 } from './byte-archive'
import { ClientPacket } from './client-packet'
import { type Fields, type FieldValues, readMask, readValue, storeValue, writeMask, written } from './update-mask'

/**
 * Reads an update whose values are each preceded by their length, so that fields which the table doesn't
 * know can be stepped over. Answers which of the known ones were present, in ascending order.
 *
 * A value that the end of the message cuts off leaves the object's old one, or zeroes a number when
 * `whenCut` says so.
 */
export function readLengthForm<T extends object>(
  message: ClientPacket | ByteArchive,
  target: T,
  fields: Fields<T>,
  marks?: Bitset,
  whenCut: 'keep' | 'zero' = 'keep',
): number[] {
  const archive = message instanceof ByteArchive ? message : new ByteArchive(message)
  const ids: number[] = []
  for (const id of readMask(archive).getIds()) {
    marks?.set(id)
    const length = archive.u16()
    const field = fields[id]
    if (field) {
      ids.push(id)
      const value = readValue(archive, field[0]) ?? (whenCut === 'zero' ? 0 : undefined)
      if (value !== undefined) storeValue(target, field, value)
    } else archive.m_data.seekg(length, 'cur', archive)
  }
  return ids
}

export function writeLengthForm<T>(archive: ByteArchive, fields: Fields<T>, values: FieldValues): void {
  for (const [id, value] of writeMask(archive, values)) {
    const field = new ClientPacket()
    new ByteArchive(field).push([written(fields, id, value)])
    archive.push([u16(field.str().length), field.str()])
  }
}
