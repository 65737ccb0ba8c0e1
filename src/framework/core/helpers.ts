export function normalizeServerList<T>(entry: T | T[] | null | undefined): T[] {
  if (!entry) return []
  return Array.isArray(entry) ? entry : [entry]
}

/**
 * Turns "a=1&b=2" into a record, without decoding. The record has no prototype, so that "__proto__" is a key like any
 * other.
 */
export function queryToJson(text?: string | null): Record<string, string | undefined> {
  const record: Record<string, string | undefined> = Object.create(null)
  for (const piece of (text || '').split('&')) {
    const [key, value] = piece.split('=')
    if (key) record[key] = value
  }
  return record
}

export const objhas = (record: object | null | undefined, key: string): boolean =>
  !!record && Object.hasOwn(record, key)

/**
 * If `text` has more than `length` characters, cuts the rest off and appends `filler` `count` times. An emoji is never
 * cut in half.
 */
export function substrWith(text: string, length: number, filler = '.', count = 3): string {
  const letters = [...text]
  return letters.length > length ? letters.slice(0, length).join('') + filler.repeat(count) : text
}

const plainNames = (list: unknown): string[] =>
  (Array.isArray(list) ? list : [])
    .filter((entry) => typeof entry === 'string')
    .map((entry) => entry.trim().toLowerCase())
    .filter((entry) => entry !== '')

/**
 * Whether `channel` is allowed by these lists of channel names, in which "all" means every channel. When `allowList` is
 * empty or missing, every channel that isn't denied is allowed.
 */
export function isChannelAllowed(channel: string, allowList?: unknown, denyList?: unknown): boolean {
  const name = (channel || '').trim().toLowerCase()
  const holds = (list: string[]) => list.includes(name) || list.includes('all')
  const allowed = plainNames(allowList)
  return !holds(plainNames(denyList)) && (allowed.length === 0 || holds(allowed))
}

type PlainRecord = Record<string, unknown>

/** `deepMerge` skips these keys, through which parsed JSON could change the prototype of all objects. */
const SHARED = new Set(['__proto__', 'constructor', 'prototype'])

export const ObjectUtils = {
  isPlainObject(value: unknown): value is PlainRecord {
    return typeof value === 'object' && value !== null && !Array.isArray(value)
  },

  /**
   * Copies the values of `source` into `target` and returns `target`. Records are merged, lists are replaced whole, and
   * null and undefined are skipped.
   */
  deepMerge<T>(target: T, source: unknown): T {
    if (!ObjectUtils.isPlainObject(target) || !ObjectUtils.isPlainObject(source)) return target
    const merged: PlainRecord = target
    for (const [key, value] of Object.entries(source)) {
      if (value === null || value === undefined || SHARED.has(key)) continue
      if (ObjectUtils.isPlainObject(value) && ObjectUtils.isPlainObject(merged[key]))
        ObjectUtils.deepMerge(merged[key], value)
      else merged[key] = value
    }
    return target
  },
}
