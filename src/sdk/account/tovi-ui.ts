import { reportError } from '../../platform/base/errors'
import type { UiComponent } from '../../platform/ui/component'
import { uiRoot } from '../../platform/ui/root'
import { sendEvent } from '../core/fan-out'
import { sdk } from '../core/ports'
import { ErrorCode } from '../core/sdk-defs'
import type { PayCallbacks, SdkConfig, UserRecord } from '../core/sdk-types'
import { PayChannelMgr } from '../pay/pay-channel-mgr'
import { cancelPayment, payDirectly } from '../pay/pay-flow'
import { AppManager, type UpdateCallbacks } from '../update/app-manager'
import type { UpdateData } from '../update/screens'
import { LOGIN_TYPE } from './login-types'
import { isHarmonyChannel, usableAccounts } from './saved-accounts'
import { accountScreens, type MobileLogin, type ReminderChoices, type ScreenData } from './screens'
import { type LoadingOptions, ToviLoadingComp } from './tovi-loading'
import { ToviToastComp } from './tovi-toast'
import { ToviUser } from './tovi-user'
import { UserNavigator } from './user-centre/user-navigator'
import { openWebBox, openWebScene, type WebBox, type WebScene } from './web-pages'

/** Opens a screen. If that fails, returns null, and the player stays on the screen where he is. */
async function mount<Name extends keyof ScreenData>(name: Name, data: ScreenData[Name]): Promise<UiComponent | null> {
  try {
    return await accountScreens[name].mountToRoot(true, data)
  } catch (error) {
    reportError(error, name)
    return null
  }
}

/** Ends the login if its first screen can't be shown. */
async function orFail(screen: Promise<unknown>): Promise<void> {
  if (!(await screen)) sdk.api.notifyLoginFail(ErrorCode.AUTH_LOGIN_FAILED, '登录失败，请稍后再试。', LOGIN_TYPE.phone)
}

const logged = (where: string, work: Promise<unknown>): void => {
  work.catch((error) => reportError(error, where))
}

type PageAddress = 'userAgreementUrl' | 'privacyPolicyUrl' | 'childrenPrivacyPolicyUrl'

const configured = (name: keyof SdkConfig): string => String(sdk.core.config[name] ?? '')
const agreement =
  (name: PageAddress) =>
  (options: WebBox = {}): void =>
    ToviUI.showWebBox({ ...options, url: options.url ?? configured(name) })

