import type { Bitset } from '../../core/bitset'

type Getters<T> = Readonly<Record<string, keyof T>>
/** The property that each setter sets. With a field id, the setter also marks that field as updated. */
type Setters<T> = Readonly<Record<string, keyof T | readonly [to: keyof T, field: number]>>

type Property<T, S> = S extends readonly [infer K extends keyof T, number] ? K : S & keyof T
type Accessors<T, G extends Getters<T>, S extends Setters<T>> = { [M in keyof G]: () => T[G[M]] } & {
  [M in keyof S]: (value: T[Property<T, S[M]>]) => void
}

/**
 * Adds getters and setters to a class. `getters` and `setters` name the property that each method reads or sets. The
 * objects of a room have some three hundred such methods. Written out, these would hide the rest of the code.
 */
export function withAccessors<
  T extends object,
  A extends unknown[],
  const G extends Getters<T>,
  const S extends Setters<T>,
>(Data: new (...args: A) => T, getters: G, setters: S): new (...args: A) => T & Accessors<T, G, S> {
  const methods = Data.prototype as Record<string, unknown>
  for (const [method, property] of Object.entries(getters)) {
    methods[method] = function (this: T) {
      return this[property]
    }
  }
  for (const [method, entry] of Object.entries(setters)) {
    const [property, field] = Array.isArray(entry) ? (entry as [keyof T, number]) : [entry as keyof T]
    methods[method] = function (this: T & { m_updateMask: Bitset }, value: T[keyof T]) {
      this[property] = value as never
      if (field !== undefined) this.m_updateMask.set(field)
    }
  }
  return Data as never
}
