/*
 * Turns calls with named parameters into requests to the operator's API. `open` starts a
 * `QuilloRequest` with the address and the path's variables, the chain adds query, body, action
 * and headers, and `request` comes last with the callbacks. Plain endpoints are described by a
 * `Shape` and built by `endpoint`; those with fields or headers that depend on the parameters
 * write out the chain. `onlyReads` is set by hand, because the HTTP method doesn't decide it:
 * `mallItemBatch` reads by POST, while `refreshOAuthToken` makes a change by GET. A request marked
 * so may be sent once more after a lost answer.
 */
import { quillo, setToken } from './quillo'
import { type Method, QuilloRequest, type RawCallback, type ReplyCallbacks, type SignOptions } from './request'

export enum MallItemType {
  WEALTH = 0,
  ITEM = 1,
  GIFT_PACKAGE = 2,
  MEMBERSHIP = 3,
  MONTH_CARD = 4,
  DIAMOND = 5,
  GAME_SAVING_BOX = 6,
  NEW_MONTH_CARD = 7,
  NEW_SAVING_BOX = 8,
  HAPPY_BEANS = 9,
  SUBSCRIPTION = 10,
  TELEPHONE_FEE = 11,
  CASH_ENVELOPE = 12,
  VIRTUAL_VIP = 13,
  QQ_ENVELOPE = 14,
  REAL = 15,
  GIFT_CARD = 16,
  CURRENCY = 17,
  NICHE_NUMBER = 18,
}

/** How far the delivery of a mall order is. */
export enum MallShipOrderType {
  /**
   * The numbers don't follow the progress of a delivery: `ERROR` is -1 and `NOT_SHIPPING` is 4,
   * above `REFUNDED`. Compare for equality, not by `<` or `>`.
   */
  NO_DELIVERY = 0,
  SHIPPING = 1,
  SHIPPED = 2,
  REFUNDED = 3,
  ERROR = -1,
  NOT_SHIPPING = 4,
}

export enum MiniPayPlatform {
  WECHAT = 'wechat',
  QQGAME = 'qqgame',
}

type Fields = Record<string, unknown>

/** The names in the braces of a path, such as "mailId" in "/user/mail/{mailId}". */
type Variable<Path extends string> = Path extends `${string}{${infer Name}}${infer Rest}`
  ? Name | Variable<Rest>
  : never

/** What a caller gives: the path's variables, the fields that the endpoint knows, and the callbacks. */
type Params<Path extends string, Field extends string> = { [Name in Variable<Path>]: string | number } & {
  /**
   * Values are `unknown` and optional, so the compiler reports neither a wrong type nor a field
   * left out. Only the path's variables are required.
   */
  [Name in Field]?: unknown
} & ReplyCallbacks

interface Shape<Field extends string> {
  query?: readonly Field[]
  /**
   * Without this list the request gets no body, and `fixed` is then ignored as well.
   */
  body?: readonly Field[]
  /** Body fields that are always the same. */
  fixed?: Fields
  /**
   * Goes out as the header `action`; `mailRead`, for example, sends `action: readed`.
   */
  action?: string
  /**
   * Names and values in turn in one flat list, as in `FORM`.
   */
  headers?: string[]
  /** Whether the request changes nothing on the server. */
  onlyReads?: boolean
}

const FORM = ['Content-Type', 'application/x-www-form-urlencoded']

/**
 * A name that `params` lacks still becomes a key, with the value undefined. Such keys disappear
 * later: they are neither written into the URL nor into the JSON body.
 */
const pick = (params: object, names: readonly string[]): Fields =>
  Object.fromEntries(names.map((name) => [name, (params as Fields)[name]]))

/**
 * The address is still a pattern here. The stage decides the final scheme and host when the
 * request is sent, so "https" becomes "http" outside "prod". `params` may hold more than the
 * path's variables, such as callbacks.
 */
const open = (method: Method, path: string, params: object): QuilloRequest =>
  QuilloRequest.create(path).path(`https://{host}${path}`, method).variable(params)

/**
 * Runs once for each endpoint when the module loads and returns the function that callers use.
 * `Path` and `Field` are inferred from the literals, so "/user/mail/{mailId}" makes `mailId` a
 * required parameter, and an endpoint without field lists accepts no fields.
 */