/** Opens the screens of the SDK. */
export const ToviUI = {
  get LOGIN_COMP_TYPES() {
    return [
      accountScreens.ToviLoginComp,
      accountScreens.ToviPhoneLoginComp,
      accountScreens.ToviAccountLoginComp,
      accountScreens.ToviVerificationCodeComp,
      accountScreens.ToviTrialPromptComp,
      accountScreens.ToviAccountSelectComp,
    ]
  },

  /**
   * Begins a login. With `autoLogin`, renews the last login if its refresh token is stored. In all other cases, tries
   * the one-click login, and if that isn't possible, shows the saved accounts or the phone login.
   */
  showLogin({ autoLogin = false }: { autoLogin?: boolean } = {}): void {
    sdk.api.hideLoginLoading()
    const users = ToviUser.instance
    const user = users.getLoginUser()
    if (autoLogin && user?.refresh_token) {
      renewLogin(user, user.refresh_token)
      return
    }
    const hasUsers = users.count > 0
    if (!autoLogin) sendEvent('tovi_enter_login_page', { tovi_login_method: hasUsers ? '快速登录' : '登录' })
    const showOwn = () => orFail(hasUsers ? ToviUI.showLoginMain() : ToviUI.showPhoneLogin())
    if (!sdk.api.startJVerifyLogin(showOwn)) showOwn()
  },

  /**
   * Shows the login page with the saved accounts. On the HarmonyOS channel, shows the phone login if no account is
   * usable.
   */
  showLoginMain(): Promise<UiComponent | null> {
    return !isHarmonyChannel() || usableAccounts().length > 0
      ? mount('ToviLoginComp', undefined)
      : ToviUI.showPhoneLogin()
  },

  showPhoneLogin: (showBack?: boolean) => mount('ToviPhoneLoginComp', { showBack }),
  showAccountLogin: () => mount('ToviAccountLoginComp', undefined),
  showVerificationCode: (phone: string) => mount('ToviVerificationCodeComp', { phone }),
  showTrialPrompt: () => mount('ToviTrialPromptComp', undefined),
  showAccountSelect: (data: { mobileLoginData: MobileLogin; phoneNum: string }) => mount('ToviAccountSelectComp', data),
  showRealName: (onSuccess: () => void) => mount('ToviRealNameComp', onSuccess),
  showFriendlyReminder: (choices: ReminderChoices) => mount('ToviFriendlyReminderComp', choices),

  isLoginUIShowing: (): boolean => standing(ToviUI.LOGIN_COMP_TYPES).length > 0,

  closeLoginUI(): void {
    const screens = standing([...ToviUI.LOGIN_COMP_TYPES, accountScreens.ToviRealNameComp])
    for (const screen of screens.reverse()) screen.dispose()
  },

  showLoading: (options?: LoadingOptions) => ToviLoadingComp.show(options),
  showToast: (text: string, durationMs?: number): void => logged('toast', ToviToastComp.show(text, durationMs)),

  async showPay(payInfo: PayCallbacks): Promise<void> {
    const row = PayChannelMgr.getInstance().getByChannel(payInfo.itemInfo.channel || 'release')
    if (row?.apiType === 'sdk') await payDirectly(payInfo)
    else if (!(await mount('ToviPayComp', payInfo))) sdk.api.notifyPayFail(ErrorCode.PAY_ERROR, '支付失败')
  },

  /**
   * Closes the payment screen and cancels the payment. This is needed at a logout, because the next player must not pay
   * for the previous player.
   */
  cancelPay(): void {
    const [screen] = standing([accountScreens.ToviPayComp])
    if (!screen) return
    screen.dispose()
    cancelPayment()
  },

  showUserCenter({ onLogout }: { onLogout?(): void } = {}): void {
    sdk.api.setUserCenterLogoutCallback(onLogout ?? null)
    ToviUI.closeUserCenter()
    UserNavigator.instance.open('usercenter')
  },

  closeUserCenter: (): void => UserNavigator.instance.close(),

  showCustomerService(url?: string): void {
    sendEvent('tovi_open_customer_service', { tovi_customer_service_scheme: '网页' })
    ToviUI.showWebScene({ url: url ?? configured('customServiceUrl') })
  },

  showForgotPwd: (url?: string): void => ToviUI.showWebScene({ url: url ?? configured('forgetPasswordUrl') }),
  showUserAgreement: agreement('userAgreementUrl'),
  showPrivacyPolicy: agreement('privacyPolicyUrl'),
  showChildrenPrivacyPolicy: agreement('childrenPrivacyPolicyUrl'),

  showWebScene: (options: WebScene): void => logged('web scene', openWebScene(options)),
  showWebBox: (options: WebBox): void => logged('web box', openWebBox(options)),

  showUpdateInfo: (data: UpdateData, callbacks?: UpdateCallbacks) =>
    AppManager.instance.showUpdateInfo(data, callbacks),
}

const standing = (types: (new () => UiComponent)[]) =>
  (uiRoot()?.children ?? []).filter((child) => types.some((type) => type && child instanceof type))

function renewLogin(user: UserRecord, refresh_token: string): void {
  sdk.api.showLoginLoading()
  const answered = sdk.api.forThisLogin((isRenewed: boolean, data: unknown) => {
    if (isRenewed) {
      sdk.api.notifyLoginSuccess({ ...user, ...(data as Partial<UserRecord>) }, LOGIN_TYPE.refresh)
      return
    }
    sdk.api.hideLoginLoading()
    orFail(mount('ToviLoginComp', undefined))
  })
  sdk.api.refreshOAuthToken({ refresh_token }, ({ code, data }) => answered(code === 200 && !!data, data))
}
