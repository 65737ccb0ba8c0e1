/*
 * Asks the server for the phone number when the page loads, and again when the binding page
 * returns with success. `cBind` is set to `asking` first, and the reply turns it into `bound` or
 * `unbound`.
 */
import type { UiComponent } from '../../../platform/ui/component'
import { sdk } from '../../core/ports'
import { failureText } from '../../http/failure-text'
import type { Reply } from '../../http/transport'
import { UserNavigator } from './user-navigator'
import { UserPage } from './user-page'

/** Shows the phone number that is bound to the account. */
export class ToviSecuritySafeComp extends UserPage {
  static override readonly PACK_URL = 'ui://tovi/SecuritySafeComp'

  protected override load(): void {
    this.onPress('security_safe_comp.bind_btn', () =>
      UserNavigator.instance.open('bindMobile', (isBound) => isBound && this.askPhone()),
    )
    this.askPhone()
  }

  private askPhone(): void {
    const panel = this.getChild<UiComponent>('security_safe_comp')!
    panel.setPage('cBind', 'asking')
    sdk.api.getUserBindMobile(
      this.reply(({ code, msg, data }: Reply) => {
        // Code 200 without data means unbound and shows no toast. Any other code also ends as
        // unbound, but with a toast.
        const phone = code === 200 && data ? String(data) : ''
        panel.setText('phone_txt', phone)
        panel.setPage('cBind', phone ? 'bound' : 'unbound')
        if (code !== 200) sdk.ui.showToast(failureText(code, msg, '获取绑定信息失败，请稍后再试。'))
      }),
    )
  }
}