function endpoint<Path extends string, Field extends string = never>(
  method: Method,
  path: Path,
  { query, body, fixed, action, headers = [], onlyReads = false }: Shape<Field> = {},
) {
  // `fixed` is spread first, so a name that stands in both `fixed` and `body` would be
  // overwritten, even by undefined if the caller leaves it out. Keep the two sets of names apart.
  return (params: Params<Path, Field>, rawCallback?: RawCallback): QuilloRequest =>
    open(method, path, params)
      .query(query && pick(params, query))
      .body(body && { ...fixed, ...pick(params, body) })
      .action(action)
      .header(headers)
      .onlyReads(onlyReads)
      .request(params, rawCallback)
}

interface LoginParams extends ReplyCallbacks {
  body?: object
  code?: unknown
  cancellation_behavior?: number
  action?: string
}

/**
 * The order decides which value wins. `body` overrides `code`, so `{ body: { code: 'own' }, code:
 * 'c' }` sends "own", and `cancellation_behavior` overrides `body`. The test against null keeps a
 * 0, which a test for truth would drop.
 */
const loginBody = ({ body, code, cancellation_behavior }: LoginParams): Fields => ({
  code,
  ...body,
  ...(cancellation_behavior != null && { cancellation_behavior }),
})

export const accountLogin = (params: LoginParams, rawCallback?: RawCallback) =>
  open('post', '/account/app/login/username', {})
    .body(loginBody(params))
    .action(params.action)
    .request(params, rawCallback)

/** `platform` may contain a slash, as in "mobile/jiguang". */
export const appLogin = (params: LoginParams & { platform: string }, rawCallback?: RawCallback) =>
  open('put', '/account/app/login/{platform}', { platform: params.platform })
    .body(loginBody(params))
    .action(params.action)
    .request(params, rawCallback)

export const mobileLogin = (params: LoginParams, rawCallback?: RawCallback) =>
  open('post', '/account/app/login/mobile', {})
    .body(loginBody(params))
    .action(params.action)
    .request(params, rawCallback)

/**
 * The header replaces the user id from the settings. Without `userid` it is sent empty, even if
 * `quillo.userid` is "7".
 */
export const mobileUserChoiceLogin = (params: LoginParams & { userid?: string }, rawCallback?: RawCallback) =>
  open('post', '/account/app/login/mobile/user_choose', {})
    .body(loginBody(params))
    .header('x-qz-userid', params.userid ?? '')
    .request(params, rawCallback)

interface QueryParams extends ReplyCallbacks {
  query?: object
}

/**
 * Give `cancellation_behavior` as a parameter of its own, not inside `query`: `pick` writes the
 * key even when it is missing and so overrides the one in `query`.
 */
export const mobileLoginByToken = (
  params: QueryParams & { cancellation_behavior?: number },
  rawCallback?: RawCallback,
) =>
  open('get', '/account/app/login/mobile', {})
    .query({ ...params.query, ...pick(params, ['cancellation_behavior']) })
    .request(params, rawCallback)

/** Renews the token. The caller must set the new expiry by `setTokenExpireTime`. */
export const refreshOAuthToken = (
  params: ReplyCallbacks & { refresh_token: string; cancellation_behavior?: number },
  rawCallback?: RawCallback,
) =>
  open('get', '/account/mini/login/refresh_token', {})
    .query(pick(params, ['refresh_token', 'cancellation_behavior']))
    .request(params, (reply) => {
      // A failed reply may carry no data, and destructuring null would throw before `rawCallback`
      // is called.
      const { oauth_token } = (reply.data ?? {}) as { oauth_token?: string }
      // A reply without a new token leaves both the old token and `TokenFetching` as they are.
      if (reply.code === 200 && oauth_token) {
        QuilloRequest.TokenFetching = false
        setToken(oauth_token)
      }
      // Called after the token is stored, so that the callback already finds the new one in
      // `quillo`.
      rawCallback?.(reply)
    })

/**
 * Not marked as reading, so a lost answer doesn't make the app ask for a second message.
 */
