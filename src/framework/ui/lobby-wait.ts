import { clock, type TimerId } from '../../platform/base/clock'
import { beginWait } from './waits'

/** Milliseconds from the request to the lobby until the wait becomes visible. */
const DELAY = 300
/** Milliseconds after which a request without an answer counts as lost. */
const TIMEOUT = 8000

/**
 * Covers the screen from a request to the lobby until its answer. When no answer comes, the wait ends and `onSilence`
 * is called.
 */
export class LobbyWait {
  private timeout: TimerId | null = null
  private endWait = () => {}

  constructor(private readonly text?: string) {}

  get isOn(): boolean {
    return this.timeout !== null
  }

  begin(onSilence: () => void): void {
    this.end()
    this.endWait = beginWait({ delay: DELAY, text: this.text })
    this.timeout = clock.setTimeout(() => {
      this.end()
      onSilence()
    }, TIMEOUT)
  }

  end(): void {
    if (this.timeout === null) return
    clock.clearTimeout(this.timeout)
    this.timeout = null
    this.endWait()
  }
}
