import { guarded } from './errors'

/** Any function can listen. Its parameters are what the sender of the event passes to `emit`. */
export type Listener = (...args: never[]) => void

interface Registration {
  listener: Listener
  owner: unknown
  once: boolean
  gone: boolean
}

/**
 * Named events. `emit` calls the listeners at once, in the order in which they were added.
 * - The same listener of the same owner is added only once.
 * - A listener that is added during an `emit` is first called by the next `emit`.
 * - A listener that is removed during an `emit` isn't called any more.
 * - If a listener throws, the error is reported and the other listeners still run.
 */
export class Emitter {
  private readonly lists = new Map<string | number, Registration[]>()

  on(name: string | number, listener: Listener, owner?: unknown): void {
    this.add(name, listener, owner, false)
  }

  once(name: string | number, listener: Listener, owner?: unknown): void {
    this.add(name, listener, owner, true)
  }

  off(name: string | number, listener: Listener, owner?: unknown): void {
    this.drop(name, (r) => r.listener === listener && r.owner === owner)
  }

  /** Removes all listeners of an owner, whatever their events. */
  offAll(owner: unknown): void {
    for (const name of this.lists.keys()) this.drop(name, (r) => r.owner === owner)
  }

  clear(): void {
    for (const name of this.lists.keys()) this.drop(name, () => true)
  }

  has(name: string | number): boolean {
    return this.lists.has(name)
  }

  emit(name: string | number, ...args: unknown[]): void {
    for (const registration of this.lists.get(name) ?? []) {
      if (registration.gone) continue
      if (registration.once) this.drop(name, (r) => r === registration)
      guarded(`event ${name}`, () => registration.listener.apply(registration.owner, args as never[]))
    }
  }

  // Replaces the list instead of changing it, because a running `emit` may still go through the old list.
  private add(name: string | number, listener: Listener, owner: unknown, once: boolean): void {
    const list = this.lists.get(name) ?? []
    if (list.some((r) => r.listener === listener && r.owner === owner)) return
    this.lists.set(name, [...list, { listener, owner, once, gone: false }])
  }

  private drop(name: string | number, matches: (registration: Registration) => boolean): void {
    const kept = (this.lists.get(name) ?? []).filter((r) => {
      if (!matches(r)) return true
      r.gone = true
      return false
    })
    if (kept.length > 0) this.lists.set(name, kept)
    else this.lists.delete(name)
  }
}
