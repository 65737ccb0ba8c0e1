import { mvc } from '../../net/core/mvc'
import { EVT } from '../core/evt'
import { logger } from '../core/logger'
import type { Service } from '../core/service-center'

/** What waits to be carried on later, in memory only. */
export class SessionStateService implements Service {
  readonly name = 'SessionStateService'
  private readonly pending = new Map<string, unknown>()

  setPending(key: string, value: unknown): void {
    this.pending.set(key, value)
  }

  /** Hands the value out once. */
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

  /** One player's wishes are not the next one's. */
  onLogout(): void {
    this.pending.clear()
    logger.info('[App-SessionStateService] 用户登出，已清空所有 pending 标志')
  }
}
