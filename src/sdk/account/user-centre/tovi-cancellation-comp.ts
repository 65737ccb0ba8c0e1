import type { UiButton } from '../../../platform/ui/button'
import type { UiComponent } from '../../../platform/ui/component'
import { sendEvent } from '../../core/fan-out'
import { sdk } from '../../core/ports'
import { failureText } from '../../http/failure-text'
import { failure, SUCCESS } from '../request-tracking'
import { createSdkObject, mountAdapted } from '../screen-mount'
import { ToviUser } from '../tovi-user'
import { UserPage } from './user-page'

const RESULT = 'tovi_receive_deletion_request'

/**
 * Lets the player delete his account. He must first agree to the terms of the deletion, and is then asked once more.
 */
export class ToviCancellationComp extends UserPage {
  static override readonly PACK_URL = 'ui://tovi/CancellationComp'

  private panel: UiComponent | null = null

  protected override load(): void {
    const check = this.getChild<UiButton>('confirm_comp.check')!
    const tick = (isTicked: boolean) => () => {
      check.selected = isTicked
    }
    this.onPress('confirm_comp.privacy_btn', () =>
      sdk.ui.showUserAgreement({ onAccept: tick(true), onRefuse: tick(false) }),
    )
    this.onPress('confirm_comp.next_btn', () => {
      if (check.selected)
        this.ask('CancellationAlert', { continue_btn: () => this.request(), cancel_btn() {}, close_btn() {} })
      else sdk.ui.showToast('请先阅读并勾选同意注销协议')
    })
  }

  /** Shows a panel over the page. Each of its buttons closes the panel. */
  private ask(name: string, buttons: Record<string, () => void>): void {
    const panel = createSdkObject<UiComponent>(name)
    for (const [button, run] of Object.entries(buttons))
      panel.getChild(`window.${button}`)?.onClick(() => {
        panel.dispose()
        run()
      })
    this.panel = panel
    mountAdapted(panel)
  }

  private request(): void {
    // The panel that reports the deletion has only a button that logs out, because the account can't be used any more.
    const deleted = this.reply(() => this.ask('CancellationSuccessComp', { confirm_btn: () => this.leave() }))
    const refused = this.reply(() => {})
    this.wait()
    sendEvent('tovi_send_deletion_request')
    sdk.api.cancellation({
      success() {
        sendEvent(RESULT, SUCCESS)
        deleted()
      },
      fail(code, message) {
        sendEvent(RESULT, failure(message ?? ''))
        refused()
        sdk.ui.showToast(failureText(code, message, '注销申请提交失败'))
      },
    })
  }

  private leave(): void {
    ToviUser.instance.deleteUser(ToviUser.instance.lastUserId)
    this.logOut()
  }

  protected override onDisposed(): void {
    super.onDisposed()
    this.panel?.dispose()
  }
}
