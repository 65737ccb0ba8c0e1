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

/** Milliseconds from the toast about the restart to the restart, so that the player can read the toast. */
const RESTART_AFTER = 2000

/** Whether the app has the channel's plug-in for logins. If not, the login through this channel isn't offered. */
export const canLogInBy = (channel: string): boolean => getPlugin(channel, 'user') !== undefined

/** Base of the login's full screens. Handles the button that closes the login and the button for customer service. */
export abstract class LoginScreen<Data = undefined> extends ToviScreen<Data> {
  protected override open(_data: Data): void {
    this.onPress('close_btn', () => {
      sdk.api.notifyLoginFail(ErrorCode.AUTH_LOGIN_CANCEL, LOGIN_GIVEN_UP, LOGIN_TYPE.closed)
      this.dispose()
    })
    this.onPress('service_btn', () => sdk.ui.showCustomerService())
  }

  /**
   * Wraps the callback of a request, like `reply` of `ToviScreen`. Also ignores the answer if the player has begun
   * another attempt, or if the login is over.
   */
  protected override reply<Args extends unknown[]>(run: (...args: Args) => void): (...args: Args) => void {
    return sdk.api.forThisLogin(super.reply(run))
  }

  /**
   * Tells the player why an attempt to log in has failed. If the servers have moved to another address, also restarts
   * the app, which then finds the new address.
   */
  protected async tellFailure(code: number, message: string, otherwise?: string): Promise<void> {
    sdk.ui.showToast(failureText(code, message, otherwise))
    if (!mayHaveMoved({ code, msg: message })) return
    const beginAnew = this.reply(() => {
      sdk.ui.showToast('服务器已更换，正在重新进入游戏')
      // `reply` cancels the restart if the player tries again meanwhile.
      clock.setTimeout(
        this.reply(() => stage.restart()),
        RESTART_AFTER,
      )
    })
    if (await host.actions.haveServersMoved('web side')) beginAnew()
  }

  /** Closes this screen once the next screen is open. If the next screen can't be opened, this screen stays. */
  protected async moveOn(next: Promise<unknown>): Promise<void> {
    if (await next) this.dispose()
  }
}
