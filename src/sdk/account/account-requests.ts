import { host } from '../../platform/host/host'
import { ToviBridge } from '../bridge/tovi-bridge'
import { sendEvent } from '../core/fan-out'
import { sdk } from '../core/ports'
import { LOGIN_GIVEN_UP } from '../core/sdk-defs'
import type { Callbacks, Fail, Fields, UserRecord } from '../core/sdk-types'
import * as server from '../http/endpoints'
import { quillo, setToken } from '../http/quillo'
import type { RawCallback } from '../http/request'
import { apiErrorCode } from '../http/transport'
import { LOGIN_TYPE } from './login-types'
import { buildFormat, getOsName, getOsType } from './platform-codes'
import { failure, outcome, SUCCESS, tracked, trackedAfter, trackRequest } from './request-tracking'
import type { MobileLogin } from './screens'
import { ToviUser } from './tovi-user'

/**
 * The server's code for a login that is refused because the account is being deleted. If the player confirms the login,
 * the deletion stops.
 */
const IN_DELETION = 1307111
const GIVEN_UP = -1

/** With this `cancellation_behavior`, a login stops the deletion of the account. */
const REVIVE = 0
/** With this `cancellation_behavior`, the server refuses the login if the account is being deleted. */
const REFUSE = 1

export interface RealNameStatus extends Fields {
  is_had_auth?: boolean
  is_can_play?: boolean
  is_first_login_app?: boolean
}

export interface ChannelLoginRequest extends Callbacks<UserRecord> {
  platform: string
  body: Fields
  action?: string
}

interface ReplyWith<T> {
  code: number
  msg: string
  data?: T | null
}

const LOGIN_RESULT = 'tovi_receive_ms_login_result'

const reportLogin = (type: string, more: Fields = {}): void =>
  sendEvent('tovi_send_ms_login_request', { tovi_login_type: type, tovi_request_version: 'v1', ...more })

/** The requests of the account service, with their reports to the analytics. */
export class AccountRequests {
  readonly webOrder = server.webOrder
  readonly webPay = server.webPay
  readonly miniPayment = server.miniPayment
  readonly appPay = server.appPay
  readonly aggPay = server.aggPay
  readonly getPaymentUsable = server.getPaymentUsable
  readonly userBindMobile = server.userBindMobile
  readonly verifyMobile = server.verifyMobile

  private distinctId?: string
  private behavior = REFUSE
  /**
   * Whether the player has just deleted his account. If so, all renewals of the login fail, because a renewal would
   * stop the deletion.
   */
  private isDeleted = false
  /** The number of the present attempt to log in. `forThisLogin` uses it to ignore callbacks of earlier attempts. */
  private login = 0

  /** The analytics' id of the player, which is sent with every login. */
  setDistinctId(id: string): void {
    this.distinctId = id
  }

  /** Wraps a callback of the present attempt to log in. The callback is ignored once this attempt has ended. */
  forThisLogin<Args extends unknown[]>(run: (...args: Args) => void): (...args: Args) => void {
    const own = this.login
    return (...args) => {
      if (own === this.login) run(...args)
    }
  }

  protected nextLogin(): void {
    this.login++
    this.behavior = REFUSE
    this.isDeleted = false
  }

  getDeviceId(request: { body: object }, onReply: (reply: ReplyWith<{ device_id?: string }>) => void): void {
    server.getDeviceId(request, onReply)
  }

  getUserBindMobile(onReply: RawCallback): void {
    server.getUserBindMobile({}, onReply)
  }

  cancellation({ success, fail }: Callbacks): void {
    const deleted = this.forThisLogin(() => {
      this.isDeleted = true
    })
    server.cancellation({
      success(data) {
        deleted()
        success(data)
      },
      fail,
    })
  }

  sendMobileSMS(request: { phone_num: string }, onReply: RawCallback): void {
    sendEvent('tovi_send_sms')
    const report = trackRequest('sendMobileSMS', 'tovi_receive_ms_send_sms_result')
    server.sendMobileSMS(request, (reply) => {
      onReply(reply)
      report(outcome(reply))
    })
  }

