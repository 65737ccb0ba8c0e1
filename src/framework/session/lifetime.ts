import type { Event } from '../../net/core/events'
import { type BusEvent, type BusEvents, type BusListener, mvc } from '../../net/core/mvc'
import type { Listener } from '../../platform/base/emitter'
import { timer } from '../core/timer'
import { askPlayer, type Question } from './ask-player'

/** Listeners for the signals of a network session. The keys are the numbers of the signals. */
export type Signals = { readonly [signal: number]: Listener }

/** Gives a listener that sends `event` on the bus, with the signal's first value. */
export const tell =
  <E extends BusEvent>(event: E): Listener =>
  (value: BusEvents[E]) =>
    mvc.send<BusEvent>(event, value)

/**
 * Keeps what a state of the app or of a connection has begun: timers, listeners, alerts. `end` ends all of it, and none
 * of the callbacks is called afterwards.
 */
export class Lifetime {
  private readonly ends = new Set<() => void>()
  private over = false

  end(): void {
    this.over = true
    for (const end of [...this.ends]) end()
    this.ends.clear()
  }

  /** Wraps a function so that it does nothing after `end`. */
  guard<Args extends unknown[]>(run: (...args: Args) => void): (...args: Args) => void {
    return (...args) => {
      if (!this.over) run(...args)
    }
  }

  /** Calls `end` once: when this lifetime ends, or when the returned function is called sooner. */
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

  /** Calls only the listener of the event that comes first. The returned function stops listening. */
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

  /**
   * Listens to signals of a session until this lifetime ends. By default (`bindLast`), each listener replaces the first
   * listener that its signal already has. With `bind`, the listener is added to the others.
   */
  listen(session: Event, signals: Signals, place: 'bindLast' | 'bind' = 'bindLast'): void {
    for (const [signal, listener] of Object.entries(signals)) {
      const hear = this.guard(listener as (...args: unknown[]) => void)
      session[place](signal, hear, this)
      this.add(() => session.off(signal, hear, this))
    }
  }

  /** Shows an alert until the player has answered (see `askPlayer`). The returned function withdraws the alert. */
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
