import type { ClientSession } from '../../net/core/client-session'
import { clock } from '../../platform/base/clock'
import { CMD, type Command, type Commands } from '../core/cmd'
import { laterSingletons } from '../core/later-singletons'
import type { SessionState } from './session-state'

/**
 * A connection may close without an event. So the app also reconnects when the connection has been closed for this many
 * milliseconds.
 */
const SILENT_LOSS = 1000

/**
 * Base of the app's lines: the connections to the lobby and to a room. The fields of a line keep their values when the
 * line changes its state, for example from reconnecting to logging in.
 */
export abstract class Line {
  abstract readonly session: ClientSession
  state: SessionState | null = null
  /** How many attempts to reconnect have been made in a row. */
  numReconnect = 0
  /** Whether the player has been told that the connection is lost, since the last successful login. */
  hasToldLoss = false
  /**
   * Whether the token was renewed since the last successful login on this connection. If so, the token isn't renewed
   * again, because a server that refuses a new token would refuse the next one, too.
   */
  tokenRenewed = false
  private lostAt = 0

  get connected(): boolean {
    return this.session.isConnected()
  }

  get working(): boolean {
    return this.state?.working ?? false
  }

  setState(state: SessionState | null): void {
    this.state?.exit()
    this.state = state
    state?.enter()
  }

  handle<C extends Command>(command: C, ...data: Commands[C]): void {
    this.state?.handle(command, ...data)
  }

  reconnect(): void {
    this.handle(CMD.Reconnect)
  }

  /** Called when the server has accepted the login. */
  protected loggedIn(): void {
    this.numReconnect = 0
    this.hasToldLoss = false
    this.tokenRenewed = false
  }

  /** Called with every tick. Reconnects if the connection was closed without an event. */
  protected noticeLoss(): void {
    const isFine = !this.working || this.connected || this.session.hasWaitingPackets()
    if (isFine || laterSingletons.logic.sentAway) this.lostAt = 0
    else if (!this.lostAt) this.lostAt = clock.now()
    else if (clock.now() - this.lostAt >= SILENT_LOSS) {
      this.lostAt = 0
      this.reconnect()
    }
  }
}
