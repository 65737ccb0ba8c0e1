/** Texts by key. `set` may throw when the device's storage is full. */
export interface TextStore {
  get(key: string): string | null
  set(key: string, value: string): void
  remove(key: string): void
  keys(): string[]
}

export function memoryStore(texts = new Map<string, string>()): TextStore {
  return {
    get: (key) => texts.get(key) ?? null,
    set: (key, value) => void texts.set(key, String(value)),
    remove: (key) => void texts.delete(key),
    keys: () => [...texts.keys()],
  }
}

let texts = memoryStore()

export function useStorage(next: TextStore): void {
  texts = next
}

/** Texts that the device keeps between two runs of the app. Secrets don't belong here but in `secureStore`. */
export const storage: TextStore = {
  get: (key) => texts.get(key),
  set: (key, value) => texts.set(key, value),
  remove: (key) => texts.remove(key),
  keys: () => texts.keys(),
}

/** Secrets such as login tokens. */
export interface SecureStore {
  get(key: string): Promise<string | null>
  set(key: string, value: string): Promise<void>
  remove(key: string): Promise<void>
  clear(): Promise<void>
}

/** Holds secrets in memory until the app ends, for devices that can't protect them. */
export function memorySecureStore(): SecureStore {
  const secrets = new Map<string, string>()
  return {
    get: async (key) => secrets.get(key) ?? null,
    set: async (key, value) => void secrets.set(key, value),
    remove: async (key) => void secrets.delete(key),
    clear: async () => secrets.clear(),
  }
}

let secrets = memorySecureStore()

export function useSecureStore(next: SecureStore): void {
  secrets = next
}

export const secureStore: SecureStore = {
  get: (key) => secrets.get(key),
  set: (key, value) => secrets.set(key, value),
  remove: (key) => secrets.remove(key),
  clear: () => secrets.clear(),
}
