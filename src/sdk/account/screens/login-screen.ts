import { sendEvent } from '../../core/fan-out'
import { getPlugin } from '../../core/plugins'
import { sdk } from '../../core/ports'
import { ErrorCode, LOGIN_GIVEN_UP } from '../../core/sdk-defs'
import { LOGIN_TYPE } from '../login-types'
import { ToviScreen } from '../tovi-screen'

export const reportClick = (button: string): void =>
  sendEvent('tovi_click_login_page_button', { tovi_button_name: button })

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

  /** Makes way for the next screen once that is there; without it the player can go on here. */
  protected async moveOn(next: Promise<unknown>): Promise<void> {
    if (await next) this.dispose()
  }
}
