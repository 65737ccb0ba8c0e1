import { serverNow } from '../../net/core/server-clock'
import { clock } from '../../platform/base/clock'
import { guarded } from '../../platform/base/errors'
import { random } from '../../platform/base/random'
import { endingOf } from './ending'
import { quillo } from './quillo'
import { HeadersSign, hasHeader, setHeader } from './sign'
import { apiErrorCode, PlatformHttpRequest, type Reply, type RequestRecord } from './transport'
import { withoutNulls } from './without-nulls'

/** The code of a reply that refuses the token. */
const TOKEN_REFUSED = 80510

/** Milliseconds from the failure of a request that only reads until it is sent again. */
const PAUSE = 300
/** The time-out of a request that is sent again, in milliseconds. */
const SECOND_TIMEOUT = 3000

export type Method = 'get' | 'post' | 'put' | 'delete'

/**
 * The callbacks are declared as methods and not as properties, so that a caller can declare the type of the `data` that
 * he expects.
 */
export interface ReplyCallbacks {
  success?(data: unknown): void
  fail?(code: number, msg: string): void
  complete?(): void
}

/** Receives the whole reply, whether the request has succeeded or failed. */
export type RawCallback = { hear(reply: Reply): void }['hear']

export interface SignOptions {
  action?: string
  version?: string
  businessHeaders?: string[]
  /** The values of `businessHeaders`, in the same order. */
  businessHeadersValues?: string[]
  businessAppid?: string
  userid?: string
  token?: string
  stage?: string
  deviceid?: string
}

/**
 * Adds the headers that every request carries, and the request's signature. If `signOptions` is a text, this text is
 * the value of the header "action".
 */
export function sign(request: RequestRecord, signOptions: SignOptions | string = {}): void {
  const options = typeof signOptions === 'string' ? { action: signOptions } : signOptions
  request.headers ??= []
  const { headers } = request
  const put = (name: string, value: string | undefined) => {
    if (value != null) setHeader(headers, name, String(value))
  }
  // Gives the value that `quillo` has for a header, unless the endpoint has set that header itself.
  const stored = (name: string, value: string) => (value && !hasHeader(headers, name) ? value : undefined)
  const names = options.businessHeaders ?? []

  put('action', options.action || undefined)
  put('x-qz-version', options.version || 'v3.1')
  if (names.length > 0) put('x-qz-business-headers', names.join(','))
  put('x-qz-appid', quillo.appid)
  put('x-qz-business-appid', options.businessAppid)
  put('x-qz-userid', options.userid ?? stored('x-qz-userid', quillo.userid))
  put('x-qz-token', options.token ?? stored('x-qz-token', quillo.token))
  put('x-qz-timestamp', String(serverNow()))
  put('x-qz-nonce', random().toFixed(16).slice(2))
  options.businessHeadersValues?.forEach((value, index) => {
    if (names[index]) put(names[index], value)
  })
  // Add these headers after the signing, because the signature doesn't cover them.
  const signature = new HeadersSign(request, quillo.appSecret).sign().toUpperCase()
  put('x-qz-stage', options.stage ?? (quillo.stage || undefined))
  put('x-qz-sign', signature)
  put('x-qz-deviceid', options.deviceid ?? (quillo.deviceid || undefined))
}

type Fields = Record<string, unknown>

const present = (fields: object): Fields =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value != null))

/**
 * Characters that are escaped in the query before the request is signed. "&" and "#" would end a value or the query.
 * The network layer would change the other characters after the signing, and the signature would be wrong.
 */
