/*
 * Turns logins, payments and ads into calls of a vendor's native classes, and the native app's
 * replies into the caller's callbacks. A login or a payment starts to listen on the bridge, sends
 * its request and then ends once, with the first matching reply or after a time limit. An ad keeps
 * its listener, as one ad reports several actions. The bridge holds one listener for an event, so
 * a new request takes the event over from the one before.
 */
import { AdType, ErrorCode, LOGIN_GIVEN_UP } from '../core/sdk-defs'
import type {
  AdsPlugin,
  Callbacks,
  Fields,
  PayPlugin,
  PluginAdRequest,
  PluginLogin,
  UserPlugin,
} from '../core/sdk-types'
import { Adapter } from './adapter'

/**
 * Both limits are in milliseconds, so a login has two minutes and a payment has one.
 */
const LOGIN_WAIT = 120000
const PAY_WAIT = 60000

/** Codes of the replies to a login and to a payment. */
const DONE = 2
const CANCELLED = 4
/**
 * Only `pay` looks for this code. A login answered with 5 ends in its last branch, as an ordinary
 * failure.
 */
const TIMED_OUT = 5

const UNREADY = '未初始化'
const UNSUPPORTED = '不支持'

export class UserAdapter extends Adapter implements UserPlugin {
  protected readonly capability = 'user'
  protected readonly role = 'UserAdapter'

  /**
   * The reply is spread over the defaults, so `success` gets both fields: { code: 2, uid: 'a' }
   * arrives with the uid 'a' and the session ''.
   */
  login({ callback: { success, fail } }: { callback: Callbacks<PluginLogin> }): void {
    if (this.isUnready) {
      fail(ErrorCode.AUTH_LOGIN_FAILED, UNREADY)
      return
    }
    this.bridge.waitNativeReply('user', 'login', LOGIN_WAIT, (reply) => {
      if (!reply) fail(ErrorCode.AUTH_LOGIN_FAILED, '登录超时')
      else if (reply.code === DONE) success({ uid: '', session: '', ...reply })
      else if (reply.code === CANCELLED) fail(ErrorCode.AUTH_LOGIN_CANCEL, LOGIN_GIVEN_UP)
      else fail(ErrorCode.AUTH_LOGIN_FAILED, reply.msg ?? '')
    })
    // Must follow `waitNativeReply`, which has to be listening before the native app can answer.
    this.tell('staticLogin')
  }

  authLogin(request: { callback: Callbacks<PluginLogin> }): void {
    this.login(request)
  }

  logout(): void {
    this.tell('staticLogout')
  }

  getUserId(): string {
    return this.ask('staticGetUserId')
  }

  getToken(): string {
    return this.ask('staticGetAccessToken')
  }

  async getLatestToken(): Promise<string | undefined> {
    return this.getToken() || undefined
  }

  getUserInfo(): { userId: string; token: string } {
    return { userId: this.getUserId(), token: this.getToken() }
  }

  setUserInfo(info: Fields): void {
    this.tell('staticSetUserInfo', JSON.stringify(info))
  }

  setRoleInfo(info: Fields): void {
    this.tell('staticSetRoleInfo', JSON.stringify(info))
  }

  /**
   * Calls neither callback unless the vendor has `refusesVerify`, so a caller can't count on an
   * answer.
   */
  verify(_user: Fields, { fail }: Callbacks): void {
    if (this.bridge.vendor.refusesVerify) fail(ErrorCode.AUTH_ERROR, UNSUPPORTED)
  }

  getAttributeDeviceId(): string {
    return this.ask('staticGetAttributeDeviceId')
  }

  /**
   * Gives undefined for a vendor without `tracks`, and then doesn't ask for the device ID either.
   */
  getAttributeInfo() {
    const { plugin, vendor } = this.bridge
    return vendor.tracks && { name: plugin, channel: plugin, deviceId: this.getAttributeDeviceId() }
  }
}

export class PayAdapter extends Adapter implements PayPlugin {
  protected readonly capability = 'pay'
  protected readonly role = 'IAPAdapter'

