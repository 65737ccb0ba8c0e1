import type { Listener } from '../../platform/base/emitter'
import { define } from '../core/define'
import { GameMediator } from '../core/game-mediator'
import { Lifetime } from '../session/lifetime'

export type Handlers = { readonly [name: string]: Listener }

/** Where the app is: loading, in the hall, at a table. A new one is made for each stay. */
export abstract class GameState {
  private static count = 0
  /** A room is being entered or played in, and no other can be chosen. */
  readonly holdsRoom: boolean = false
  protected readonly life = new Lifetime()
  /** What callers can tell it, by command. */
  protected readonly commands: Handlers = {}
  /** What it hears on the bus, by event. */
  protected readonly events: Handlers = {}
  private readonly mediator = new GameMediator(this, `_GameState${GameState.count++}`)

  get gameId(): number {
    return define.GameId || 0
  }

  enter(_param?: unknown): void {
    this.mediator.addEvents(Object.keys(this.events))
    this.mediator.start()
  }

  /** What it doesn't know is ignored. */
  handle(name: string, data?: unknown): void {
    const handler = this.commands[name] ?? this.events[name]
    handler?.(data as never)
  }

  exit(): void {
    this.life.end()
    this.mediator.destroy()
  }
}
