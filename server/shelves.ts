/**
 * Returns the saved map with this name, filled with what it held when the back end last ran. Changes to the map, and to
 * anything inside its values, are saved automatically. What one request or time-out changes is saved as a whole or not
 * at all.
 *
 * Values are plain data: objects, lists, maps, sets and bytes, but no functions. After a restart they are back without
 * their classes. Fields whose key is a symbol aren't saved, and neither are changes within frozen values.
 *
 * The map notices changes by proxies: `get` returns a proxy of the value. So after `set`, change only what `get`
 * returns, because changes to the original object aren't noticed.
 */
export type Shelves = <Key extends string | number, Value>(name: string) => Map<Key, Value>

export const memoryShelves: Shelves = () => new Map()

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype

/**
 * Copies saved fields into a new object of their class. Fields that were added to the class after the save keep the
 * values of the new object.
 */
export function revive<T extends object>(fresh: T, kept: object): T {
  for (const [key, value] of Object.entries(kept)) {
    const first: unknown = Reflect.get(fresh, key)
    const hasFields = typeof first === 'object' && first !== null && isRecord(value)
    Reflect.set(fresh, key, hasFields ? revive(first, value) : value)
  }
  return fresh
}
