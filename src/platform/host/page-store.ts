import { reportError } from '../base/errors'
import type { FileStore, StoredFile } from '../engine/files'
import { memorySecureStore, memoryStore, type SecureStore, type TextStore } from '../engine/storage'

/** The page's plain store; a browser that refuses it leaves the app without a memory. */
export function pageTexts(): TextStore {
  try {
    const store = localStorage
    return {
      get: (key) => store.getItem(key),
      set: (key, value) => store.setItem(key, value),
      remove: (key) => store.removeItem(key),
      keys: () => Object.keys(store),
    }
  } catch {
    return memoryStore()
  }
}

export function openDatabase(): Promise<IDBDatabase> {
  const request = indexedDB.open('app', 1)
  request.onupgradeneeded = () => {
    for (const name of ['files', 'secrets', 'keys']) request.result.createObjectStore(name)
  }
  return answer(request)
}

const answer = <T>(request: IDBRequest<T>): Promise<T> =>
  new Promise((done, failed) => {
    request.onsuccess = () => done(request.result)
    request.onerror = () => failed(request.error)
  })

function table(database: IDBDatabase, name: string) {
  const open = (mode: IDBTransactionMode) => database.transaction(name, mode).objectStore(name)
  return {
    get: (key: string) => answer(open('readonly').get(key)),
    put: async (key: string, value: unknown) => void (await answer(open('readwrite').put(value, key))),
    remove: async (key: string) => void (await answer(open('readwrite').delete(key))),
    clear: async () => void (await answer(open('readwrite').clear())),
    async all(): Promise<[string, unknown][]> {
      const store = open('readonly')
      const [keys, values] = await Promise.all([answer(store.getAllKeys()), answer(store.getAll())])
      return keys.map((key, index) => [String(key), values[index]])
    },
  }
}

export function pageFiles(database: IDBDatabase): FileStore {
  const files = table(database, 'files')
  return {
    load: async () => (await files.all()) as [string, StoredFile][],
    put: files.put,
    remove: files.remove,
  }
}

interface Sealed {
  iv: Uint8Array<ArrayBuffer>
  data: ArrayBuffer
}

/**
 * Secrets, sealed with a key that never leaves the browser. A page that has no such keys keeps secrets in
 * memory only.
 */
export async function pageSecrets(database: IDBDatabase): Promise<SecureStore> {
  if (typeof crypto === 'undefined' || !crypto.subtle) return memorySecureStore()
  const secrets = table(database, 'secrets')
  const keys = table(database, 'keys')
  let key = (await keys.get('secrets')) as CryptoKey | undefined
  if (!key) {
    key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt'])
    await keys.put('secrets', key)
  }
  const seal = key
  return {
    async get(name) {
      const sealed = (await secrets.get(name)) as Sealed | undefined
      if (!sealed) return null
      try {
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
      await secrets.put(name, { iv, data } satisfies Sealed)
    },
    remove: secrets.remove,
    clear: secrets.clear,
  }
}
