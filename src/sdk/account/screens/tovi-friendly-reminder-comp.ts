import type { ReminderChoices } from '../screens'
import { ToviScreen } from '../tovi-screen'
import { reportClick } from './login-screen'

/** The account is about to be deleted: a login would take that back. */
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
