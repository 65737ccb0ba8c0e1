import { sendEvent } from '../../core/fan-out'
import { getPlugin } from '../../core/plugins'
import { sdk } from '../../core/ports'
import { ErrorCode } from '../../core/sdk-defs'
import { apiErrorCode } from '../../http/request'
import { LOGIN_TYPE } from '../login-types'
import { ToviScreen } from '../tovi-screen'

export const reportClick = (button: string): void =>
  sendEvent('tovi_click_login_page_button', { tovi_button_name: button })

/** Whether the device has the channel's SDK. A login that can't work is not offered. */
export const canLogInBy = (channel: string): boolean => getPlugin(channel, 'user') !== undefined

/** Failures of which the server knows nothing: no way to it, no answer in time, or no readable one. */
const ON_THE_WAY = [2, 3, 4, apiErrorCode.RequestFailed]

/** Why a request failed, in the server's words. Those of the HTTP layer are not meant for players. */
export const failureText = (code: number, message: string, otherwise = '登录失败，请稍后再试。'): string =>
  (!ON_THE_WAY.includes(code) && message) || otherwise

/** What the full screens of the login share: the way out and the way to customer service. */
export abstract class LoginScreen<Data = undefined> extends ToviScreen<Data> {
  protected override open(_data: Data): void {
    this.onPress('close_btn', () => {
      sdk.api.notifyLoginFail(ErrorCode.AUTH_LOGIN_CANCEL, '用户取消登录', LOGIN_TYPE.closed)
      this.dispose()
    })
    this.onPress('service_btn', () => sdk.ui.showCustomerService())
  }

  /** Makes way for the next screen once that is there; without it the player can go on here. */
  protected async moveOn(next: Promise<unknown>): Promise<void> {
    if (await next) this.dispose()
  }
}
