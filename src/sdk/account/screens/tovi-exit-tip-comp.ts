import { stage } from '../../../platform/engine/stage'
import { ToviScreen } from '../tovi-screen'

/** Without the player's consent there is nothing but to think again or to leave. */
export class ToviExitTipComp extends ToviScreen {
  static override readonly PACK_URL = 'ui://tovi/ExitTipComp'

  protected override open(): void {
    this.onPress('try_more_thinking_btn', () => this.dispose())
    this.onPress('exit_btn', () => stage.end())
  }
}
