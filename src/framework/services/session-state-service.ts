import { mvc } from '../../net/core/mvc'
import { EVT } from '../core/evt'
import { logger } from '../core/logger'
import type { Service } from '../core/service-center'

/**
 * Passes values from one screen to a later screen, so that the player can finish on the later screen what he began on
 * the first. The values are lost when the app is closed.
 */
export class SessionStateService implements Service {
  readonly name = 'SessionStateService'
  private readonly pending = new Map<string, unknown>()

  setPending(key: string, value: unknown): void {
    this.pending.set(key, value)
  }

  /** Gives the value and forgets it. */
  consumePending<T = unknown>(key: string): T | null {
    const value = this.peekPending<T>(key)
    this.pending.delete(key)
    return value
  }

  peekPending<T = unknown>(key: string): T | null {
    return (this.pending.get(key) as T | undefined) ?? null
  }

  constructor() {
    mvc.on(EVT.LoginOut, this.onLogout, this)
  }

  /** Forgets all values, so that the next player doesn't continue what the last one has begun. */
  onLogout(): void {
    this.pending.clear()
    logger.info('[App-SessionStateService] 用户登出，已清空所有 pending 标志')
  }
}
