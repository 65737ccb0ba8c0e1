import type { Command, Commands } from '../core/cmd'
import { Lifetime } from './lifetime'
import type { Line } from './line'

/**
 * How many milliseconds the app waits for the answer to a login. If the app gave up too early and logged in again, a
 * slow server would read both logins, and take the second one for a login on another device.
 */
export const LOGIN_PATIENCE = 15000

/** Milliseconds until the next try to renew the token, if the account service couldn't be reached. */
export const RENEWAL_PAUSE = 3000

/** For each command, the function that sends its request to the server. */
export type Requests<Session> = { readonly [C in Command]?: (session: Session, ...data: Commands[C]) => void }

/**
 * Base of the states of a connection (`Line`): connecting, logging in, working and reconnecting. Each change of state
 * creates a new object.
 */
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

  /**
   * Makes the next connection begin with the next server, because the current server may accept connections but never
   * answer. If the current server does answer, `trustServer` undoes this.
   */
  protected doubtServer(): void {
    this.session.beginAt(this.session.getCurServerIndex() + 1)
  }

  /** Makes the next connection begin with this server, because it has answered. */
  protected trustServer(): void {
    this.session.beginAt(this.session.getCurServerIndex())
  }

  /** Closes the connection without a logout, and drops the connection's events that are still waiting to be handled. */
  protected hangUp(): void {
    this.session.close()
    this.session.clearSocketEvents()
  }
}
