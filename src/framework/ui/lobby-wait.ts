import { clock, type TimerId } from '../../platform/base/clock'
import { AppEmbedModule } from './app-embed-module'

const UNSEEN = 300
const PATIENCE = 8000

/** Covers the screen until the lobby answers, which it never does to a request that was lost. */
export class LobbyWait {
  private timeout: TimerId | null = null

  constructor(
    private readonly source: string,
    private readonly title?: string,
  ) {}

  get isOn(): boolean {
    return this.timeout !== null
  }

  begin(onSilence: () => void): void {
    this.end()
    AppEmbedModule.instance.showWaiting(UNSEEN, this.title, undefined, null, false, undefined, this.source)
    this.timeout = clock.setTimeout(() => {
      this.end()
      onSilence()
    }, PATIENCE)
  }

  end(): void {
    if (this.timeout === null) return
    clock.clearTimeout(this.timeout)
    this.timeout = null
    AppEmbedModule.instance.hideWaiting(this.source)
  }
}
