import { guarded } from '../../platform/base/errors'
import { storage } from '../../platform/engine/storage'

/** A number that callers mark as one, to get it back as a number. */
interface FloatValue {
  __type__: 'float'
  value: number
}

const isFloat = (value: unknown): value is FloatValue =>
  typeof value === 'object' && value !== null && (value as FloatValue).__type__ === 'float'

/** Records and lists are kept as JSON, everything else as text. A full store keeps what it has. */
export function storeValue(key: string, value: unknown): void {
  const plain = isFloat(value) ? value.value : value
  guarded(`store ${key}`, () => {
    if (plain === undefined) storage.remove(key)
    else storage.set(key, typeof plain === 'object' ? JSON.stringify(plain) : String(plain))
  })
}

/** The default tells how to read the text; numbers come back as text. */
export function storedValue<T>(key: string, fallback?: T): T {
  const text = storage.get(key)
  if (!text) return (isFloat(fallback) ? fallback.value : fallback) as T
  if (typeof fallback === 'boolean') return (text === 'true') as T
  return (typeof fallback === 'object' ? JSON.parse(text) : text) as T
}
