import { ByteArchive, byteArchive } from '../../core/byte-archive'
import type { ClientPacket } from '../../core/client-packet'

/** One record of a lobby list: a packet or an archive that stands behind the record's id. */
export type ListRecord = ClientPacket | ByteArchive

export const readerOf = (record: ListRecord): ByteArchive =>
  record instanceof ByteArchive ? record : new ByteArchive(record)

/** Servers of different ages end a record earlier or later. */
export const hasMore = (a: ByteArchive): boolean => a.peek() !== byteArchive.EOF
