import { ON_THE_WAY } from './failure-text'
import type { Reply } from './transport'

/** How a request has ended that was to change something. Of an unknown end only what the server holds can tell. */
export type Ending<T = unknown> =
  { end: 'granted'; data: T } | { end: 'refused'; code: number; msg: string } | { end: 'unknown' }

const SUCCESS = 200

/**
 * A browser that loses its line sends a request once more by itself. A server that refuses the second one for that may
 * have carried out the first.
 */
const IS_REPEATED = /重复的?(请求|提交)|请求重复/

/** A server that failed over a request may have carried it out before. */
const isServerFailure = (code: number): boolean => code >= 500 && code < 600

export function endingOf({ code, msg, data }: Reply): Ending {
  if (code === SUCCESS) return { end: 'granted', data }
  if (ON_THE_WAY.includes(code) || isServerFailure(code) || IS_REPEATED.test(msg)) return { end: 'unknown' }
  return { end: 'refused', code, msg }
}

/** Whether the operator may have moved the API or changed its secret, which only a new start finds. */
export const mayHaveMoved = ({ code, msg }: Reply): boolean => ON_THE_WAY.includes(code) || /签名/.test(msg)

const BUSY = 429

/** The request was signed at a time that isn't the server's. */
const IS_CLOCK_WRONG = /请求已过期|设备时间|时间戳/

/** Whether an answer to a renewal that brings no token ends the login. After any other a later renewal may succeed. */
export const endsLogin = (reply: Reply): boolean =>
  endingOf(reply).end !== 'unknown' && !mayHaveMoved(reply) && reply.code !== BUSY && !IS_CLOCK_WRONG.test(reply.msg)
