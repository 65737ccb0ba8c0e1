import { guarded } from '../../platform/base/errors'
import { sendEvent } from '../core/fan-out'
import { storeValue } from '../core/local-values'
import { getPlugin, getPluginByCapability } from '../core/plugins'
import { sdk } from '../core/ports'
import { ErrorCode, LOGIN_GIVEN_UP } from '../core/sdk-defs'
import type { Callbacks, Fields, PayEnd, UserRecord } from '../core/sdk-types'
import { quillo, setToken, setTokenExpireTime, setUserId } from '../http/quillo'
import { GIVEN_UP } from '../pay/pay-error'
import { AccountRequests } from './account-requests'
import { LOGIN_TYPE } from './login-types'
import { OneClick } from './one-click'
import { getOsName, getOsType, getPlatform, getTime } from './platform-codes'
import { isHarmonyChannel } from './saved-accounts'
import type { LoadingOptions } from './tovi-loading'
import { ToviUser } from './tovi-user'
import { Waiting } from './waiting'

const HARMONY = 'huaweiharmony'
const REFUSED = '登录失败，获取实名信息失败。'

const channel = () => sdk.core.config.channel ?? ''
const hasRealNameGate = () => ['release', 'appstore'].includes(channel()) || isHarmonyChannel()

type LoginEnd = Callbacks<UserRecord>

/** The account service: sends the requests, and keeps the callbacks of the present login and payment. */
export class ToviApi extends AccountRequests {
  private static only?: ToviApi
  /** The instance is created on first use, because `ToviApi` needs the configuration. */
  static get instance(): ToviApi {
    ToviApi.only ??= new ToviApi()
    return ToviApi.only
  }

  readonly getOsType = getOsType
  readonly getOsName = getOsName
  readonly getPlatform = getPlatform
  readonly getTime = getTime

  private readonly oneClick = new OneClick()
  private readonly overlay = new Waiting()
  private pendingLogin: LoginEnd | null = null
  private pendingPay: PayEnd | null = null
  private onLogout: (() => void) | null = null
  /**
   * The user and token that the HTTP layer had before the present login. They are restored if this login isn't
   * accepted. Null when there is nothing to restore.
   */
  private signedBefore: Partial<typeof quillo> | null = null

  /** Begins a login. A login that is still going on ends without calling its callbacks. */
  setLoginCallback(callbacks: LoginEnd): void {
    this.endLogin()
    this.pendingLogin = callbacks
  }

  /** Ends the present login without calling its callbacks. */
  abandonLogin(): void {
    this.hideLoginLoading()
    this.endLogin()
  }

  /**
   * Begins another attempt to log in. Answers to earlier attempts are ignored, because they may be for another account.
   */
  nextAttempt(): void {
    this.nextLogin()
  }

  showLoginLoading(options: LoadingOptions = { showCancel: true, onCancel: () => this.giveUpLogin() }): void {
    this.overlay.show(options)
  }

  hideLoginLoading(): void {
    this.overlay.hide()
  }

  /**
   * Starts the one-click login. Returns false if that isn't possible; the caller then has to open another login screen.
   */
  startJVerifyLogin(onCancel?: () => void): boolean {
    return this.oneClick.start(onCancel)
  }

  /**
   * Called when the server has accepted the login. Where the law demands it, the player's real name is checked before
   * the login counts.
   */
  notifyLoginSuccess(user: UserRecord, loginType: string, thirdPlatformName = ''): void {
    const isHarmonyLogin = isHarmonyChannel() && loginType === LOGIN_TYPE.channel
    if (isHarmonyChannel()) storeValue('harmony_loginType', loginType)
    this.hideLoginLoading()
    this.nextLogin()
    ToviUser.instance.setUser(user)
    if (isHarmonyLogin) ToviUser.instance.updateUser(user.user_id, { is_harmony: true })
    this.signFor(user)
    sendEvent('tovi_complete_login', {
      tovi_login_type: loginType,
      tovi_third_platform_name: thirdPlatformName,
      tovi_is_register: user.is_register,
      tovi_is_success: true,
    })
    if (!hasRealNameGate()) this.accept(user)
    else if (isHarmonyLogin) this.askChannel(user, user)
    else this.askServer(user)
  }

  notifyLoginFail(code: number, message: string, loginType: string, thirdPlatformName = ''): void {
    this.hideLoginLoading()
    sendEvent('tovi_complete_login', {
      tovi_login_type: loginType,
      tovi_third_platform_name: thirdPlatformName,
      tovi_is_success: false,
      tovi_error_reason: message ?? '',
      tovi_result_code: String(code),
    })
    this.endLogin()?.fail(code, message)
  }

