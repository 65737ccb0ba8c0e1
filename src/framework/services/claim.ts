import { quillo, type Reply } from '../../sdk/http'
import { type Ending, endingOf } from '../../sdk/http/ending'
import type { RawCallback } from '../../sdk/http/request'
import { logger } from '../core/logger'

/** By player and key: what still waits for its answer, and what has ended nobody knows how. */
const underWay = new Set<string>()
const unsettled = new Set<string>()

const cannotSay = () => Promise.reject(new Error('nobody can say'))

/**
 * Asks for a reward, once. A lost answer is no refusal, nor is one that comes after it: the reward may be there. So
 * `look` reads what the server holds and gives what its answer would have said; null if the player hasn't got the
 * reward. It rejects when it can't say.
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
  // A second refusal is told in the server's words, also where nobody can look: a code may be mistyped.
  else unsettled.delete(id)
  if (held) return { end: 'granted', data: held }
  return held === undefined ? { end: 'unknown' } : ending
}

/** What was granted, for who promises just that. A refusal is thrown in the server's words, an unknown end as it is. */
export function granted<T>(ending: Ending): T {
  if (ending.end === 'granted') return ending.data as T
  throw ending.end === 'refused' ? ending.msg : ending
}
