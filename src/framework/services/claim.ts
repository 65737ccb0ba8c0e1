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
 * Requests a reward. While the request waits for its answer, the same claim isn't sent again. If the answer is lost, or
 * if the server refuses a claim whose last answer was lost, the player may have the reward all the same. `look` then
 * asks the server. It gives what the lost answer would have contained, or null if the player hasn't got the reward, and
 * rejects if it can't find out.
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
  // Any answer settles the claim, even if `look` has failed. So if the server refuses the next request too, the player
  // is told the server's reason, for example that he has mistyped a code.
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
