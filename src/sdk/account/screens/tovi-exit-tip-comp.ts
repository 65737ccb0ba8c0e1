import { stage } from '../../../platform/engine/stage'
import { ToviScreen } from '../tovi-screen'

/** Shown to a player who refuses his consent: he can think again or leave the app. */
export class ToviExitTipComp extends ToviScreen {
  static override readonly PACK_URL = 'ui://tovi/ExitTipComp'

  protected override open(): void {
    this.onPress('try_more_thinking_btn', () => this.dispose())
    this.onPress('exit_btn', () => stage.end())
  }
}
