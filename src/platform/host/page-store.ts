import { clock } from '../base/clock'
import { reportError } from '../base/errors'
import type { FileStore, StoredFile } from '../engine/files'
import { memorySecureStore, memoryStore, type SecureStore, type TextStore } from '../engine/storage'

/**
 * Texts in the browser's `localStorage`. A text that the browser refuses to store is held in memory until the page is
 * closed.
 */
export function pageTexts(): TextStore {
  const refused = memoryStore()
  const store = plainStore()
  if (!store) return refused
  return {
    get: (key) => refused.get(key) ?? store.getItem(key),
    set(key, value) {
      refused.remove(key)
      try {
        store.setItem(key, value)
      } catch {
        refused.set(key, value)
      }
    },
    remove(key) {
      refused.remove(key)
      store.removeItem(key)
    },
    keys: () => [...new Set([...Object.keys(store), ...refused.keys()])],
  }
}

/** Null where the page has no `localStorage`: some browsers throw when it is asked for, and many web views lack it. */
function plainStore(): Storage | null {
  try {
    return localStorage
  } catch {
    return null
  }
}

type Tables = (name: 'files' | 'secrets' | 'keys') => IDBObjectStore

/** Runs `work` in one transaction. `work` returns a function that gives the result when the transaction is complete. */
type Database = <T>(mode: IDBTransactionMode, work: (tables: Tables) => () => T) => Promise<T>

const TABLES = ['files', 'secrets', 'keys']

/** Milliseconds after which a transaction counts as unanswered, also when the database hasn't opened yet. */
const PATIENCE = 10000

/**
 * Opens the database. If a transaction fails, it is repeated once on a new connection, because phones close the
 * connections of a page in the background. After an unanswered transaction, all later ones fail at once, because a
 * database that hangs in Safari may do so until the browser is started anew.
 */
export function pageDatabase(): Database {
  let connection: Promise<IDBDatabase> | null = null
  let silence: Error | null = null
  const run: Database = async (mode, work) => {
    if (silence) throw silence
    connection ??= connect()
    const own = connection
    try {
      const transaction = (await own).transaction(TABLES, mode)
      const found = work((name) => transaction.objectStore(name))
      await new Promise<void>((done, failed) => {
        transaction.oncomplete = () => done()
        transaction.onabort = () => failed(transaction.error ?? new Error('the database is gone'))
      })
      return found()
    } catch (error) {
      if (connection === own) connection = null
      throw error
    }
  }
  return (mode, work) =>
    new Promise((done, failed) => {
      const giveUp = () => {
        silence = new Error("the database doesn't answer")
        failed(silence)
        // The connection may still open, and would then stay open unused.
        connection?.then((opened) => opened.close()).catch(nothing)
      }
      // Waits in two halves, because on a device that has slept a time-out runs before an answer that is already there.
      let timer = clock.setTimeout(() => {
        timer = clock.setTimeout(giveUp, PATIENCE / 2)
      }, PATIENCE / 2)
      run(mode, work)
        .catch(() => run(mode, work))
        .then(done, failed)
        .finally(() => clock.clearTimeout(timer))
    })
}

function connect(): Promise<IDBDatabase> {
  const request = indexedDB.open('app', 1)
  request.onupgradeneeded = () => {
    for (const name of TABLES) request.result.createObjectStore(name)
  }
  return new Promise((done, failed) => {
    request.onsuccess = () => done(request.result)
    request.onerror = () => failed(request.error)
  })
}

const nothing = () => {}

export function pageFiles(database: Database): FileStore {
  return {
    load: () =>
      database('readonly', (tables) => {
        const keys = tables('files').getAllKeys()
        const files = tables('files').getAll()
        return () => keys.result.map((key, index): [string, StoredFile] => [String(key), files.result[index]])
      }),
    put: (path, file) => change(database, (tables) => tables('files').put(file, path)),
    remove: (path) => change(database, (tables) => tables('files').delete(path)),
  }
}

const change = (database: Database, work: (tables: Tables) => void): Promise<void> =>
  database('readwrite', (tables) => {
    work(tables)
    return nothing
  })

interface Sealed {
  iv: Uint8Array<ArrayBuffer>
  data: ArrayBuffer
}

/**
 * Secrets in the browser's database, encrypted with a key that scripts can't read. If the browser can't encrypt a
 * secret or refuses to store it, the secret is held in memory until the page is closed.
 */
export async function pageSecrets(database: Database): Promise<SecureStore> {
  const refused = memorySecureStore()
  if (typeof crypto === 'undefined' || !crypto.subtle) return refused
  const read = <T>(name: 'secrets' | 'keys', key: string) =>
    database('readonly', (tables) => {
      const found: IDBRequest<T | undefined> = tables(name).get(key)
      return () => found.result
    })
  const kept = await read<CryptoKey>('keys', 'secrets')
  const seal =
    kept ?? (await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt']))
  // Saves the key. This is repeated with every secret, because the browser may have emptied the database meanwhile, or
  // may have had no room for the key before.
  const keepSeal = (tables: Tables) => tables('keys').put(seal, 'secrets')
  if (!kept) await change(database, keepSeal).catch((error) => reportError(error, 'secure store'))
  return {
    async get(name) {
      const kept = await refused.get(name)
      if (kept !== null) return kept
      try {
        const sealed = await read<Sealed>('secrets', name)
        if (!sealed) return null
        return new TextDecoder().decode(
          await crypto.subtle.decrypt({ name: 'AES-GCM', iv: sealed.iv }, seal, sealed.data),
        )
      } catch (error) {
        reportError(error, 'secure store')
        return null
      }
    },
    async set(name, value) {
      const iv = crypto.getRandomValues(new Uint8Array(12))
      const data = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, seal, new TextEncoder().encode(value))
      await refused.remove(name)
      try {
        await change(database, (tables) => {
          keepSeal(tables)
          tables('secrets').put({ iv, data } satisfies Sealed, name)
        })
      } catch (error) {
        reportError(error, 'secure store')
        await refused.set(name, value)
      }
    },
    async remove(name) {
      await refused.remove(name)
      await change(database, (tables) => tables('secrets').delete(name))
    },
    async clear() {
      await refused.clear()
      await change(database, (tables) => tables('secrets').clear())
    },
  }
}
