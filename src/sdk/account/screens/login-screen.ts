import { clock } from '../../../platform/base/clock'
import { stage } from '../../../platform/engine/stage'
import { host } from '../../../platform/host/host'
import { sendEvent } from '../../core/fan-out'
import { getPlugin } from '../../core/plugins'
import { sdk } from '../../core/ports'
import { ErrorCode, LOGIN_GIVEN_UP } from '../../core/sdk-defs'
import { mayHaveMoved } from '../../http/ending'
import { failureText } from '../../http/failure-text'
import { LOGIN_TYPE } from '../login-types'
import { ToviScreen } from '../tovi-screen'

export const reportClick = (button: string): void =>
  sendEvent('tovi_click_login_page_button', { tovi_button_name: button })

/** As long as the player can read why. */
const RESTART_AFTER = 2000

/** Whether the device has the channel's SDK. A login that can't work is not offered. */
export const canLogInBy = (channel: string): boolean => getPlugin(channel, 'user') !== undefined

/** What the full screens of the login share: the way out and the way to customer service. */
export abstract class LoginScreen<Data = undefined> extends ToviScreen<Data> {
  protected override open(_data: Data): void {
    this.onPress('close_btn', () => {
      sdk.api.notifyLoginFail(ErrorCode.AUTH_LOGIN_CANCEL, LOGIN_GIVEN_UP, LOGIN_TYPE.closed)
      this.dispose()
    })
    this.onPress('service_btn', () => sdk.ui.showCustomerService())
  }

  /** The answer to an attempt is void once the player has made another one, or the login is over. */
  protected override reply<Args extends unknown[]>(run: (...args: Args) => void): (...args: Args) => void {
    return sdk.api.forThisLogin(super.reply(run))
  }

  /** Says why an attempt has failed. Before a login there is nothing to lose by a new start. */
  protected async tellFailure(code: number, message: string, otherwise?: string): Promise<void> {
    sdk.ui.showToast(failureText(code, message, otherwise))
    if (!mayHaveMoved({ code, msg: message })) return
    const beginAnew = this.reply(() => {
      sdk.ui.showToast('服务器已更换，正在重新进入游戏')
      // Meanwhile another attempt may get through.
      clock.setTimeout(
        this.reply(() => stage.restart()),
        RESTART_AFTER,
      )
    })
    if (await host.actions.haveServersMoved()) beginAnew()
  }

  /** Makes way for the next screen once that is there; without it the player can go on here. */
  protected async moveOn(next: Promise<unknown>): Promise<void> {
    if (await next) this.dispose()
  }
}
