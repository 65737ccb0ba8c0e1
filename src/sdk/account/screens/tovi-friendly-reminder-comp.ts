import type { ReminderChoices } from '../screens'
import { ToviScreen } from '../tovi-screen'
import { reportClick } from './login-screen'

/** Tells the player that his account is being deleted and that a login would stop this. */
export class ToviFriendlyReminderComp extends ToviScreen<ReminderChoices> {
  static override readonly PACK_URL = 'ui://tovi/FriendlyReminderComp'

  protected override open({ onContinueLogin, onSwitchAccount }: ReminderChoices): void {
    const choose = (name: string, run: () => void) => () => {
      reportClick(name)
      this.dispose()
      run()
    }
    this.onPress('continueLogin', choose('继续登录', onContinueLogin))
    for (const button of ['otherLogin', 'close_btn']) this.onPress(button, choose('切换账号', onSwitchAccount))
  }
}
