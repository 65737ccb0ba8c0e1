import { Mediator, mvc } from '../../net/core/mvc'

export interface MediatorOwner {
  handle(name: string, data?: unknown): void
}

/** Listens to events of the bus and passes each of them to `owner.handle`. */
export class GameMediator extends Mediator {
  constructor(
    private readonly owner: MediatorOwner,
    name: string,
  ) {
    super(name)
  }

  /** Call `addEvents` before `start`, because `start` reads the list of events only once. */
  addEvents(names: string | string[]): void {
    this._eventList.push(...[names].flat())
  }

  start(): void {
    mvc.registerMediator(this)
  }

  override onEvent(name: string, data?: unknown): void {
    this.owner.handle(name, data)
  }

  destroy(): void {
    mvc.removeMediator(this.mediatorName)
  }
}
