import type { ClientSession } from '../../net/core/client-session'
import { clock } from '../../platform/base/clock'
import { CMD, type Command, type Commands } from '../core/cmd'
import { late } from '../core/late'
import type { SessionState } from './session-state'

/** A working connection that has been gone for so long without a word has ended itself. */
const SILENT_LOSS = 1000

/** The connection to the lobby or to a room: the step of its way that it is at, and what is kept over all steps. */
export abstract class Line {
  abstract readonly session: ClientSession
  state: SessionState | null = null
  /** Attempts to reconnect, in a row. */
  numReconnect = 0
  /** The player has been told of a lost line, and no login has succeeded since. */
  hasToldLoss = false
  /** The token was renewed, and no login has succeeded since. Each server may have its own reasons to refuse one. */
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

  /** The server has taken the player. */
  protected loggedIn(): void {
    this.numReconnect = 0
    this.hasToldLoss = false
    this.tokenRenewed = false
  }

  protected noticeLoss(): void {
    const isHeard = !this.working || this.connected || this.session.hasWaitingPackets()
    if (isHeard || late.logic.sentAway) this.lostAt = 0
    else if (!this.lostAt) this.lostAt = clock.now()
    else if (clock.now() - this.lostAt >= SILENT_LOSS) {
      this.lostAt = 0
      this.reconnect()
    }
  }
}