const UNSAFE_IN_QUERY = /[\s"#&'<>]|[^\x21-\x7e]/gu

/** The addresses of requests that need no valid token. */
const WITHOUT_TOKEN = /device|login|refresh_token|autoupdate/i

/** One request to the operator's API. Chained calls fill it, and `request` sends it. */
export class QuilloRequest {
  /**
   * Whether the token has expired or been refused since its last renewal. Setting this field doesn't start a renewal.
   */
  static TokenFetching = false
  /** The number of requests that only read and haven't been answered yet. */
  static readsUnderWay = 0

  private readonly record: RequestRecord & { headers: string[] } = { url: '', method: 'get', headers: [] }
  private isReading = false

  private constructor(private readonly name: string) {}

  static create(name: string): QuilloRequest {
    return new QuilloRequest(name)
  }

  /**
   * `url` begins with "https://{host}/". The stage decides which host replaces "{host}", and whether "https:" becomes
   * "http:".
   */
  path(url: string, method: Method = 'get'): this {
    const { stage, domain } = quillo
    const host = stage === 'prod' || stage === 'prev' ? domain : `${stage}-${domain}`
    this.record.url = (stage === 'prod' ? url : url.replace(/^https:/, 'http:')).replace('{host}', () => host)
    this.record.method = method
    return this
  }

  variable(map: object = {}): this {
    for (const [name, value] of Object.entries(map))
      this.record.url = this.record.url.replace(`{${name}}`, () => String(value))
    return this
  }

  query(map: object = {}): this {
    const text = Object.entries(present(map))
      .map(([name, value]) => `${name}=${String(value).replace(UNSAFE_IN_QUERY, escapeText)}`)
      .join('&')
    if (text) this.record.url += `?${text}`
    return this
  }

  body(object?: object): this {
    if (object) this.record.data = Array.isArray(object) ? object : present(object)
    return this
  }

  /** Sets headers. The arguments are a name, its value, the next name and so on. They may also be given in lists. */
  header(...pairs: (string | string[])[]): this {
    const list = pairs.flat()
    for (let index = 0; index < list.length; index += 2)
      setHeader(this.record.headers, list[index]!, list[index + 1] ?? '')
    return this
  }

  action(name?: string): this {
    return name ? this.header('action', name) : this
  }

  version(version?: string): this {
    return version ? this.header('version', version) : this
  }

  timeout(ms: number): this {
    this.record.timeout = ms
    return this
  }

  /** Says whether the request changes nothing on the server. If such a request fails, it is sent once more. */
  onlyReads(isReading = true): this {
    this.isReading = isReading
    return this
  }

  fetchToken(): this {
    QuilloRequest.TokenFetching = true
    return this
  }

  request(callbacks: ReplyCallbacks = {}, rawCallback?: RawCallback, signOptions?: SignOptions | string): this {
    const { record } = this
    if (quillo.tokenExpireTime <= serverNow() && !WITHOUT_TOKEN.test(record.url)) {
      const expired = { code: apiErrorCode.UserTokenExpired, msg: '用户凭证过期', data: null }
      this.fetchToken()
      clock.setTimeout(() => {
        guarded(this.name, () => rawCallback?.(expired))
        callbacks.fail?.(expired.code, expired.msg)
      }, 0)
      return this
    }
    record.timeout ??= quillo.requestTimeout
    const { userid, token, renewToken } = quillo
    const isSameLogin = () => quillo.userid === userid && quillo.renewToken === renewToken
    const answer = (reply: Reply) => {
      if (this.isReading) QuilloRequest.readsUnderWay--
      this.answer(reply, callbacks, rawCallback)
    }
    if (this.isReading) QuilloRequest.readsUnderWay++
    const send = (hear: (reply: Reply) => void) =>
      this.send(signOptions, (reply) => {
        if (!this.isReading || endingOf(reply).end !== 'unknown') return hear(reply)
        clock.setTimeout(() => {
          if (isSameLogin()) this.timeout(SECOND_TIMEOUT).send(signOptions, hear)
          else hear(reply)
        }, PAUSE)
      })
    send((reply) => {
      // Even a request that changes something is repeated if the server has refused the token, because the server
      // hasn't carried it out. After any other failure it may have.
      if (reply.code !== TOKEN_REFUSED || WITHOUT_TOKEN.test(record.url) || !renewToken || !isSameLogin())
        return answer(reply)
      const renewal = quillo.token === token ? renewToken() : Promise.resolve(true)
      renewal.then((isRenewed) => (isRenewed && isSameLogin() ? send(answer) : answer(reply)))
    })
    return this
  }

  /**
   * Signs and sends a copy of the request. The request itself stays unsigned, so that it can be sent again with a new
   * token and a new signature.
   */
  private send(signOptions: SignOptions | string | undefined, hear: (reply: Reply) => void): void {
    const record = { ...this.record, headers: [...this.record.headers] }
    sign(record, signOptions)
    if (!hasHeader(record.headers, 'Content-Type')) setHeader(record.headers, 'Content-Type', 'application/json')
    new PlatformHttpRequest().request(record, (result) => {
      const reply = typeof result === 'string' ? this.read(result) : result
      quillo.onReply?.(reply)
      hear(reply)
    })
  }

  // Each callback is called, even if an earlier callback throws.
  private answer(reply: Reply, callbacks: ReplyCallbacks, rawCallback?: RawCallback): void {
    const { code, msg, data } = reply
    if (rawCallback) guarded(this.name, () => rawCallback(reply))
    else console.debug(`[quillo] ${this.name}`, JSON.stringify(reply, withoutSecrets))
    guarded(this.name, () => {
      if (code === 200 && data != null) return callbacks.success?.(data)
      if (code === TOKEN_REFUSED) this.fetchToken()
      callbacks.fail?.(code, msg)
    })
    guarded(this.name, () => callbacks.complete?.())
  }

  /**
   * Reads a reply of the API. A gateway that fails sends a web page or JSON without a code, which counts as a failed
   * request.
   */
  private read(text: string): Reply {
    try {
      const reply = withoutNulls(JSON.parse(text))
      if (typeof reply?.code === 'number') return { msg: '', ...reply }
    } catch {
      console.warn(`[quillo] ${this.name}: the reply is not JSON`)
    }
    return { code: apiErrorCode.RequestFailed, msg: 'request failed' }
  }
}

const escapeText = (text: string): string => (text === "'" ? '%27' : encodeURIComponent(text))

/**
 * Replaces the values of secret fields by "***" for the log, such as tokens, web addresses, phone numbers and order
 * numbers.
 */
const withoutSecrets = (name: string, value: unknown) =>
  /token|url|html|prepay|phone|id_num|order_no|order_id/i.test(name) ? '***' : value
