import { drawing, uiPackage } from '../../kit'
import { compliance } from '../screens/compliance'
import { loginScene } from '../screens/frames'
import { account, accountItemFoot, choose, code, phone, saved } from '../screens/login'
import { loading, localAd, toast } from '../screens/notices'
import { pay } from '../screens/pay'
import { exitTip, realName, reminder, trial } from '../screens/questions'
import { downloader, updateInfo } from '../screens/update'
import * as centre from '../screens/user-centre'

/**
 * Takes the whole path, because these icons come from two folders, `tovi/art` and `kit/art/icons`.
 */
const line = (src: string) => drawing(src, 24, 24)
/**
 * Takes a bare file name: "alipay" becomes `tovi/art/alipay.svg`, drawn at 64 by 64.
 */
const flat = (name: string) => drawing(`tovi/art/${name}.svg`, 64, 64)

/**
 * Renaming a key breaks whoever asks for it by string, and the type checker does not notice.
 * `LoginScene` is such a case: the background of each panel from `scenePanel` loads it by address.
 */
export default uiPackage('tovi', {
  LoadingComp: loading,
  Toast: toast,

  LoginScene: loginScene,
  LoginComp: saved,
  AccountItemFootComp: accountItemFoot,
  PhoneLoginComp: phone,
  VerificationCodeComp: code,
  AccountLoginComp: account,
  AccountSelectComp: choose,
  FriendlyReminderComp: reminder,
  TrialPromptComp: trial,
  RealNameComp: realName,

  ComplianceComp: compliance,
  ExitTipComp: exitTip,

  UserTitleComp: centre.userTitle,
  UserComp: centre.user,
  SecuritySafeComp: centre.security,
  SecuritySafeBindMobileComp: centre.bindMobile,
  CancellationComp: centre.cancellation,
  CancellationAlert: centre.cancellationAlert,
  CancellationSuccessComp: centre.cancellationSuccess,
  PermissionComp: centre.permission,
  RechargeRecordComp: centre.rechargeRecord,
  RechargeDoubtComp: centre.rechargeDoubt,

  PayComp: pay,
  UpdateInfoComp: updateInfo,
  AppDownloaderComp: downloader,
  LocalAdComp: localAd,

  // Icons that the configuration names: for payment methods, permissions and the buttons of the user centre.
  pay_alipay: flat('alipay'),
  pay_wechat: flat('wechat'),
  pay_bank: flat('bank-card'),
  permission_storage: line('tovi/art/folder.svg'),
  permission_network: line('tovi/art/globe.svg'),
  permission_photo: line('tovi/art/photo.svg'),
  permission_location: line('tovi/art/place.svg'),
  permission_notice: line('tovi/art/bell.svg'),
  permission_phone: line('kit/art/icons/phone.svg'),
  permission_mic: line('kit/art/icons/mic.svg'),
  user_security: line('kit/art/icons/shield.svg'),
  user_real_name: line('kit/art/icons/id.svg'),
  user_recharge: line('kit/art/icons/bill.svg'),
  user_agreement: line('kit/art/icons/paper.svg'),
  user_service: line('kit/art/icons/head.svg'),
  user_cancellation: line('kit/art/icons/leave.svg'),
})
