import type { Event } from '../../net/core/events'
import { type BusEvent, type BusEvents, type BusListener, mvc } from '../../net/core/mvc'
import type { Listener } from '../../platform/base/emitter'
import { timer } from '../core/timer'
import { askPlayer, type Question } from './ask-player'

/** Listeners by the number of the signal that they hear. */
export type Signals = { readonly [signal: number]: Listener }

/** Passes a signal's first value on, as an event of the bus. */
export const tell =
  <E extends BusEvent>(event: E): Listener =>
  (value: BusEvents[E]) =>
    mvc.send<BusEvent>(event, value)

/** What a state of the app or of a connection has begun. It ends with the state, and nothing is heard of it later. */
export class Lifetime {
  private readonly ends = new Set<() => void>()
  private over = false

  end(): void {
    this.over = true
    for (const end of [...this.ends]) end()
    this.ends.clear()
  }

  /** The function, as long as this lasts. */
  guard<Args extends unknown[]>(run: (...args: Args) => void): (...args: Args) => void {
    return (...args) => {
      if (!this.over) run(...args)
    }
  }

  /** Gives what ends it sooner. */
  add(end: () => void): () => void {
    const once = () => {
      if (this.ends.delete(once)) end()
    }
    this.ends.add(once)
    if (this.over) once()
    return once
  }

  on<E extends BusEvent>(event: E, listener: BusListener<E>): void {
    if (this.over) return
    const owner = {}
    mvc.on(event, listener, owner)
    this.add(() => mvc.offAll(owner))
  }

  /** Hears one of these events, whichever comes first. */
  first(events: { [E in BusEvent]?: BusListener<E> }): () => void {
    const owner = {}
    const deafen = this.add(() => mvc.offAll(owner))
    if (this.over) return deafen
    for (const [event, listener] of Object.entries(events)) {
      const hear = (data: unknown) => {
        deafen()
        listener(data as never)
      }
      mvc.on(event as BusEvent, hear, owner)
    }
    return deafen
  }

  after(ms: number, run: () => void): () => void {
    if (this.over) return () => {}
    const fire = () => {
      cancel()
      run()
    }
    const id = timer.setTimeout(fire, this, Math.max(1, ms))
    const cancel = this.add(() => timer.clear(id))
    return cancel
  }

  /** Listens to a session: in the first place, which has one listener at a time, or behind it. */
  listen(session: Event, signals: Signals, place: 'bindLast' | 'bind' = 'bindLast'): void {
    for (const [signal, listener] of Object.entries(signals)) {
      const hear = this.guard(listener as (...args: unknown[]) => void)
      session[place](signal, hear, this)
      this.add(() => session.off(signal, hear, this))
    }
  }

  /** An alert that comes until it is answered. */
  ask(message: string, options: Question, answer: (agreed: boolean) => void): () => void {
    if (this.over) return () => {}
    const withdraw = askPlayer(message, options, (agreed) => {
      forget()
      answer(agreed)
    })
    const forget = this.add(withdraw)
    return forget
  }
}
