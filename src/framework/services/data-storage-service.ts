import { clock } from '../../platform/base/clock'
import { storage } from '../../platform/engine/storage'
import { logger } from '../core/logger'
import type { Service } from '../core/service-center'

/** Whether a value belongs to the device or to the user who was logged in when it was written. */
export enum IDataStorageType {
  APP = 'app',
  USER = 'user',
}

type Scope = `${IDataStorageType}`

interface StoredRecord {
  value: unknown
  /** Times are in milliseconds. An `expireTime` of 0 means never. */
  meta: { createTime: number; expireTime: number; type: Scope }
}

const PREFIX = 'lumbra_'
const FLUSH_INTERVAL = 1

const isExpired = ({ meta }: StoredRecord) => meta.expireTime !== 0 && clock.date() > meta.expireTime

const secondsLeft = ({ meta }: StoredRecord) =>
  meta.expireTime === 0 ? 0 : Math.floor((meta.expireTime - clock.date()) / 1000)

/** The record in a stored text; null if there is none. */
function parse(text: string): StoredRecord | null {
  try {
    const record = JSON.parse(text)
    return record?.meta ? record : null
  } catch {
    return null
  }
}

function deleteStored(matches: (record: StoredRecord) => boolean): void {
  for (const storageKey of storage.keys()) {
    if (!storageKey.startsWith(PREFIX)) continue
    const record = parse(storage.get(storageKey) ?? '')
    if (record && matches(record)) storage.remove(storageKey)
  }
}

/**
 * Keeps small values on the device, some of them for a limited time. Changes wait in memory until the next flush. If a
 * key changes several times before the flush, only its last value is written, even if the values have different scopes.
 */
export class DataStorageService implements Service {
  readonly name = 'DataStorageService'
  private readonly cache = new Map<string, StoredRecord>()
  private readonly removed = new Set<string>()
  private uid: number | null = null
  private sinceFlush = 0

  /**
   * The value expires after `expiry` seconds, or never if `expiry` is 0. With `immediate`, the value is written to the
   * device at once and not with the next flush.
   */
  set(key: string, value: unknown, scope: Scope = IDataStorageType.USER, expiry = 0, immediate = false): void {
    if (!key) {
      logger.error('[App-DataStorageService] set: key is empty')
      return
    }
    const createTime = clock.date()
    const expireTime = expiry > 0 ? createTime + 1000 * expiry : 0
    const record: StoredRecord = { value, meta: { createTime, expireTime, type: scope } }
    this.cache.set(key, record)
    this.removed.delete(key)
    if (immediate) this.write(key, record, '立即写入失败')
  }

  /** Gives the value that belongs to the user or, if there is none, the value that belongs to the device. */
  get<T = unknown>(key: string): T | null {
    return (this.find(key)?.value as T | undefined) ?? null
  }

  exists(key: string): boolean {
    return this.find(key) !== null
  }

  remove(key: string, immediate = false): void {
    this.cache.delete(key)
    if (immediate) this.removeStored(key)
    else this.removed.add(key)
  }

  /** Deletes all values of a scope. The user scope contains the values of all users. */
  clear(scope: Scope): void {
    this.flush()
    deleteStored((record) => record.meta.type === scope)
    for (const [key, record] of this.cache) if (record.meta.type === scope) this.cache.delete(key)
  }

  /** Whole seconds until the value expires; 0 if it never does, -1 if there is no value. */
  getRemainingExpireTime(key: string): number {
    const cached = this.cache.get(key)
    if (cached) return secondsLeft(cached)
    if (this.removed.has(key)) return -1
    for (const record of this.stored(key)) return record ? secondsLeft(record) : -1
    return -1
  }

  forceFlush(): void {
    this.flush()
    logger.info('[App-DataStorageService] 强制刷新完成')
  }

  onUpdate(seconds: number): void {
    this.sinceFlush += seconds
    if (this.sinceFlush < FLUSH_INTERVAL) return
    this.sinceFlush = 0
    this.flush()
  }

  onLogin(uid: number): void {
    this.flush()
    this.switchTo(uid)
    deleteStored(isExpired)
  }

  onLogout(): void {
    this.clear(IDataStorageType.USER)
    this.switchTo(null)
  }

  private switchTo(uid: number | null): void {
    this.uid = uid
    this.cache.clear()
    this.removed.clear()
  }

  private find(key: string): StoredRecord | null {
    const cached = this.cache.get(key)
    if (cached && !isExpired(cached)) return cached
    if (cached) this.remove(key)
    if (this.removed.has(key)) return null
    for (const record of this.stored(key)) {
      if (!record || !isExpired(record)) return record
      this.removed.add(key)
    }
    return null
  }

  /** The records of a key: first the user's, then the device's. Null stands for a record that can't be read. */
  private *stored(key: string): Generator<StoredRecord | null> {
    for (const storageKey of this.storageKeys(key)) {
      const text = storage.get(storageKey)
      if (!text) continue
      const record = parse(text)
      if (!record) logger.error('[App-DataStorageService] 数据无法解析: ', storageKey)
      yield record
    }
  }

  private storageKeys(key: string): string[] {
    const own = this.uid === null ? [] : [this.storageKey(key, IDataStorageType.USER)]
    return [...own, this.storageKey(key, IDataStorageType.APP)]
  }

  /** Before the login, values of the user scope are stored for user 0. */
  private storageKey(key: string, scope: Scope): string {
    return scope === IDataStorageType.APP ? `${PREFIX}app_${key}` : `${PREFIX}user_${this.uid ?? 0}_${key}`
  }

  private removeStored(key: string): void {
    for (const storageKey of this.storageKeys(key)) storage.remove(storageKey)
  }

  /** Writes all changes to the device. A record that can't be written waits for the next flush. */
  private flush(): void {
    for (const key of this.removed) this.removeStored(key)
    this.removed.clear()
    for (const [key, record] of this.cache) this.write(key, record, '写入单个数据失败')
  }

  private write(key: string, record: StoredRecord, failure: string): void {
    try {
      storage.set(this.storageKey(key, record.meta.type), JSON.stringify(record))
      this.cache.delete(key)
    } catch (error) {
      logger.error(`[App-DataStorageService] ${failure}: `, key, error)
    }
  }
}
