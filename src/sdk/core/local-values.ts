import { guarded } from '../../platform/base/errors'
import { storage } from '../../platform/engine/storage'

/**
 * Marks a value as a number. With a `FloatValue` as `fallback`, `storedValue` returns the stored number as a number and
 * not as text.
 */
interface FloatValue {
  __type__: 'float'
  value: number
}

const isFloat = (value: unknown): value is FloatValue =>
  typeof value === 'object' && value !== null && (value as FloatValue).__type__ === 'float'

/** Stores records and lists as JSON, everything else as text. When the store is full, the old value stays. */
export function storeValue(key: string, value: unknown): void {
  const plain = isFloat(value) ? value.value : value
  guarded(`store ${key}`, () => {
    if (plain === undefined) storage.remove(key)
    else storage.set(key, typeof plain === 'object' ? JSON.stringify(plain) : String(plain))
  })
}

/**
 * Reads a stored value and converts it to the type of `fallback`. A stored number comes back as text, unless `fallback`
 * is a `FloatValue`.
 */
export function storedValue<T>(key: string, fallback?: T): T {
  const text = storage.get(key)
  if (!text) return (isFloat(fallback) ? fallback.value : fallback) as T
  if (typeof fallback === 'boolean') return (text === 'true') as T
  return (typeof fallback === 'object' ? JSON.parse(text) : text) as T
}