  pay(order: unknown, { success, fail }: Callbacks): void {
    if (this.isUnready) {
      fail(ErrorCode.PAY_ERROR, UNREADY)
      return
    }
    this.bridge.waitNativeReply('pay', 'pay', PAY_WAIT, (reply) => {
      // A missing reply means that `PAY_WAIT` has passed. With `lacksTimeOut` the code 5 falls
      // through to the last branch and becomes PAY_ERROR.
      if (!reply || (reply.code === TIMED_OUT && !this.bridge.vendor.lacksTimeOut))
        fail(ErrorCode.PAY_IAP_OZNA_TIME_OUT, reply?.msg || '支付超时')
      else if (reply.code === DONE) success(reply)
      else if (reply.code === CANCELLED) fail(ErrorCode.PAY_IAP_CANCEL, '支付取消')
      else fail(ErrorCode.PAY_ERROR, reply.msg || '支付失败')
    })
    this.tell('staticPay', JSON.stringify(order))
  }

  /**
   * The order matters: the payment class is asked only once `isInited` has said yes.
   */
  canPay(): boolean {
    return this.isInited() && this.askWhether('staticCanPay')
  }

  resume(_order: unknown, { success }: Callbacks): void {
    success(0)
  }

  getOrderInfo(_order: unknown, { fail }: Callbacks): void {
    fail(ErrorCode.PAY_IAP_ORDER_INFO_EMPTY, UNSUPPORTED)
  }
}

/** The native app's numbers for types of ads. All types that aren't listed are sent as rewarded videos (0). */
const NATIVE_AD_TYPES: Partial<Record<number, number>> = {
  [AdType.banner]: 1,
  [AdType.splash]: 2,
  [AdType.interstitial]: 3,
}

/**
 * Fills every gap, because the bridge builds the Java signature from the number and types of these
 * values. A rewarded ad 'v' without `adInfo` gives ['v', 0, ''], which is a string, an int and a
 * string.
 */
const adArguments = ({ adUnitId = '', adType = AdType.rewarded, adInfo }: PluginAdRequest) => [
  adUnitId,
  NATIVE_AD_TYPES[adType] ?? 0,
  adInfo ? JSON.stringify(adInfo) : '',
]

export class AdsAdapter extends Adapter implements AdsPlugin {
  protected readonly capability = 'ads'
  protected readonly role = 'AdsAdapter'

  /** Calls no callback, because the native app doesn't tell whether it has loaded the ad. */
  preloadAds(request: PluginAdRequest): void {
    this.tell('staticPreloadAds', ...adArguments(request))
  }

  /**
   * Shows an ad. Listens to the native app until the next ad is shown, because the reward may be reported after this ad
   * has closed.
   */
  showAds(request: PluginAdRequest): void {
    const { success, fail } = request.callback
    const isBanner = request.adType === AdType.banner
    // Belongs to one showing. The next call starts with an empty set, so the same ad can give a
    // reward again.
    const heard = new Set<string>()
    this.bridge.setNativeListener('ads', (reply) => {
      // A reply without `adUnitId` counts for the ad on show.
      const { action = '', adUnitId, msg } = reply
      if ((adUnitId && adUnitId !== request.adUnitId) || heard.has(action)) return
      // The native app may report an action twice. Ignore the repetition, or the player would get two rewards.
      if (action !== 'click') heard.add(action)
      // The caller tells these four apart by `action`. An action that no branch names is dropped.
      if (['show', 'click', 'reward', 'complete'].includes(action)) success(reply)
      else if (action === 'close')
        fail(isBanner ? ErrorCode.ADS_BANNER_CLOSED : ErrorCode.ADS_REWARD_VIDEO_CLOSED, msg || '关闭广告')
      else if (action === 'error')
        fail(isBanner ? ErrorCode.ADS_BANNER_RENDER_FAILED : ErrorCode.ADS_REWARD_VIDEO_PLAY_ERROR, msg || '广告错误')
    })
    this.tell('staticShowAds', ...adArguments(request))
  }

  hideAds(adId = ''): void {
    this.tell('staticHideAds', adId)
  }

  isSupportAd(): boolean {
    return this.isInited() && this.askWhether('staticIsSupportAd')
  }
}
