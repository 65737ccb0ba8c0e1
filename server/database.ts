import { deserialize, serialize } from 'node:v8'
import { open, type RootDatabase } from 'lmdb'
import type { Shelves } from './shelves'
import { unwatched, watched } from './watched'

type Key = string | number

/** A saved map, which notes the rows that were added, changed or removed since the last save. */
class Shelf<K extends Key, Value> extends Map<K, Value> {
  readonly touched = new Set<K>()

  override set(key: K, value: Value): this {
    const touch = () => this.touched.add(key)
    touch()
    return super.set(key, watched(value, touch))
  }

  override delete(key: K): boolean {
    if (this.has(key)) this.touched.add(key)
    return super.delete(key)
  }

  override clear(): void {
    for (const key of this.keys()) this.delete(key)
  }
}

/**
 * Keeps the back end's saved maps ("shelves") in a file. The back end works on the maps in memory, and `save` writes
 * the changed rows to the file.
 */
export class Database {
  private readonly file: RootDatabase<Buffer, [shelf: string, key: Key]>
  private readonly opened = new Map<string, Shelf<Key, unknown>>()

  constructor(path: string) {
    this.file = open({ path, encoding: 'binary', overlappingSync: false })
  }

  /**
   * Whether another running process has this file open. Two back ends with the same file would overwrite each other's
   * changes.
   */
  get hasOtherUser(): boolean {
    this.file.doesExist(['', 0])
    this.file.readerCheck()
    const readers = this.file.readerList().match(/^\s*\d+/gm) ?? []
    return readers.some((pid) => Number(pid) !== process.pid)
  }

  readonly shelves: Shelves = <K extends Key, Value>(name: string) => {
    if (this.opened.has(name)) throw new Error(`two shelves are named "${name}"`)
    const shelf = new Shelf<K, Value>()
    for (const { key, value: bytes } of this.file.getRange({ start: [name] })) {
      if (key[0] !== name) break
      // Copies the buffer first, because byte arrays in the value share the memory of the buffer from which they are
      // read.
      shelf.set(key[1] as K, deserialize(Buffer.from(bytes)))
    }
    shelf.touched.clear()
    this.opened.set(name, shelf)
    return shelf
  }

  /**
   * Writes the changed rows in one transaction, which is on the disk when `save` returns. After an error the process
   * must end, because it has changes in memory that aren't in the file.
   */
  save(): void {
    const changed = [...this.opened].filter(([, { touched }]) => touched.size > 0)
    if (changed.length === 0) return
    this.file.transactionSync(() => {
      for (const [name, shelf] of changed) {
        for (const key of shelf.touched) {
          if (shelf.has(key)) this.file.putSync([name, key], serialize(unwatched(shelf.get(key))))
          else this.file.removeSync([name, key])
        }
        shelf.touched.clear()
      }
    })
  }

  close(): Promise<void> {
    return this.file.close()
  }
}
