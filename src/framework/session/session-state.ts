import type { Command, Commands } from '../core/cmd'
import { Lifetime } from './lifetime'
import type { Line } from './line'

/**
 * How long a server may take to answer a login. A server that reads it after that takes the next login for one from
 * another device, so the patience is long; the player can cancel sooner.
 */
export const LOGIN_PATIENCE = 15000

/** Milliseconds until a new token is asked for again that the account service couldn't be asked for. */
export const RENEWAL_PAUSE = 3000

/** What each command asks of a server. */
export type Requests<Session> = { readonly [C in Command]?: (session: Session, ...data: Commands[C]) => void }

/** One step on a connection's way: connecting, logging in, working, reconnecting. A new one is made for each step. */
export abstract class SessionState<Owner extends Line = Line> {
  readonly working: boolean = false
  protected readonly life = new Lifetime()
  protected readonly session: Owner['session']

  constructor(protected readonly owner: Owner) {
    this.session = owner.session
  }

  enter(): void {}

  handle<C extends Command>(_command: C, ..._data: Commands[C]): void {}

  exit(): void {
    this.life.end()
  }

  /** A server may take lines and never answer on them: until it has answered, the next one is tried after it. */
  protected doubtServer(): void {
    this.session.beginAt(this.session.getCurServerIndex() + 1)
  }

  protected trustServer(): void {
    this.session.beginAt(this.session.getCurServerIndex())
  }

  /** Ends the connection without a word; what it has still reported is dropped. */
  protected hangUp(): void {
    this.session.close()
    this.session.clearSocketEvents()
  }
}
