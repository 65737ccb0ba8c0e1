/*
 * Ends a phone login for which the server has returned several accounts. The rows are built from
 * those users, and a tap sends the phone number, the token and the user's id back to the server.
 * Success and failure are both reported as a phone login, and either one closes the screen.
 */
import type { UiList } from '../../../platform/ui/list'
import { sdk } from '../../core/ports'
import { ErrorCode } from '../../core/sdk-defs'
import type { UserRecord } from '../../core/sdk-types'
import { failureText } from '../../http/failure-text'
import { LOGIN_TYPE } from '../login-types'
import { accountName } from '../saved-accounts'
import type { ScreenData } from '../screens'
import { LoginScreen } from './login-screen'

/** Lets the player choose one of the accounts that belong to his phone number. */
export class ToviAccountSelectComp extends LoginScreen<ScreenData['ToviAccountSelectComp']> {
  static override readonly PACK_URL = 'ui://tovi/AccountSelectComp'

  protected override open(data: ScreenData['ToviAccountSelectComp']): void {
    super.open(data)
    // Missing data falls back to empty values, so an absent phone number ends the login here
    // instead of throwing.
    const { phoneNum = '', mobileLoginData } = data ?? {}
    const { users = [], token = '' } = mobileLoginData ?? {}
    if (!phoneNum) {
      this.fail(ErrorCode.AUTH_LOGIN_FAILED, '参数缺失')
      return
    }
    const list = this.getChild<UiList>('account_list')!
    for (const user of users) list.addItem().setText('n6', accountName(user))
    // Rows are added in the order of `users`, so the index of a row is also the index of its user.
    list.on('itemClick', (_item: unknown, index: number) => {
      const user = users[index]
      if (user) this.logIn(phoneNum, token, user.user_id)
      else this.fail(ErrorCode.AUTH_LOGIN_FAILED, '未选择账号')
    })
  }

  /** Logs in with the chosen account. The server accepts `token` only once, so the login ends after any failure. */
  private logIn(phone: string, token: string, userId: number): void {
    // Offers no cancel button, unlike the password login.
    this.wait()
    sdk.api.mobileChoiceLogin(phone, token, userId, {
      success: this.reply((user: UserRecord) => {
        sdk.api.notifyLoginSuccess(user, LOGIN_TYPE.phone)
        this.dispose()
      }),
      fail: this.reply((code: number, message: string) =>
        this.fail(ErrorCode.AUTH_LOGIN_CANCEL, failureText(code, message)),
      ),
    })
  }

  /**
   * Every failure on this screen passes through here, so the login is reported as failed whenever
   * the screen gives up.
   */
  private fail(code: number, message: string): void {
    sdk.api.notifyLoginFail(code, message, LOGIN_TYPE.phone)
    this.dispose()
  }
}
