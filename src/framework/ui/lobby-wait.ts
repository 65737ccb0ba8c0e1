import { clock, type TimerId } from '../../platform/base/clock'
import { beginWait } from './waits'

const UNSEEN = 300
const PATIENCE = 8000

/** Covers the screen until the lobby answers, which it never does to a request that was lost. */
export class LobbyWait {
  private timeout: TimerId | null = null
  private endSign = () => {}

  constructor(private readonly text?: string) {}

  get isOn(): boolean {
    return this.timeout !== null
  }

  begin(onSilence: () => void): void {
    this.end()
    this.endSign = beginWait({ delay: UNSEEN, text: this.text })
    this.timeout = clock.setTimeout(() => {
      this.end()
      onSilence()
    }, PATIENCE)
  }

  end(): void {
    if (this.timeout === null) return
    clock.clearTimeout(this.timeout)
    this.timeout = null
    this.endSign()
  }
}