export const sendMobileSMS = endpoint('post', '/account/app/login/mobile/sms', { body: ['phone_num'] })
export const pcLogin = endpoint('post', '/account/pc/login/username', {
  body: ['username', 'password', 'app_version', 'client_type'],
})
/**
 * The body becomes `{ auth_type: 2, id_num, real_name }`; callers can't set `auth_type`.
 */
export const realName = endpoint('post', '/account/safety/real_name_auth', {
  body: ['id_num', 'real_name'],
  fixed: { auth_type: 2 },
})
export const checkRealName = endpoint('get', '/afd/antiaddiction/user', { onlyReads: true })
export const cancellation = endpoint('put', '/user/cancellation')
export const getUserBindMobile = endpoint('get', '/user/phone_num', { onlyReads: true })
/**
 * Has the same path as `getUserBindMobile`. The method and the action make it a change.
 */
export const userBindMobile = endpoint('put', '/user/phone_num', { body: ['sms_code', 'phone_num'], action: 'bind' })
export const verifyMobile = endpoint('post', '/user/sms_code', {
  body: ['phone_num'],
  fixed: { type: 'bind' },
  action: 'send',
})

interface BodyParams extends ReplyCallbacks {
  body?: object
}

export const getDeviceId = (params: BodyParams, rawCallback?: RawCallback) =>
  open('put', '/account/device/info', {}).body(params.body).request(params, rawCallback)

/** Sends the device id `quillo.deviceid`, or the parameter `deviceid` as long as `quillo.deviceid` is empty. */
export const checkupdate = (params: QueryParams & { deviceid?: string }, rawCallback?: RawCallback) =>
  open('get', '/autoupdate/update', {})
    .query(params.query)
    .header('x-qz-deviceid', params.deviceid ?? '')
    .request(params, rawCallback)

export interface PayParams extends BodyParams {
  platform: string
  /**
   * Passed on by `appPay`. The functions that `payAt` makes don't hand it to the request.
   */
  action?: string
}

/**
 * Makes a payment function for one path. `platform` fills the variable and `body` is sent as
 * given. As these requests aren't marked as reading, a lost answer doesn't cause a second order.
 */
const payAt = (path: string) => (params: PayParams, rawCallback?: RawCallback) =>
  open('post', path, { platform: params.platform }).body(params.body).request(params, rawCallback)

export const appPay = (params: PayParams) =>
  open('post', '/recharge/app/pay/{platform}', { platform: params.platform })
    .body(params.body)
    .action(params.action)
    .request(params)
export const aggPay = payAt('/recharge/agg/pay/{platform}')
export const miniPayment = payAt('/recharge/mini/pay/{platform}')
export const webOrder = (params: BodyParams, rawCallback?: RawCallback) =>
  open('post', '/recharge/web/order', {}).body(params.body).action('create').request(params, rawCallback)
export const webPay = (params: QueryParams & { platform: string }, rawCallback?: RawCallback) =>
  open('get', '/recharge/web/pay/{platform}', { platform: params.platform })
    .query(params.query)
    .request(params, rawCallback)
export const getPaymentUsable = endpoint('get', '/afd/payment/usable', {
  query: ['payment_types', 'recharge_id'],
  onlyReads: true,
})
export const getMidasBalance = endpoint('get', '/recharge/mini/wechat/midas/balance', { onlyReads: true })
export const getOrderListInfo = endpoint('get', '/recharge/app/order_list', {
  query: ['payment_type', 'recharge_status'],
  onlyReads: true,
})

/**
 * Marked as reading, so a timeout or a server failure leads to one more attempt before the
 * callbacks hear of it.
 */
export const mailList = endpoint('get', '/user/mail', { query: ['mail_type', 'is_mall_mail'], onlyReads: true })
export const mailRead = endpoint('put', '/user/mail/{mailId}', { action: 'readed', headers: FORM })
export const mailAttachment = endpoint('put', '/user/mail/{mailId}/attachment', { headers: FORM })
/**
 * Unlike `mailAttachment`, this has no `mailId` in its path, so the request names no single mail.
 */
export const mailAttachmentAll = endpoint('put', '/user/mail/attachment', { headers: FORM })
/**
 * Differs from `mailList` only by method and headers in what it asks of "/user/mail"; no parameter
 * narrows the deletion.
 */
