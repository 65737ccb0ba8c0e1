import { Mediator, mvc } from '../../net/core/mvc'

export interface MediatorOwner {
  handle(name: string, data?: unknown): void
}

/** Hands events of the bus to its owner, under their names. */
export class GameMediator extends Mediator {
  constructor(
    private readonly owner: MediatorOwner,
    name: string,
  ) {
    super(name)
  }

  /** Before `start`. */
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
