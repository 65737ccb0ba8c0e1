import type { UiComponent } from '../../platform/ui/component'
import type { PayCallbacks } from '../core/sdk-types'

/** An account as the server lists it after a login by phone. */
export interface AccountChoice {
  user_id: number
  nick_name?: string
  username?: string
}

/** What a login by phone answers with: not yet a login, but the accounts of the number. */
export interface MobileLogin {
  users?: AccountChoice[]
  /** Goes back to the server with the choice. */
  token?: string
  phone_num?: string
}

/** For a login by phone whose answer lists no user. */
export const NO_ACCOUNT = '登录失败，未获取到账号信息'

/** Exactly one of the two is called. */
export interface ReminderChoices {
  onContinueLogin(): void
  onSwitchAccount(): void
}

/** What each screen is given when it opens. */
export interface ScreenData {
  ToviLoginComp: undefined
  ToviPhoneLoginComp: { showBack?: boolean }
  ToviAccountLoginComp: undefined
  ToviVerificationCodeComp: { phone: string }
  ToviTrialPromptComp: undefined
  ToviAccountSelectComp: { mobileLoginData: MobileLogin; phoneNum: string }
  /** The action after a successful submission. */
  ToviRealNameComp: () => void
  ToviFriendlyReminderComp: ReminderChoices
  ToviPayComp: PayCallbacks
}

export interface ScreenClass<Data> {
  new (): UiComponent
  mountToRoot(flag: boolean, data: Data): Promise<UiComponent>
}

/** Where `ToviUI` finds the screens; they enter themselves where the SDK is put together. */
export const accountScreens = {} as { [Name in keyof ScreenData]: ScreenClass<ScreenData[Name]> }
