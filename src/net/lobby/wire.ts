import type { ByteArchive } from '../core/byte-archive'
import { CustomSerializer } from '../core/custom-serializer'
import { eachRecord, type HandlerOf } from '../core/wire'
import type { PlazaSession } from './plaza-session'

export type Handler = HandlerOf<PlazaSession>
export type Handlers = { readonly [subOpcode: number]: Handler }

interface Page {
  first: boolean
  last: boolean
  each(read: (record: ByteArchive) => void): void
}

/** Reads the head of a page. A page is one message of a list that is too long for a single message. */
export function pageOf(a: ByteArchive): Page {
  const total = a.u32()
  const offset = a.u32()
  const count = CustomSerializer.MfcLoadCount(a)
  return {
    first: offset === 0,
    last: offset + count >= total,
    each: (read) => eachRecord(a, count, read, CustomSerializer.MfcLoadCount),
  }
}
