import type { BusEvent, BusEvents } from '../../net/core/mvc'
import type { Commands } from '../core/cmd'
import { define } from '../core/define'
import { GameMediator } from '../core/game-mediator'
import { Lifetime } from '../session/lifetime'

type Heard = { [E in BusEvent]: [data: BusEvents[E]] }
/** All that a state can be told, with what comes along: commands, events of the bus, and nothing, which begins. */
export interface Told extends Commands, Heard {
  '': []
}
type Handlers = { readonly [Name in keyof Told]?: (...data: Told[Name]) => void }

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
  handle<Name extends keyof Told>(name: Name, ...data: Told[Name]): void {
    const handler = this.commands[name] ?? this.events[name]
    handler?.(...data)
  }

  exit(): void {
    this.life.end()
    this.mediator.destroy()
  }
}
