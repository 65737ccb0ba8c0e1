import type { BusEvent, BusEvents } from '../../net/core/mvc'
import type { Commands } from '../core/cmd'
import { define } from '../core/define'
import { GameMediator } from '../core/game-mediator'
import { Lifetime } from '../session/lifetime'

type BusMessages = { [E in BusEvent]: [data: BusEvents[E]] }
/**
 * The names that `handle` of a state accepts, each with the types of its arguments: commands, events of the bus, and
 * '', which starts the app.
 */
export interface StateMessages extends Commands, BusMessages {
  '': []
}
type Handlers = { readonly [Name in keyof StateMessages]?: (...data: StateMessages[Name]) => void }

/**
 * Base of the app's states: loading, in the hall, at a table and others. Each change of the state makes a new object.
 */
export abstract class GameState {
  private static count = 0
  /** Whether the player is entering a room or playing in one, and can't choose another. */
  readonly holdsRoom: boolean = false
  protected readonly life = new Lifetime()
  /** What the state does on each command. */
  protected readonly commands: Handlers = {}
  /** What the state does on each event of the bus. */
  protected readonly events: Handlers = {}
  private readonly mediator = new GameMediator(this, `_GameState${GameState.count++}`)

  get gameId(): number {
    return define.GameId || 0
  }

  enter(_param?: unknown): void {
    this.mediator.addEvents(Object.keys(this.events))
    this.mediator.start()
  }

  /** A command or an event without a handler is ignored. */
  handle<Name extends keyof StateMessages>(name: Name, ...data: StateMessages[Name]): void {
    const handler = this.commands[name] ?? this.events[name]
    handler?.(...data)
  }

  exit(): void {
    this.life.end()
    this.mediator.destroy()
  }
}
