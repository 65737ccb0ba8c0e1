/** Types of ads. The analytics get the names of most types from this enum, so renaming a type changes the reports. */
export enum AdType {
  common = 0,
  splash = 1,
  banner = 2,
  interstitial = 3,
  nativeAd = 4,
  nativeReward = 5,
  nativeTemplet = 6,
  rewarded = 7,
  fullscreen = 8,
  appOpen = 9,
}

/** Level of a crash event. */
export enum Severity {
  Fatal = 'fatal',
  Error = 'error',
  Warning = 'warning',
  Log = 'log',
  Info = 'info',
  Debug = 'debug',
  Critical = 'critical',
}

/** Where a mini-game host started the app from. */
export enum WX_LAUNCH_SCENE {
  PROFILE_PULL = 1001,
  DESKTOP = 1023,
  CHAT_PULL_DOWN = 1089,
  MY_MINI_PROGRAM_LIST = 1103,
  MY_MINI_PROGRAM_BAR = 1104,
}

/** What a plug-in can do. The configuration uses the same names for the modules of a plug-in. */
export enum ToviPluginCapability {
  User = 'user',
  Pay = 'pay',
  System = 'system',
  Ads = 'ads',
  Analytics = 'analytics',
  Crash = 'crash',
}

/** The link that a pay page opens, or posts to the app, when the player has paid. */
export const PAID_LINK = 'qzgame://paySuccessed'

/** Codes of the failures that the SDK and its plug-ins report. None of them is also a code of the HTTP layer. */
export enum ErrorCode {
  INIT_ERROR = 20001,

  AUTH_LOGIN_CANCEL = 21001,
  AUTH_LOGIN_FAILED = 21002,
  AUTH_LOGIN_TIMEOUT = 21003,
  AUTH_REFRESH_TOKEN_FAILED = 21004,
  AUTH_REAL_NAME_FAILED = 21005,
  AUTH_ERROR = 21006,

  PAY_IAP_CANCEL = 22001,
  PAY_ERROR = 22002,
  PAY_ERROR_NO_PLUGIN = 22003,
  PAY_IAP_ORDER_INFO_ERROR = 22004,
  PAY_IAP_OZNA_TIME_OUT = 22005,
  PAY_IAP_AGG_PAY_FAILED = 22006,
  PAY_IAP_ORDER_INFO_EMPTY = 22007,

  ADS_BANNER_CLOSED = 23001,
  ADS_INTERSTITIAL_DISMISSED = 23002,
  ADS_REWARD_VIDEO_CLOSED = 23003,
  ADS_SPLASH_CLOSED = 23004,
  ADS_BANNER_RENDER_FAILED = 23005,
  ADS_REWARD_VIDEO_PLAY_ERROR = 23006,

  APP_MANAGER_CHECK_UPDATE_FAILED = 24001,
}

/** The message of a login that the player himself has cancelled. */
export const LOGIN_GIVEN_UP = '用户取消登录'

/** The key under which the device stores that the player has agreed to the terms on the first screen. */
export const COMPLIANCE_AGREED = 'tovi_compliance_agreed'

/** The kinds of network, as the native app names them when the network changes. */
export enum NetworkType {
  network_wifi = 'wifi',
  network_5g = '5g',
  network_4g = '4g',
  network_3g = '3g',
  network_2g = '2g',
  network_wwan = 'wwan',
  network_none = 'none',
  network_unknown = 'unknown',
}