  /** Begins a payment. A payment that is still going on fails as cancelled, because only one can go on at a time. */
  setPayCallback(callbacks: PayEnd): void {
    this.endPay()?.fail(ErrorCode.PAY_IAP_CANCEL, GIVEN_UP)
    this.pendingPay = callbacks
  }

  /** Wraps a callback of the present payment. The callback is ignored once this payment has ended. */
  forThisPayment<Args extends unknown[]>(run: (...args: Args) => void): (...args: Args) => void {
    const own = this.pendingPay
    return (...args) => {
      if (own === this.pendingPay) run(...args)
    }
  }

  notifyPaySuccess(result: unknown): void {
    this.endPay()?.success(result)
  }

  notifyPayHandedOver(): void {
    this.endPay()?.handedOver?.()
  }

  notifyPayFail(code: number, message: string): void {
    sendEvent('tovi_complete_recharge', {
      tovi_is_success: false,
      tovi_recharge_error_code: String(code),
      tovi_recharge_error_reason: message,
    })
    this.endPay()?.fail(code, message)
  }

  setUserCenterLogoutCallback(callback: (() => void) | null): void {
    this.onLogout = callback
  }

  notifyUserCenterLogout(): void {
    this.onLogout?.()
  }

  /**
   * Cancels the present attempt to log in. The player can try another way on the open login screen. If no login screen
   * is open, the whole login ends.
   */
  private giveUpLogin(): void {
    if (sdk.ui.isLoginUIShowing()) this.nextAttempt()
    else this.notifyLoginFail(ErrorCode.AUTH_LOGIN_CANCEL, LOGIN_GIVEN_UP, LOGIN_TYPE.closed)
  }

  /**
   * Ends the present attempt to log in. If this login has already set its user and token in the HTTP layer but wasn't
   * accepted, restores the earlier user and token.
   */
  protected override nextLogin(): void {
    super.nextLogin()
    Object.assign(quillo, this.signedBefore)
    this.signedBefore = null
  }

  private signFor(user: UserRecord): void {
    const id = String(user.user_id ?? '')
    for (const plugin of getPluginByCapability('analytics')) guarded('analytics login', () => plugin.login(id))
    const { userid, token, tokenExpireTime } = quillo
    this.signedBefore = { userid, token, tokenExpireTime }
    setUserId(id)
    setToken(user.oauth_token ?? '')
    setTokenExpireTime(getTime(user.oauth_token_expire))
  }

  private accept(user: UserRecord): void {
    this.signedBefore = null
    this.endLogin()?.success(user)
  }

  private readonly refuse = (): void => this.endLogin()?.fail(ErrorCode.AUTH_REAL_NAME_FAILED, REFUSED)

  /** Ends the login, closes its screens and returns its callbacks. Returns null if the login has ended before. */
  private endLogin(): LoginEnd | null {
    const login = this.pendingLogin
    this.pendingLogin = null
    this.nextLogin()
    sdk.ui.closeLoginUI()
    return login
  }

  /**
   * Ends the payment and returns its callbacks. Returns null if the payment has ended before, for example because the
   * player cancelled it.
   */
  private endPay(): PayEnd | null {
    const pay = this.pendingPay
    this.pendingPay = null
    return pay
  }

  private askChannel(record: Fields, user: UserRecord): void {
    const plugin = getPlugin(HARMONY, 'user')
    if (!plugin?.verify) {
      this.refuse()
      return
    }
    plugin.verify(record, {
      success: this.forThisLogin(() => this.accept(user)),
      fail: this.forThisLogin(this.refuse),
    })
  }

  private askServer(user: UserRecord): void {
    this.checkRealName({
      success: this.forThisLogin((status) => {
        if (status.is_had_auth === false) this.askPlayer(user)
        else if (!status.is_had_auth || !status.is_can_play) this.refuse()
        else {
          ToviUser.instance.updateUser(user.user_id, { is_real_name: true })
          if (isHarmonyChannel()) this.askChannel({ ...status, user_id: user.user_id }, user)
          else this.accept(user)
        }
      }),
      fail: this.forThisLogin(this.refuse),
    })
  }

  /**
   * Shows the form that asks for the player's real name. If he gives up, the form ends the login. If the form can't be
   * shown, the login ends here.
   */
  private async askPlayer(user: UserRecord): Promise<void> {
    const refuse = this.forThisLogin(this.refuse)
    const form = await sdk.ui.showRealName(this.forThisLogin(() => this.askServer(user)))
    if (!form) refuse()
  }
}
