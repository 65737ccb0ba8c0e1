/**
 * Returns the saved map of that name, with what it held when the back end last ran. Changes to the map, and to its
 * values at any depth, are saved by themselves: all that one request or time-out has changed, or none of it.
 *
 * Values are data: objects, lists, maps, sets and bytes, no functions. They come back without their classes, and
 * without the fields that a symbol names. Changes within frozen values aren't saved.
 *
 * The map notices changes because it hands out proxies. So after `set`, change only the object that `get` returns.
 * Changes to the original aren't noticed.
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
