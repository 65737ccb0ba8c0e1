import { TRANSPORT_FAILURES } from './failure-text'
import type { Reply } from './transport'

/**
 * How a request to change something on the server has ended. `unknown`: the server may or may not have made the change.
 * To find out, load the server's data again.
 */
export type Ending<T = unknown> =
  { end: 'granted'; data: T } | { end: 'refused'; code: number; msg: string } | { end: 'unknown' }

const SUCCESS = 200

/**
 * The server's message about a request that it has already received. After a lost connection, a browser repeats a
 * request by itself, so the server may have carried out the first request.
 */
const REPETITION = /重复的?(请求|提交)|请求重复/

/** Whether the server failed while it handled the request. The server may have made the change before the failure. */
const isServerFailure = (code: number): boolean => code >= 500 && code < 600

export function endingOf({ code, msg, data }: Reply): Ending {
  if (code === SUCCESS) return { end: 'granted', data }
  if (TRANSPORT_FAILURES.includes(code) || isServerFailure(code) || REPETITION.test(msg)) return { end: 'unknown' }
  return { end: 'refused', code, msg }
}

/** Whether the server has refused the request's signature, as it does after the operator has changed the secret. */
export const refusesSignature = ({ msg }: Reply): boolean => /签名/.test(msg)

/**
 * Whether a request may have failed because the operator has moved the API to another address or changed the secret.
 * The app loads the address and the secret only when it starts, so it must restart to get the new ones.
 */
export const mayHaveMoved = (reply: Reply): boolean =>
  TRANSPORT_FAILURES.includes(reply.code) || refusesSignature(reply)

const BUSY = 429

/** A server's message about a request that was signed with a wrong time. */
const WRONG_TIME = /请求已过期|设备时间|时间戳/

/** Whether a failed renewal of the token ends the login. If not, a later renewal may succeed. */
export const endsLogin = (reply: Reply): boolean =>
  endingOf(reply).end !== 'unknown' && !mayHaveMoved(reply) && reply.code !== BUSY && !WRONG_TIME.test(reply.msg)
