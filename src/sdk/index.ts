/**
 * Puts the parts of the SDK into the object `sdk`, through which they call each other, and registers the screens.
 * Loaded once, before `TOVI.Service` starts.
 */
import { accountScreens } from './account/screens'
import { ToviAccountLoginComp } from './account/screens/tovi-account-login-comp'
import { ToviAccountSelectComp } from './account/screens/tovi-account-select-comp'
import { ToviComplianceComp } from './account/screens/tovi-compliance-comp'
import { ToviFriendlyReminderComp } from './account/screens/tovi-friendly-reminder-comp'
import { ToviLoginComp } from './account/screens/tovi-login-comp'
import { ToviPhoneLoginComp } from './account/screens/tovi-phone-login-comp'
import { ToviRealNameComp } from './account/screens/tovi-real-name-comp'
import { ToviTrialPromptComp } from './account/screens/tovi-trial-prompt-comp'
import { ToviVerificationCodeComp } from './account/screens/tovi-verification-code-comp'
import { ToviApi } from './account/tovi-api'
import { ToviUI } from './account/tovi-ui'
import { ToviRechargeDoubtComp, ToviRechargeRecordComp } from './account/user-centre/payment-pages'
import { ToviBindMobileComp } from './account/user-centre/tovi-bind-mobile-comp'
import { ToviCancellationComp } from './account/user-centre/tovi-cancellation-comp'
import { ToviPermissionComp } from './account/user-centre/tovi-permission-comp'
import { ToviSecuritySafeComp } from './account/user-centre/tovi-security-safe-comp'
import { ToviUserComp } from './account/user-centre/tovi-user-comp'
import { userPages } from './account/user-centre/user-navigator'
import { LocalAds } from './channels/local-ads'
import { pluginModules } from './core/plugins'
import { sdk } from './core/ports'
import { ToviComponent } from './core/tovi-component'
import { ToviPayComp } from './pay/tovi-pay-comp'
import { AppDownloaderComp } from './update/app-downloader-comp'
import { updateScreens } from './update/screens'
import { UpdateInfoComp } from './update/update-info-comp'

sdk.core = ToviComponent
sdk.ui = ToviUI
sdk.compliance = { mountToRoot: (flag, params) => ToviComplianceComp.mountToRoot(flag, params) }
// `ToviApi` needs the configuration, so it is created on first use.
Object.defineProperty(sdk, 'api', { configurable: true, get: () => ToviApi.instance })

Object.assign(accountScreens, {
  ToviLoginComp,
  ToviPhoneLoginComp,
  ToviAccountLoginComp,
  ToviVerificationCodeComp,
  ToviTrialPromptComp,
  ToviAccountSelectComp,
  ToviRealNameComp,
  ToviFriendlyReminderComp,
  ToviPayComp,
} satisfies typeof accountScreens)

Object.assign(userPages, {
  usercenter: ToviUserComp,
  securitySafe: ToviSecuritySafeComp,
  bindMobile: ToviBindMobileComp,
  cancellation: ToviCancellationComp,
  permission: ToviPermissionComp,
  rechargeRecord: ToviRechargeRecordComp,
  rechargeDoubt: ToviRechargeDoubtComp,
} satisfies typeof userPages)

Object.assign(updateScreens, {
  UpdateInfoComp: { mountToRoot: (data) => UpdateInfoComp.mountToRoot(true, data) },
  AppDownloaderComp: { mountToRoot: (params) => AppDownloaderComp.mountToRoot(true, params) },
} satisfies typeof updateScreens)

// The channel "release" has no SDK for ads. If the configuration gives this channel the module "ads", `LocalAds` shows
// a picture in place of each video.
pluginModules.set('release', { ads: LocalAds })
