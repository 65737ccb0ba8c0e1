import type { Bitset } from '../../core/bitset'

type Getters<T> = Readonly<Record<string, keyof T>>
/** A property alone, or with the field id that is marked as changed when it is set. */
type Setters<T> = Readonly<Record<string, keyof T | readonly [to: keyof T, field: number]>>

type Property<T, S> = S extends readonly [infer K extends keyof T, number] ? K : S & keyof T
type Accessors<T, G extends Getters<T>, S extends Setters<T>> = { [M in keyof G]: () => T[G[M]] } & {
  [M in keyof S]: (value: T[Property<T, S[M]>]) => void
}

/**
 * Gives a class its plain readers and writers from two tables, method to property. The objects of a room
 * have some three hundred of them, and nothing else would be in their files to be seen.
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