export const mailDelAll = endpoint('delete', '/user/mail', { headers: FORM })

/**
 * These values travel as headers, through `adHeaders`, not in the query or body. A missing one
 * loses its own header but stays in the list: with the id 5 and no platform,
 * "x-qz-business-headers" names both headers and only "x-qz-third-ad-id: 5" follows.
 */
interface AdParams {
  third_ad_id?: string | number
  third_ad_platform?: string | number
}

/** The headers that name the ad for which the server gives a reward. Missing values are left out. */
const adHeaders = (ad: Record<string, string | number | undefined>): string[] => [
  'x-qz-business-headers',
  Object.keys(ad).join(','),
  ...Object.entries(ad).flatMap(([name, value]) => (value == null ? [] : [name, String(value)])),
]

/**
 * Serves both as the type of the accepted parameters and as the list of what is sent, so a new
 * field is added here alone. `as const` keeps the names as literal types.
 */
const MALL_ITEM_FIELDS = [
  'aristocrat_scheme_id',
  'price_type',
  'lottery_id',
  'accept_user_id',
  'mall_inst_id',
  'inapp_spm',
  'exchange_count',
  'coupon_id',
  'fast_use_flag',
  'save_box_aristocrat_scheme_id',
  'receiver_phone_num',
  'sync_pkg_flag',
] as const

/**
 * Written out because its headers depend on `price_type`. Unless that is "advise", the ad's id and
 * platform are ignored.
 */
export const mallItem = (
  params: Params<'{mall_item_id}', (typeof MALL_ITEM_FIELDS)[number]> & AdParams,
  rawCallback?: RawCallback,
) =>
  open('post', '/mall/mall_item/{mall_item_id}', params)
    .body(pick(params, MALL_ITEM_FIELDS))
    .header(
      params.price_type === 'advise'
        ? adHeaders({ 'x-qz-third-ad-id': params.third_ad_id, 'x-qz-third-ad-platform': params.third_ad_platform })
        : [],
    )
    .request(params, rawCallback)

/**
 * A POST that changes nothing: the ids travel in the body, and the mark allows a second attempt.
 */
export const mallItemBatch = endpoint('post', '/mall/mall_item/batch', { body: ['id_list'], onlyReads: true })
export const getPurchasableTimes = endpoint('post', '/mall/mall_item/batch/basic', {
  body: ['id_list'],
  onlyReads: true,
})
export const mallSaleLog = endpoint('get', '/mall/mall_item/mall_sale_log', {
  query: ['page_index', 'page_size', 'mall_item_type', 'days', 'mall_inst_id'],
  onlyReads: true,
})
export const mallInstBatch = endpoint('get', '/mall/mall_inst/batch', {
  query: ['mall_inst_ids'],
  headers: ['content-type', 'application/x-www-form-urlencoded'],
  onlyReads: true,
})
export const getSavingBoxByIds = endpoint('post', '/mall/saving_box/batch', {
  body: ['saving_box_ids'],
  onlyReads: true,
})
/**
 * Takes no success or failure callbacks, so `rawCallback` is required as the only way to the
 * reply. It is also called if the request is held back by an expired token.
 */
export const getUserMonthCards = (rawCallback: RawCallback) =>
  open('get', '/mall/user_month_cards', {}).onlyReads().request({}, rawCallback)
export const getMonthCardAward = (
  params: ReplyCallbacks & { monthCardId: string | number },
  rawCallback?: RawCallback,
) =>
  open('put', '/mall/user_month_cards/{month_card_id}', { month_card_id: params.monthCardId }).request(
    params,
    rawCallback,
  )

/**
 * Without an ad id no ad header is sent at all, not even the list of names. An empty id or 0
 * counts as missing.
 */
export const getQuestAward = (params: Params<'{quest_id}', never> & AdParams, rawCallback?: RawCallback) =>
  open('put', '/quest/{quest_id}', params)
    .action('reward')
    .header(params.third_ad_id ? adHeaders({ 'x-qz-third-ad-id': params.third_ad_id }) : [])
    .request(params, rawCallback)

type ReliefParams = Params<'{relief_scheme_id}', 'relief_rule_id' | 'aristocrat_scheme_id'> & AdParams

