import { deserialize, serialize } from 'node:v8'
import { open, type RootDatabase } from 'lmdb'
import type { Shelves } from './shelves'

type Key = string | number

interface Shelf {
  readonly rows: Map<Key, unknown>
  /** Each row as the file has it. */
  readonly written: Map<Key, { value: unknown; bytes: Buffer }>
}

/** The shelves in a file. The back end works on them in memory; `save` finds what it has changed. */
export class Database {
  private readonly file: RootDatabase<Buffer, [shelf: string, key: Key]>
  private readonly opened = new Map<string, Shelf>()

  constructor(path: string) {
    this.file = open({ path, encoding: 'binary', overlappingSync: false })
  }

  /** Two back ends would write over each other's changes. Whoever has read the file is listed there until he ends. */
  get hasOtherUser(): boolean {
    this.file.doesExist(['', 0])
    this.file.readerCheck()
    const readers = this.file.readerList().match(/^\s*\d+/gm) ?? []
    return readers.some((pid) => Number(pid) !== process.pid)
  }

  readonly shelves: Shelves = <K extends Key, Value>(name: string) => {
    if (this.opened.has(name)) throw new Error(`two shelves are named "${name}"`)
    const rows = new Map<K, Value>()
    const written: Shelf['written'] = new Map()
    for (const { key, value: bytes } of this.file.getRange({ start: [name] })) {
      if (key[0] !== name) break
      // From a copy: bytes within the value are views of what they were read from.
      const value: Value = deserialize(Buffer.from(bytes))
      rows.set(key[1] as K, value)
      written.set(key[1], { value, bytes })
    }
    this.opened.set(name, { rows, written })
    return rows
  }

  /** One transaction, on the disk when it returns. After an error the process must end: it knows more than the file. */
  save(): void {
    const changes: (() => void)[] = []
    for (const [name, { rows, written }] of this.opened) {
      for (const [key, value] of rows) {
        const before = written.get(key)
        if (before && before.value === value && Object.isFrozen(value)) continue
        const bytes = serialize(value)
        if (!before?.bytes.equals(bytes)) changes.push(() => this.file.putSync([name, key], bytes))
        written.set(key, { value, bytes })
      }
      for (const key of written.keys()) {
        if (rows.has(key)) continue
        changes.push(() => this.file.removeSync([name, key]))
        written.delete(key)
      }
    }
    if (changes.length === 0) return
    this.file.transactionSync(() => {
      for (const change of changes) change()
    })
  }

  close(): Promise<void> {
    return this.file.close()
  }
}
