import { clock } from '../../platform/base/clock'
import { loadAppUserStorage, quillo, type Reply, updateAppUserStorage } from '../../sdk/http'
import { M_ERR_NONE } from '../core/define'
import { logger } from '../core/logger'
import type { Service } from '../core/service-center'

export enum CloudKVErrorCode {
  SUCCESS = 0,
  NETWORK_ERROR = 1,
  INVALID_KEY = 2,
  INVALID_VALUE = 3,
  VALUE_TOO_LARGE = 4,
}

/** A value in the cloud may have at most this many bytes, written as a JSON text in UTF-8. */
export const MAX_VALUE_BYTES = 1024

export interface CloudKVConfig {
  /**
   * A changed value is written to the cloud this many seconds after its last change. The first value of a key is
   * written at once.
   */
  debounceSeconds?: number
  /** The keys whose values are loaded at every login. */
  keys?: string | string[]
}

type WriteCallback = (code: CloudKVErrorCode) => void
type ReadCallback = (code: CloudKVErrorCode, value: unknown) => void

interface Entry {
  /** Undefined if the key has no value. */
  value?: unknown
  /**
   * Whether this device has changed the value, but hasn't put the change into the queue for the cloud (`writes`) yet.
   */
  isDirty: boolean
  /** Seconds since this device last changed the value. */
  quiet: number
  /** When the cloud last confirmed that it has stored a change of this value, in milliseconds; 0 if never. */
  writtenAt: number
  /** Whether the value has been loaded from the cloud. */
  isLoaded: boolean
  /** Called if the last change can't be written to the cloud. */
  callback?: WriteCallback
}

/** The values of one player. The next player gets a new object, so that a late answer doesn't change his values. */
class PlayerValues {
  uid = 0
  /**
   * The value of `quillo.userid` (the user for whom the API sends requests) when this player logged in; '' before the
   * login.
   */
  account = ''
  readonly entries = new Map<string, Entry>()
  /** The writes that the cloud hasn't confirmed, in order. The first may already have been sent. */
  readonly writes: { key: string; text: string }[] = []
  isWriting = false
  readonly keysToLoad = new Set<string>()
  /** The keys about which the cloud has answered at a login. Some of them may have no value there. */
  readonly answered = new Set<string>()
  isLoading = false

  entry(key: string): Entry {
    const known = this.entries.get(key)
    if (known) return known
    const entry: Entry = { isDirty: false, quiet: 0, writtenAt: 0, isLoaded: false }
    this.entries.set(key, entry)
    return entry
  }

  isWaiting(key: string): boolean {
    return this.writes.some((write) => write.key === key)
  }

  /**
   * Whether the API still sends its requests for this player. False as soon as another player logs in, even before
   * `onLogin` is called for the new player.
   */
  get isCurrent(): boolean {
    return this.account === '' || this.account === quillo.userid
  }

  /**
   * Replaces the device's value by `text`, the value from the cloud. But the device's value stays if it was changed
   * after `askedAt` (the time of the request), or if a change isn't in the cloud yet.
   */
  take(key: string, text: unknown, askedAt: number): void {
    const entry = this.entry(key)
    entry.isLoaded = true
    if (!entry.isDirty && !this.isWaiting(key) && entry.writtenAt < askedAt) entry.value = fromCloud(text)
  }
}

interface CloudItem {
  data_key: string
  data_value: unknown
}

/** Null if the request has failed. An answer without data means that no key has a value. */
const itemsOf = ({ code, data = [] }: Reply): CloudItem[] | null =>
  code === M_ERR_NONE && Array.isArray(data) ? data : null

const listOf = (keys: string | string[] = []): string[] =>
  (Array.isArray(keys) ? keys : keys.split(',')).map((key) => key.trim()).filter((key) => key !== '')

/** Turns a text from the cloud into a value. A text that isn't JSON stays a text. */
function fromCloud(text: unknown): unknown {
  if (text === '' || text == null) return undefined
  try {
    return JSON.parse(String(text)) ?? undefined
  } catch {
    return text
  }
}

/** The text that the cloud stores for a value; '' for a deleted value, and null if JSON can't express the value. */
function toCloud(value: unknown): string | null {
  if (value === undefined) return ''
  try {
    return JSON.stringify(value) ?? null
  } catch {
    return null
  }
}

/**
 * Stores small values in the cloud, so that the player has the same values on every device. A change counts at once on
 * this device, and is written to the cloud a little later.
 */
export class CloudKVService implements Service {
  readonly name = 'CloudKVService'
  private debounce = 5
  private keys = new Set<string>()
  private player = new PlayerValues()

  init({ debounceSeconds = 0, keys }: CloudKVConfig): this {
    this.debounce = debounceSeconds > 0 ? debounceSeconds : 3
    this.keys = new Set(listOf(keys))
    return this
  }

  /**
   * If another player has logged in, drops the previous player's changes that aren't in the cloud yet. Otherwise these
   * changes would be written to the new player's values.
   */
  onLogin(uid: number): void {
    if (this.player.uid && this.player.uid !== uid) this.reset()
    this.player.uid = uid
    this.player.account = quillo.userid
    this.write(this.player)
    this.load(this.player, this.keys)
  }

  onLogout(): void {
    this.flush()
    this.reset()
  }

