import type { UiComponent } from '../../platform/ui/component'
import type { PayCallbacks } from '../core/sdk-types'

/** An account as the server lists it after a login by phone. */
export interface AccountChoice {
  user_id: number
  nick_name?: string
  username?: string
}

/**
 * The result of a login by phone: the accounts that belong to the phone number. The player isn't logged in until he has
 * chosen one of them.
 */
export interface MobileLogin {
  users?: AccountChoice[]
  /** Sent back to the server with the chosen account. */
  token?: string
  phone_num?: string
}

/** The message when a login by phone finds no account. */
export const NO_ACCOUNT = '登录失败，未获取到账号信息'

/**
 * The callbacks of the screen that tells a player that his account is being deleted. He can log in to keep the account,
 * or choose another account. Exactly one callback is called.
 */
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
  /** The screen calls this function when the server has accepted the player's real name. */
  ToviRealNameComp: () => void
  ToviFriendlyReminderComp: ReminderChoices
  ToviPayComp: PayCallbacks
}

export interface ScreenClass<Data> {
  new (): UiComponent
  mountToRoot(flag: boolean, data: Data): Promise<UiComponent>
}

/** The screens that `ToviUI` opens. `sdk/index.ts` fills them in. */
export const accountScreens = {} as { [Name in keyof ScreenData]: ScreenClass<ScreenData[Name]> }
