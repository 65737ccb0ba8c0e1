import type { ByteArchive, FieldTypes } from '../../../net/core/byte-archive'
import { eachEntry } from '../../../net/core/wire'
import type { GameClient } from '../game-client'

/** Reads the body of one of the game's messages and updates the client with it. */
export type Reader = (client: GameClient, a: ByteArchive) => void
export type Readers = { readonly [subOpcode: number]: Reader }

/** Reads one value for each chair. */
export const four = <T>(read: () => T): T[] => [read(), read(), read(), read()]

/** Reads a list that begins with the number of its entries. */
export function list<T>(a: ByteArchive, read: () => T, count = a.u16()): T[] {
  const entries: T[] = []
  eachEntry(a, count, () => void entries.push(read()))
  return entries
}

export const cards = (a: ByteArchive): number[] => list(a, () => a.u8())

/** Reads fields that older servers don't send. If the message has ended, the result is empty. */
export const ifMore = <T extends object>(a: ByteArchive, read: () => T): Partial<T> => (a.peek() > 0 ? read() : {})

/**
 * Skips fields that the client doesn't need. Returns an empty object, so that `...skip(…)` can stand among the fields
 * of an object.
 */
export function skip(a: ByteArchive, ...types: (keyof FieldTypes)[]): object {
  a.pop(types)
  return {}
}
