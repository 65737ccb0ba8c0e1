/**
 * Returns the saved map with this name, with the content that it had when the back end last ran. Changes to the map,
 * and to anything inside its values, are saved automatically. All changes of one request or time-out are saved
 * together.
 *
 * Values are plain data: objects, lists, maps, sets and bytes, but no functions. After a restart, objects no longer
 * belong to their classes. Fields whose key is a symbol aren't saved, and neither are changes within frozen values.
 *
 * After `set`, change only the object that `get` returns. It is a proxy, which notices the changes. Changes to the
 * original object aren't saved.
 */
export type Shelves = <Key extends string | number, Value>(name: string) => Map<Key, Value>

export const memoryShelves: Shelves = () => new Map()

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype

/**
 * Copies saved fields into a new object of their class. If a field is newer than the saved data, the field keeps the
 * value that it has in the new object.
 */
export function revive<T extends object>(fresh: T, kept: object): T {
  for (const [key, value] of Object.entries(kept)) {
    const first: unknown = Reflect.get(fresh, key)
    const hasFields = typeof first === 'object' && first !== null && isRecord(value)
    Reflect.set(fresh, key, hasFields ? revive(first, value) : value)
  }
  return fresh
}
