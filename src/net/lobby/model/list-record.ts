import { ByteArchive, byteArchive } from '../../core/byte-archive'
import type { ClientPacket } from '../../core/client-packet'

/** One record of a list that the lobby sends. The record's id has already been read. */
export type ListRecord = ClientPacket | ByteArchive

export const readerOf = (record: ListRecord): ByteArchive =>
  record instanceof ByteArchive ? record : new ByteArchive(record)

/** Whether unread fields are left in the record. Older servers send records with fewer fields. */
export const hasMore = (a: ByteArchive): boolean => a.peek() !== byteArchive.EOF
