import { bodyText, type HttpRequest, httpRequest } from '../../platform/io/http'
import { queryText, type SignedRequest } from './sign'

export const apiErrorCode = { UserTokenExpired: 1000, RequestFailed: 1001, RequestError: 1002 }

export interface RequestRecord extends SignedRequest {
  /** Milliseconds; with 0, the request never times out. */
  timeout?: number
}

export interface Reply {
  code: number
  msg: string
  data?: unknown
}

/**
 * The time-out of requests that should never time out: the longest that a timer can hold, in milliseconds (25 days).
 */
const NO_TIMEOUT = 2 ** 31 - 1

const headerPairs = (list: readonly string[]): [string, string][] =>
  Array.from({ length: list.length / 2 }, (_, index) => [list[index * 2]!, list[index * 2 + 1]!])

/**
 * Sends a request without signing it. Calls `callback` once, with the text of the reply or with the failure. A request
 * without a method, such as a plain address, isn't sent, and `callback` isn't called.
 */
export class PlatformHttpRequest {
  request(requestOrUrl: RequestRecord | string, callback: (result: string | Reply) => void, context?: unknown): void {
    const record = typeof requestOrUrl === 'string' ? { url: requestOrUrl, method: '' } : requestOrUrl
    const { url, data, headers = [], timeout = 0 } = record
    if (!record.method) {
      console.error('[ERROR] xhr without method!')
      return
    }
    const request: HttpRequest = {
      method: record.method.toUpperCase() as HttpRequest['method'],
      url,
      headers: headerPairs(headers),
      timeout: timeout > 0 ? timeout : NO_TIMEOUT,
    }
    if (request.method !== 'GET') request.body = typeof data === 'string' ? data : data ? JSON.stringify(data) : ''
    else if (data) request.url += `?${queryText(data)}`

    httpRequest(request, (outcome) => {
      const answer = (result: string | Reply) => callback.call(context, result)
      if (outcome.kind === 'reply') {
        const text = bodyText(outcome.body)
        answer(text || outcome.status === 200 ? text : { code: 2, msg: `请求失败, status: ${outcome.status}` })
      } else if (outcome.kind === 'timeout') answer({ code: 4, msg: `请求超时, readyState: ${outcome.progress}` })
      else answer({ code: 3, msg: `请求错误, readyState: ${outcome.progress}` })
    })
  }
}

export { PlatformHttpRequest as creator }

/** Sends a request without signing it. */
export const request: PlatformHttpRequest['request'] = (record, callback, context) =>
  new PlatformHttpRequest().request(record, callback, context)
