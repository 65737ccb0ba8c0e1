import type { Bitset } from './bitset'
import { ByteArchive, u16 } from './byte-archive'
import { ClientPacket } from './client-packet'
import { type Fields, type FieldValues, readMask, readValue, storeValue, writeMask, written } from './update-mask'

/**
 * Reads an update in which a length precedes each value, and stores its values in `target`. Skips fields that `fields`
 * lacks. Returns the ids of all other fields in the update, ascending, even if their value was cut off.
 *
 * `whenCut` is for a value that the end of the message cuts off: 'keep' leaves the old value in `target`, 'zero' stores
 * 0.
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
