/*
 * Logs the player in with an account name and a password: the button and the submit key of the
 * password field share one path, which checks the input, sends the request and closes the screen
 * on success.
 */
import { md5Hex } from '../../../platform/io/digest'
import { sdk } from '../../core/ports'
import type { UserRecord } from '../../core/sdk-types'
import { LOGIN_TYPE } from '../login-types'
import { LoginScreen, reportClick } from './login-screen'

export class ToviAccountLoginComp extends LoginScreen {
  static override readonly PACK_URL = 'ui://tovi/AccountLoginComp'

  protected override open(): void {
    super.open(undefined)
    const account = this.getChild('account_input_txt.input_txt')!
    const password = this.getChild('passward_input_txt.input_txt')!
    // Reads the fields at the moment of the press. Spaces around the password are cut before the
    // digest is made.
    const press = () => this.logIn(account.text.trim(), password.text.trim())
    this.onPress('login_btn', press)
    password.on('submit', press)
    this.onPress('forgetPassward_btn', () => sdk.ui.showForgotPwd())
    this.onPress('back_btn', () => this.moveOn(sdk.ui.showPhoneLogin()))
  }

  /** Sends only a digest of the password. */
  private logIn(username: string, password: string): void {
    if (this.isWaiting) return
    reportClick('账号登录')
    if (!username || !password) {
      sdk.ui.showToast(username ? '请输入登录密码。' : '请输入登录账号。')
      return
    }
    sdk.api.nextAttempt()
    // A cancelled login may still be answered, so cancelling starts a new attempt, which makes
    // that answer stale.
    this.wait({ showCancel: true, onCancel: () => sdk.api.nextAttempt() })
    sdk.api.accountLogin({
      username,
      password: md5Hex(password),
      success: this.reply((user: UserRecord) => {
        sdk.api.notifyLoginSuccess(user, LOGIN_TYPE.account)
        this.dispose()
      }),
      fail: this.reply((code: number, message: string) => this.tellFailure(code, message)),
    })
  }
}
