import { Emitter, type Listener } from '../../platform/base/emitter'

/**
 * The events of the bus: each name with the type of its data, `undefined` for an event without data. A module
 * that has events of its own adds them here:
 * `declare module '../../net/core/mvc' { interface BusEvents { coins_won: number } }`
 */
// biome-ignore lint/suspicious/noEmptyInterface: the modules that have events fill it
export interface BusEvents {}

export type BusEvent = keyof BusEvents
export type BusListener<E extends BusEvent> = (data: BusEvents[E]) => void
/** The names of all events whose data has exactly this type. */
export type EventWith<Data> = {
  [E in BusEvent]: [Data, BusEvents[E]] extends [BusEvents[E], Data] ? E : never
}[BusEvent]
/** The arguments of `mvc.send` after the event's name. The data can be left out if its type allows undefined. */
export type BusData<E extends BusEvent> = undefined extends BusEvents[E] ? [data?: BusEvents[E]] : [data: BusEvents[E]]

/**
 * Gives each event in `Name` the data type that `Payloads` lists for it. Events that `Payloads` doesn't list have no
 * data. Used as `interface BusEvents extends EventsOf<...> {}`.
 */
export type EventsOf<Name extends string, Payloads> = {
  [Each in Name]: Each extends keyof Payloads ? Payloads[Each] : undefined
}

/**
 * An event that a mediator listens to. An event that is given by its name alone goes to the mediator's `onEvent`, any
 * other event to its own `handler`.
 */
export type MediatorEvent = string | { name: string; handler: Listener | Listener[]; caller?: unknown }

/** Base of objects that list the events that they want (`eventList`) and receive them in one method (`onEvent`). */
export class Mediator {
  onRegister?(): void
  onRemove?(): void

  constructor(
    readonly mediatorName: string,
    public viewComponent?: unknown,
    protected _eventList: MediatorEvent[] = [],
  ) {}

  get eventList(): MediatorEvent[] {
    return this._eventList
  }

  /** Receives the events for which `eventList` names no handler. For an event without data, `_data` isn't passed. */
  onEvent(_name: string, _data?: unknown): void {}
}

type Binding = [name: string, listener: Listener, owner: unknown]

const bus = new Emitter()
const mediators = new Map<string, { mediator: Mediator; bindings: Binding[] }>()

function bindingsOf(mediator: Mediator): Binding[] {
  // The set removes repeated names, so that an event that is listed twice is delivered only once.
  return [...new Set(mediator.eventList)].flatMap((event): Binding[] => {
    if (typeof event === 'string') {
      const forward = (data?: unknown) => (data === undefined ? mediator.onEvent(event) : mediator.onEvent(event, data))
      return [[event, forward, mediator]]
    }
    return [event.handler].flat().map((handler) => [event.name, handler, event.caller ?? mediator])
  })
}

/** The app's bus. It passes named events, each with at most one value, to listeners and mediators. */
export const mvc = {
  Mediator,

  on<E extends BusEvent>(type: E, listener: BusListener<E>, owner?: unknown): void {
    bus.on(type, listener, owner)
  },

  /**
   * Listens to the next event only. To remove the listener before an event has come, call `offAll`, because `off`
   * doesn't find the listener.
   */
  once<E extends BusEvent>(type: E, listener: BusListener<E>, owner?: unknown): void {
    bus.once(type, (data: BusEvents[E]) => listener.call(owner, data), owner)
  },

  send<E extends BusEvent>(type: E, ...[data]: BusData<E>): void {
    bus.emit(type, data)
  },

  off<E extends BusEvent>(type: E, listener: BusListener<E>, owner?: unknown): void {
    bus.off(type, listener, owner)
  },

  offAll(owner: unknown): void {
    bus.offAll(owner)
  },

  registerMediator(mediator: Mediator): void {
    const name = mediator.mediatorName
    if (mediators.has(name)) {
      console.warn(`mediatorName: ${name} reiterated.`)
      return
    }
    const bindings = bindingsOf(mediator)
    mediators.set(name, { mediator, bindings })
    for (const binding of bindings) bus.on(...binding)
    mediator.onRegister?.()
  },

  removeMediator(name: string): Mediator | null {
    const registered = mediators.get(name)
    if (!registered) return null
    for (const binding of registered.bindings) bus.off(...binding)
    mediators.delete(name)
    registered.mediator.onRemove?.()
    return registered.mediator
  },
}