  onUpdate(seconds: number): void {
    for (const [key, entry] of this.player.entries) {
      if (!entry.isDirty) continue
      entry.quiet += seconds
      if (entry.quiet >= this.debounce) this.commit(key, entry)
    }
  }

  /**
   * Returns the value that this device has, or else `fallback`. Also gives `callback` the value: at once if the value
   * has been loaded, otherwise when the cloud has answered.
   */
  getValue<T>(key: string, fallback: T, callback?: ReadCallback): T {
    if (!key) {
      callback?.(CloudKVErrorCode.INVALID_KEY, fallback)
      return fallback
    }
    const entry = this.player.entries.get(key)
    const value = (entry?.value as T | undefined) ?? fallback
    if (callback && (entry?.isDirty || entry?.isLoaded)) callback(CloudKVErrorCode.SUCCESS, value)
    else if (callback) this.refresh(key, fallback, callback)
    return value
  }

  /** Whether the cloud has answered which value the key has, or that it has none. */
  hasAnswer(key: string): boolean {
    return this.player.answered.has(key)
  }

  /**
   * Changes the value on this device at once, and in the cloud a little later or, with `immediate`, without delay.
   * Calls `callback` at once, and a second time if the cloud can't store the value.
   */
  setValue(key: string, value: unknown, callback?: WriteCallback, immediate = false): void {
    if (!key || value === null) {
      callback?.(key ? CloudKVErrorCode.INVALID_VALUE : CloudKVErrorCode.INVALID_KEY)
      return
    }
    this.keys.add(key)
    const entry = this.player.entry(key)
    const isFirst = value !== undefined && !this.player.isWaiting(key) && !(entry.isLoaded && entry.value !== undefined)
    entry.value = value
    entry.isDirty = true
    entry.quiet = 0
    entry.callback = callback ?? entry.callback
    callback?.(CloudKVErrorCode.SUCCESS)
    if (isFirst || immediate) this.commit(key, entry)
  }

  deleteValue(key: string, callback?: WriteCallback): void {
    this.setValue(key, undefined, callback)
  }

  registerKeys(keys: string | string[]): void {
    const unknown = listOf(keys).filter((key) => !this.keys.has(key))
    for (const key of unknown) this.keys.add(key)
    this.load(this.player, unknown)
  }

  flush(): void {
    for (const [key, entry] of this.player.entries) if (entry.isDirty) this.commit(key, entry)
  }

  reset(): void {
    this.player = new PlayerValues()
  }

  private commit(key: string, entry: Entry): void {
    const { callback } = entry
    entry.isDirty = false
    entry.callback = undefined
    const text = toCloud(entry.value)
    const size = new TextEncoder().encode(text ?? '').length
    if (text === null) {
      logger.warn('[CloudKVService] 云键的值无法序列化: ', key)
      callback?.(CloudKVErrorCode.INVALID_VALUE)
    } else if (size > MAX_VALUE_BYTES) {
      logger.warn(`[CloudKVService] 云键的值过大: ${key}, ${size} > ${MAX_VALUE_BYTES}`)
      callback?.(CloudKVErrorCode.VALUE_TOO_LARGE)
    } else {
      this.player.writes.push({ key, text })
      this.write(this.player)
    }
  }

  /** Sends the writes one after the other, so that the last change also arrives last. */
  private write(player: PlayerValues): void {
    const next = player.writes[0]
    if (player.isWriting || !next || !player.isCurrent) return
    player.isWriting = true
    updateAppUserStorage({ key: next.key, value: { data_value: next.text } }, ({ code }) => {
      player.isWriting = false
      player.writes.shift()
      const entry = player.entry(next.key)
      if (code === M_ERR_NONE) entry.writtenAt = clock.now()
      else {
        logger.warn('[CloudKVService] 云键提交失败，保持脏标记待重试', next.key)
        entry.isDirty = true
        entry.quiet = 0
      }
      this.write(player)
    })
  }

  /** Loads the values of `keys` from the cloud. If another load is under way, `keys` are loaded after it. */
  private load(player: PlayerValues, keys: Iterable<string> = []): void {
    for (const key of keys) player.keysToLoad.add(key)
    if (player.isLoading || player.keysToLoad.size === 0 || !player.isCurrent) return
    const batch = [...player.keysToLoad]
    player.keysToLoad.clear()
    player.isLoading = true
    const askedAt = clock.now()
    loadAppUserStorage({ keys: batch }, (reply) => {
      player.isLoading = false
      const items = itemsOf(reply)
      if (!items) logger.warn('[CloudKVService] 批量加载云键失败', batch.join(','))
      // The answer leaves out the keys that have no value.
      else for (const key of batch) player.answered.add(key)
      for (const item of items ?? []) player.take(item.data_key, item.data_value, askedAt)
      this.load(player)
    })
  }

  private refresh(key: string, fallback: unknown, callback: ReadCallback): void {
    const { player } = this
    const askedAt = clock.now()
    loadAppUserStorage({ keys: [key] }, (reply) => {
      const items = itemsOf(reply)
      if (!items || player !== this.player || !player.isCurrent)
        return callback(CloudKVErrorCode.NETWORK_ERROR, fallback)
      const item = items.find((each) => each.data_key === key)
      const entry = player.entry(key)
      if (item) player.take(key, item.data_value, askedAt)
      else entry.isLoaded = true
      callback(CloudKVErrorCode.SUCCESS, entry.value ?? fallback)
    })
  }
}
