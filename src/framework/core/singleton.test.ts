/*
 * Follows two singleton classes from their first use to their common release. They differ on
 * purpose in the names of getter and field, and in ending through `dispose` or `releaseSingleton`,
 * since the decorator accepts either. Both write to `events`, which shows the order.
 */
import { expect, test, vi } from 'vitest'
import { Singleton, SingletonManager } from './singleton'

const events: string[] = []

@Singleton()
class Cards {
  private static _inst: Cards | undefined
  static get inst(): Cards {
    Cards._inst ??= new Cards()
    return Cards._inst
  }
  init() {
    // Uses the getter during `init`, which must give the same instance and not start `init` again.
    events.push('cards', `again ${Cards.inst === this}`)
  }
  dispose() {
    // Recorded before the throw, so the test sees that the release was tried.
    events.push('cards end')
    throw new Error('broken')
  }
}

@Singleton()
class Table {
  private static _instance: Table | undefined
  static get instance(): Table {
    Table._instance ??= new Table()
    return Table._instance
  }
  init() {
    events.push('table')
  }
  releaseSingleton() {
    events.push('table end')
  }
}

test('singletons begin at their first use and end together, the last one first', () => {
  vi.spyOn(console, 'debug').mockImplementation(() => {})
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const first = Table.instance
  expect(Cards.inst).toBe(Cards.inst)
  expect(events.splice(0)).toEqual(['table', 'cards', 'again true'])

  SingletonManager.instance.releaseAll()
  // `Table` is still released after `Cards` has failed.
  expect(events.splice(0)).toEqual(['cards end', 'table end'])
  expect(error).toHaveBeenCalledOnce()
  expect(warn).toHaveBeenCalledWith(expect.anything(), 'Cards')

  // The release emptied the static field, so the getter creates a new table and runs `init` again.
  expect(Table.instance).not.toBe(first)
  expect(events).toEqual(['table'])
  expect(() => SingletonManager.instance.register({})).toThrow('releaseSingleton is required')
})
