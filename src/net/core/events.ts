import type { Listener } from '../../platform/base/emitter'
import { guarded } from '../../platform/base/errors'

interface Binding {
  callback: Listener
  context: unknown
  /** The `this` with which `callback` is called. */
  ctx: unknown
  /** The key by which `offKey` finds the binding. */
  kValue: unknown
}

/** One name, several names separated by spaces, or a record with a value for each name. */
type Names<T> = string | number | Record<string, T> | undefined

const eventSplitter = /\s+/

/**
 * Calls `run` for each name. If `names` is a record, `run` gets the record's value for the name; otherwise `run` gets
 * `value`. A number as a name becomes its decimal text.
 */
function eventsApi<T>(names: Names<T>, value: T, run: (name: string, value: T) => void): void {
  if (typeof names === 'object') for (const [name, own] of Object.entries(names)) run(name, own)
  else if (names !== undefined) for (const name of String(names).split(eventSplitter)) run(name, value)
}

function triggerEvents(name: string, bindings: readonly Binding[], args: readonly unknown[]): void {
  for (const { callback, ctx } of bindings) guarded(`signal ${name}`, () => callback.apply(ctx, args as never[]))
}

/** Sends signals to listeners. Base of the sessions and the game frames. */
export class Event {
  private _events = new Map<string, readonly Binding[]>()

  on(names: Names<Listener>, callback?: Listener, context?: unknown, key?: unknown): this {
    return this.put(names, callback, context, key, (list, binding) => [...list, binding])
  }

  bind(names: Names<Listener>, callback?: Listener, context?: unknown, key?: unknown): this {
    return this.on(names, callback, context, key)
  }

  /** Replaces the first listener of each name by `callback`. The name's other listeners stay. */
  bindLast(names: Names<Listener>, callback?: Listener, context?: unknown, key?: unknown): this {
    return this.put(names, callback, context, key, (list, binding) => [binding, ...list.slice(1)])
  }

  /** Binds the listener only to those of the names that have no listener yet. */
  bindFirst(names: Names<Listener>, callback?: Listener, context?: unknown, key?: unknown): this {
    return this.put(names, callback, context, key, (list, binding) => (list.length > 0 ? list : [binding]))
  }

  once(names: Names<Listener>, callback?: Listener, context?: unknown): this {
    eventsApi(names, callback, (name, listener) => {
      if (!listener) return
      const run = (...args: never[]) => {
        this.off(name, run)
        listener.apply(context ?? this, args)
      }
      this.on(name, run, context)
    })
    return this
  }

  bindOnce(names: Names<Listener>, callback?: Listener, context?: unknown): this {
    return this.once(names, callback, context)
  }

  /**
   * Calls the listeners of these names. If a listener binds or removes other listeners, the change takes effect from
   * the next `trigger` on.
   */
  trigger(names: Names<readonly unknown[]>, args: readonly unknown[] = []): this {
    eventsApi(names, args, (name, values) => {
      triggerEvents(name, this._events.get(name) ?? [], values)
      triggerEvents('all', this._events.get('all') ?? [], [name, values])
    })
    return this
  }

  /**
   * Removes the listeners of these names that have this callback and this context. Without `callback`, the callback
   * doesn't matter; without `context`, the context doesn't matter.
   */
  off(names?: Names<Listener>, callback?: Listener, context?: unknown): this {
    eventsApi(names, callback, (name, listener) => {
      const kept = (this._events.get(name) ?? []).filter(
        (b) => (listener && b.callback !== listener) || (context && b.context !== context),
      )
      this.keep(name, kept)
    })
    return this
  }

  /** Removes all listeners of every name that has at least one listener with this key. */
  offKey(key: unknown): this {
    for (const [name, list] of this._events) if (list.some((b) => b.kValue === key)) this._events.delete(name)
    return this
  }

  stopListening(): this {
    return this
  }

  pause(): this {
    return this
  }

  resume(): this {
    return this
  }

  private put(
    names: Names<Listener>,
    callback: Listener | undefined,
    context: unknown,
    kValue: unknown,
    place: (list: readonly Binding[], binding: Binding) => readonly Binding[],
  ): this {
    eventsApi(names, callback, (name, listener) => {
      if (!listener) return
      const binding = { callback: listener, context, ctx: context ?? this, kValue }
      this.keep(name, place(this._events.get(name) ?? [], binding))
    })
    return this
  }

  // Replaces the list instead of changing it, because a running `trigger` still goes through the old list.
  private keep(name: string, list: readonly Binding[]): void {
    if (list.length > 0) this._events.set(name, list)
    else this._events.delete(name)
  }
}

export const ev = { Event, eventSplitter, eventsApi, triggerEvents }