/**
 * The same two fields go into the query when `requesttRelief` reads and into the body when
 * `getRelief` claims.
 */
const reliefFields = (params: ReliefParams) => pick(params, ['relief_rule_id', 'aristocrat_scheme_id'])
/**
 * The empty string keeps the header in the request when there is no ad, because `adHeaders` drops
 * only null and undefined.
 */
const reliefHeaders = (params: ReliefParams) => adHeaders({ 'x-qz-third-ad-id': params.third_ad_id ?? '' })

export const requesttRelief = (params: ReliefParams, rawCallback?: RawCallback) =>
  open('get', '/activity/relief/{relief_scheme_id}', params)
    .query(reliefFields(params))
    .header(reliefHeaders(params))
    .onlyReads()
    .request(params, rawCallback)

export const getRelief = (params: ReliefParams, rawCallback?: RawCallback) =>
  open('put', '/activity/relief/{relief_scheme_id}', params)
    .body(reliefFields(params))
    .action('relieve')
    .header(reliefHeaders(params))
    .request(params, rawCallback)

export const signinInfo = endpoint('get', '/activity/signin/{signin_class_id}', {
  query: ['signin_scheme_id'],
  onlyReads: true,
})
export const signin = endpoint('post', '/activity/signin/{signin_class_id}', { body: ['mobile', 'code', 'recall_id'] })
/**
 * Here `signin_class_id` is a body field, whereas `signinInfo` and `signin` put it into the path.
 */
export const signinAward = endpoint('put', '/activity/signin/award', {
  body: ['signin_class_id', 'signin_reward_id', 'repair_day', 'mobile', 'code'],
})
export const giftcardExchange = (
  params: ReplyCallbacks & { code: string; password?: string },
  rawCallback?: RawCallback,
) =>
  open('post', '/activity/giftcard/exchange', {})
    .body({ gift_card_code: params.code, password: params.password })
    .request(params, rawCallback)
export const referralReward = endpoint('post', '/activity/referral/reward', {
  body: ['referral_id'],
  headers: ['Content-Type', 'application/json'],
})
export const referralRewardTimes = endpoint('get', '/activity/referral/reward_times', {
  query: ['referral_ids'],
  onlyReads: true,
})

interface StorageParams extends ReplyCallbacks {
  /** The id of the user whose stored values are read or changed. If missing, this is the player himself. */
  target?: string | number
}

/**
 * Several keys are joined by commas in the path: `['a', 'b']` asks for
 * "/game/cloud/storage/user/a,b". The user id is read at the time of the call.
 */
export const loadAppUserStorage = (params: StorageParams & { keys: string | string[] }, rawCallback?: RawCallback) =>
  open('get', '/game/cloud/storage/user/{keys}', { keys: params.keys })
    .query({ target: params.target ?? quillo.userid })
    .onlyReads()
    .request(params, rawCallback)
/**
 * `value` is the whole body, not wrapped under `key`, and the target stays in the query although
 * this is a POST.
 */
export const updateAppUserStorage = (
  params: StorageParams & { key: string; value: object },
  rawCallback?: RawCallback,
) =>
  open('post', '/game/cloud/storage/user/{key}', { key: params.key })
    .query({ target: params.target ?? quillo.userid })
    .body(params.value)
    .request(params, rawCallback)

export const getRoomLog = endpoint('get', '/game/{game_id}/box/roomlogs', { query: ['timestamp'], onlyReads: true })
export const getReplayInfoByDate = endpoint('get', '/game/gamelog', { query: ['game_id', 'date'], onlyReads: true })

const REPLAY_FIELDS = ['oss_type', 'file_type', 'path', 'format', 'file_id'] as const

/**
 * The path has no variables, hence the empty string in `Params`. `signOptions` comes before
 * `rawCallback` here but after it in `request`, so the two are swapped in the call.
 */
export const getReplayDownload = (
  params: Params<'', (typeof REPLAY_FIELDS)[number]>,
  signOptions?: SignOptions | string,
  rawCallback?: RawCallback,
) =>
  open('get', '/oss/file/download/token', {})
    .query(pick(params, REPLAY_FIELDS))
    .request(params, rawCallback, signOptions)
