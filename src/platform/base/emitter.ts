import { guarded } from './errors'

/** Any function can listen; what it gets is agreed between the sender and the listener. */
export type Listener = (...args: never[]) => void

interface Registration {
  listener: Listener
  owner: unknown
  once: boolean
  gone: boolean
}

/**
 * Named events, delivered at once, in order of subscription, over a snapshot: who subscribes during a
 * delivery hears the next one, who was removed hears nothing more. The same listener of the same owner
 * counts once, and one that throws is reported while the others still run.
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

  /** Removes every registration of an owner, whatever its name. */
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

  // A changed list is a new list, so that a running delivery keeps its own.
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
