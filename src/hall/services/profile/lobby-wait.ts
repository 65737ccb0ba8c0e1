import { AppEmbedModule } from '../../../framework/ui/app-embed-module'
import { clock, type TimerId } from '../../../platform/base/clock'

const SOURCE = 'user-info'
const UNSEEN = 300
const PATIENCE = 8000

/** Covers the screen until the lobby answers, which it never does to a request that was lost. */
export class LobbyWait {
  private timeout: TimerId | null = null

  get isOn(): boolean {
    return this.timeout !== null
  }

  begin(onSilence: () => void): void {
    this.end()
    AppEmbedModule.instance.showWaiting(UNSEEN, undefined, undefined, null, false, undefined, SOURCE)
    this.timeout = clock.setTimeout(() => {
      this.end()
      onSilence()
    }, PATIENCE)
  }

  end(): void {
    if (this.timeout === null) return
    clock.clearTimeout(this.timeout)
    this.timeout = null
    AppEmbedModule.instance.hideWaiting(SOURCE)
  }
}