  mobileLogin(phone: string, code: string, callbacks: Callbacks<MobileLogin>): void {
    server.mobileLogin({
      action: 'login',
      body: {
        phone_num: phone,
        sms_code: code,
        os_type: getOsType(),
        client_type: '2',
        version: 'v2',
        download_channel: sdk.core.config.channel ?? '',
        ...this.origin,
      },
      cancellation_behavior: this.behavior,
      ...this.unlessInDeletion(callbacks, () => this.mobileLogin(phone, code, callbacks)),
    })
  }

  /** Logs in with one of the accounts that a login by phone has returned. */
  mobileChoiceLogin(phone: string, deviceToken: string, userId: number, callbacks: Callbacks<UserRecord>): void {
    reportLogin(LOGIN_TYPE.phone)
    server.mobileUserChoiceLogin({
      userid: String(userId),
      body: {
        phone_num: phone,
        device_token: deviceToken,
        os_type: getOsType(),
        download_channel: sdk.core.config.channel ?? '',
        ...this.origin,
      },
      cancellation_behavior: this.behavior,
      ...this.unlessInDeletion(tracked('mobileChoiceLogin', LOGIN_RESULT, callbacks), () =>
        this.mobileChoiceLogin(phone, deviceToken, userId, callbacks),
      ),
    })
  }

  /**
   * Logs in with the answer of a channel's SDK. If the account is being deleted and the player decides to keep it,
   * `retry` begins the login again.
   */
  appLogin(request: ChannelLoginRequest, retry = () => this.appLogin(request)): void {
    const { platform, body, action } = request
    reportLogin(LOGIN_TYPE.channel, { tovi_third_platform_name: platform })
    server.appLogin({
      platform,
      action,
      body: { ...body, ...this.origin },
      cancellation_behavior: this.behavior,
      ...this.unlessInDeletion(tracked('appLogin', LOGIN_RESULT, request), retry),
    })
  }

  /** Logs in with the token by which the carrier has verified the phone number. */
  jiguangLogin(token: string, callbacks: Callbacks<MobileLogin>): void {
    reportLogin(LOGIN_TYPE.channel, { tovi_third_platform_name: '极光' })
    server.appLogin({
      platform: 'mobile/jiguang',
      action: 'login',
      body: {
        token,
        os_type_str: getOsName(),
        download_channel: sdk.core.config.channel ?? '',
        ...this.origin,
      },
      cancellation_behavior: this.behavior,
      ...this.unlessInDeletion(tracked('jiguangLogin', LOGIN_RESULT, callbacks), () =>
        this.jiguangLogin(token, callbacks),
      ),
    })
  }

  /** `password` is a digest of what the player has typed. */
  accountLogin(request: { username: string; password: string } & Callbacks<UserRecord>): void {
    const { username, password } = request
    reportLogin(LOGIN_TYPE.account)
    server.accountLogin({
      body: { username, password, ...this.origin },
      cancellation_behavior: this.behavior,
      ...this.unlessInDeletion(tracked('accountLogin', LOGIN_RESULT, request), () => this.accountLogin(request)),
    })
  }

