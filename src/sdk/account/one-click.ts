import { sendEvent } from '../core/fan-out'
import { sdk } from '../core/ports'
import { ErrorCode } from '../core/sdk-defs'
import type { UserRecord } from '../core/sdk-types'
import { failureText } from '../http/failure-text'
import { JVerifyAdapter, type Verified } from './jverify-adapter'
import { LOGIN_TYPE } from './login-types'
import { type MobileLogin, NO_ACCOUNT } from './screens'

const PLUGIN = 'jverification'

/** Whether players may see a message of the carrier's SDK. Messages that aren't in Chinese are meant for developers. */
const isForPlayers = (message: string): boolean => /\p{Script=Han}/u.test(message)

/**
 * Creates the adapter of the carrier's SDK and starts it at once, because starting takes some time. Null where the
 * channel has no one-click login.
 */
function createAdapter(): JVerifyAdapter | null {
  const { channel = '', tovi } = sdk.core.config
  const plugin = tovi?.plugins?.find(({ name }) => name === PLUGIN)
  if (!plugin || !['release', 'appstore'].includes(channel)) return null
  const adapter = new JVerifyAdapter()
  adapter.init(plugin.params ?? {})
  return adapter
}

/** Logs in by the phone number of the phone's own SIM card. */
export class OneClick {
  private readonly adapter = createAdapter()

  /**
   * Starts the login. Returns false if one-click login isn't possible now. `onCancel` is called when the player closes
   * the carrier's page.
   */
  start(onCancel?: () => void): boolean {
    const { adapter } = this
    if (!adapter?.isInited() || !adapter.isSupportVerify()) return false
    sendEvent('ozna_complete_jverification_prelogin', { ozna_is_success: true })
    adapter.verify({
      success: sdk.api.forThisLogin(verified),
      fail: sdk.api.forThisLogin((code, message) => {
        if (code === ErrorCode.AUTH_LOGIN_CANCEL) {
          onCancel?.()
          return
        }
        sendEvent('ozna_complete_jverification', { ozna_is_success: false, ozna_fail_reason: message ?? '' })
        failed(isForPlayers(message) ? message : '验证失败，请稍后再试。')
      }),
    })
    return true
  }
}

function verified({ token, extension }: Verified): void {
  if (extension) return
  if (!token) {
    failed('验证成功但未获取到登录凭证')
    return
  }
  sendEvent('ozna_complete_jverification', { ozna_is_success: true })
  sdk.api.showLoginLoading()
  sdk.api.jiguangLogin(token, {
    success: sdk.api.forThisLogin(chooseAccount),
    fail: sdk.api.forThisLogin((code, message) => failed(failureText(code, message))),
  })
}

/**
 * Shows the message on the open login screen, where the player can log in another way. If no login screen is open, ends
 * the login.
 */
function failed(message: string): void {
  if (sdk.ui.isLoginUIShowing()) {
    sdk.api.hideLoginLoading()
    sdk.ui.showToast(message)
  } else sdk.api.notifyLoginFail(ErrorCode.AUTH_LOGIN_FAILED, message, LOGIN_TYPE.phone)
}

function chooseAccount({ users = [], token = '', phone_num = '' }: MobileLogin): void {
  const [user, ...others] = users
  if (!user) failed(NO_ACCOUNT)
  else if (others.length > 0) {
    sdk.api.hideLoginLoading()
    sdk.ui.showAccountSelect({ mobileLoginData: { users, token }, phoneNum: phone_num })
  } else
    sdk.api.mobileChoiceLogin(phone_num, token, user.user_id, {
      success: sdk.api.forThisLogin((record: UserRecord) => sdk.api.notifyLoginSuccess(record, LOGIN_TYPE.phone)),
      fail: sdk.api.forThisLogin((code, message) =>
        sdk.api.notifyLoginFail(ErrorCode.AUTH_LOGIN_FAILED, failureText(code, message), LOGIN_TYPE.phone),
      ),
    })
}
