export function normalizeServerList<T>(entry: T | T[] | null | undefined): T[] {
  if (!entry) return []
  return Array.isArray(entry) ? entry : [entry]
}

/** "a=1&b=2" as a record, undecoded. It has no prototype, so that no key of it can mean anything else. */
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

/** The beginning of a text, with a sign that there was more. An emoji is never cut in half. */
export function substrWith(text: string, length: number, filler = '.', count = 3): string {
  const letters = [...text]
  return letters.length > length ? letters.slice(0, length).join('') + filler.repeat(count) : text
}

const plainNames = (list: unknown): string[] =>
  (Array.isArray(list) ? list : [])
    .filter((entry) => typeof entry === 'string')
    .map((entry) => entry.trim().toLowerCase())
    .filter((entry) => entry !== '')

/** Whether a channel may see something, by the lists that came with it. An empty list counts as none. */
export function isChannelAllowed(channel: string, allowList?: unknown, denyList?: unknown): boolean {
  const name = (channel || '').trim().toLowerCase()
  const holds = (list: string[]) => list.includes(name) || list.includes('all')
  const allowed = plainNames(allowList)
  return !holds(plainNames(denyList)) && (allowed.length === 0 || holds(allowed))
}

type PlainRecord = Record<string, unknown>

/** Keys through which parsed JSON would reach what all objects share. */
const SHARED = new Set(['__proto__', 'constructor', 'prototype'])

export const ObjectUtils = {
  isPlainObject(value: unknown): value is PlainRecord {
    return typeof value === 'object' && value !== null && !Array.isArray(value)
  },

  /** Lays the source over the target, in place. Lists and single values replace, what is absent or null doesn't. */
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