  refreshOAuthToken(
    request: { refresh_token: string },
    onReply: (reply: ReplyWith<Partial<UserRecord>>) => void,
  ): void {
    if (this.isDeleted) {
      onReply({ code: apiErrorCode.RequestFailed, msg: '账号已申请注销' })
      return
    }
    sendEvent('tovi_send_ms_refresh_token_request')
    reportLogin(LOGIN_TYPE.refresh)
    const reportRefresh = trackRequest('refreshOAuthToken', 'tovi_receive_ms_refresh_token_result')
    const reportResult = trackRequest('refreshOAuthToken', LOGIN_RESULT)
    const answer = (reply: ReplyWith<Partial<UserRecord>>) => {
      onReply(reply)
      reportRefresh(outcome(reply))
      reportResult(reply.code === 200 && reply.data ? SUCCESS : failure(reply.msg || '登录失败'))
    }
    const { fail } = this.unlessInDeletion({ success() {}, fail: (code, msg) => answer({ code, msg }) }, () =>
      this.refreshOAuthToken(request, onReply),
    )
    server.refreshOAuthToken(
      { ...request, cancellation_behavior: this.behavior },
      (reply: ReplyWith<Partial<UserRecord>>) => {
        // Restore the old token, because the HTTP layer already uses the new token. The caller decides whether to
        // accept the new token.
        setToken(ToviUser.instance.getUser(quillo.userid)?.oauth_token ?? '')
        if (reply.code === 200) {
          // Drop the data of a reply without a token. Such a reply has renewed nothing, even if it reports a success.
          const data = reply.data?.oauth_token ? reply.data : undefined
          ToviUser.instance.renewed(request.refresh_token, data)
          answer({ ...reply, data })
        } else fail(reply.code, reply.msg)
      },
    )
  }

  checkRealName(callbacks: Callbacks<RealNameStatus>): void {
    sendEvent('tovi_send_ms_check_realname_request')
    server.checkRealName(
      trackedAfter('checkRealName', 'tovi_check_real_name', callbacks, (status) => ({
        tovi_is_can_play: status.is_can_play ?? false,
        tovi_is_had_auth: status.is_had_auth ?? false,
        tovi_is_first_login_app: status.is_first_login_app ?? false,
      })),
    )
  }

  submitRealName(name: string, idNumber: string, callbacks: Callbacks): void {
    sendEvent('tovi_send_ms_realname_request')
    server.realName({
      real_name: name,
      id_num: idNumber,
      ...trackedAfter('submitRealName', 'tovi_complete_real_name', callbacks),
    })
  }

  /** Gives the payment list. With the status "0", it has only payments that are neither confirmed nor failed. */
  getOrderListInfo(request: { payment_type?: unknown; recharge_status: string } & Callbacks<Fields[]>): void {
    const { payment_type, recharge_status } = request
    const list = recharge_status === '0' ? 'get_doubtful_order_list_request' : 'get_order_list_request'
    sendEvent(`tovi_send_${list}`)
    server.getOrderListInfo({
      payment_type,
      recharge_status,
      ...tracked('getOrderListInfo', `tovi_receive_${list}`, request, ''),
    })
  }

  async checkUpdate(callbacks: Callbacks): Promise<void> {
    const appversion = await ToviBridge.getAppVersion()
    const query = {
      os: getOsName(),
      channel: sdk.core.config.channel ?? '',
      format: buildFormat(),
      osversion: host.facts.osVersion || '0.0',
      architecture: 'arm',
      appversion,
    }
    server.checkupdate({ query, ...callbacks })
  }

  private get origin(): Fields {
    return { distinct_id: this.distinctId, spm: sdk.core.config.spm ?? '' }
  }

  /**
   * Wraps the callbacks of a login. If the server refuses the login because the account is being deleted, asks the
   * player whether to stop the deletion. If he agrees, `retry` sends the login again; otherwise the login fails.
   */
  private unlessInDeletion<T>({ success, fail }: Callbacks<T>, retry: () => void): Callbacks<T> {
    const own = this.login
    const end: Fail = (code, message) => {
      // Reset `behavior`, because the player has agreed to stop the deletion of this account only. His next login may
      // be to another account that is being deleted.
      if (own === this.login) this.behavior = REFUSE
      fail(code, message)
    }
    const giveUp = () => end(GIVEN_UP, LOGIN_GIVEN_UP)
    const ask: Fail = async (code, message) => {
      const reminder = await sdk.ui.showFriendlyReminder({
        onContinueLogin: () => {
          if (own !== this.login) {
            giveUp()
            return
          }
          this.behavior = REVIVE
          retry()
        },
        onSwitchAccount: giveUp,
      })
      if (!reminder) end(code, message)
    }
    return {
      success,
      fail: (code, message) => (code === IN_DELETION && own === this.login ? ask : end)(code, message),
    }
  }
}
