import { quillo, type Reply } from '../../sdk/http'
import { type Ending, endingOf } from '../../sdk/http/ending'
import type { RawCallback } from '../../sdk/http/request'
import { logger } from '../core/logger'

/** The claims that wait for an answer, as `player:key`. */
const underWay = new Set<string>()
/** The claims whose last answer was lost, so that nobody knows whether they were granted, as `player:key`. */
const unsettled = new Set<string>()

const cannotSay = () => Promise.reject(new Error('nobody can say'))

/**
 * Requests a reward. Only one request for the same `key` runs at a time. If the answer is lost, `look` must find out
 * whether the player has got the reward:
 * - If he has, `look` gives the data that the answer would have contained.
 * - If he hasn't, `look` gives null.
 * - If nobody knows, `look` rejects.
 *
 * `look` is also called if the server refuses a reward after an earlier answer about the same reward was lost, because
 * the server may have granted the earlier request.
 */
export async function claim(
  key: string,
  send: (hear: RawCallback) => unknown,
  look: () => Promise<object | null> = cannotSay,
): Promise<Ending> {
  const player = quillo.userid
  const id = `${player}:${key}`
  if (underWay.has(id)) return { end: 'unknown' }
  underWay.add(id)
  const reply = await new Promise<Reply>((resolve) => send(resolve))
  const ending = endingOf(reply)
  const isLost = ending.end === 'unknown'
  let held: object | null | undefined = null
  if (isLost || (unsettled.has(id) && ending.end === 'refused')) {
    logger.warn('[App-Claim] 领取结果未知', key, reply.code, reply.msg)
    held = player === quillo.userid ? await look().catch(() => undefined) : undefined
  }
  underWay.delete(id)
  if (isLost && !held) unsettled.add(id)
  // The server has answered, so forget that an earlier answer was lost, even if `look` has failed. Otherwise each later
  // refusal would end as 'unknown', and the player would never learn its reason, for example a mistyped code.
  else unsettled.delete(id)
  if (held) return { end: 'granted', data: held }
  return held === undefined ? { end: 'unknown' } : ending
}

/**
 * Gives the data of a granted claim. Throws the server's text if the claim was refused, and the `Ending` if nobody
 * knows whether it was granted.
 */
export function granted<T>(ending: Ending): T {
  if (ending.end === 'granted') return ending.data as T
  throw ending.end === 'refused' ? ending.msg : ending
}
