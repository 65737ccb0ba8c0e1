import { quillo, type Reply } from '../../sdk/http'
import { type Ending, endingOf } from '../../sdk/http/ending'
import type { RawCallback } from '../../sdk/http/request'
import { logger } from '../core/logger'

/** The claims that wait for an answer, and those whose last ending was unknown. Both sets contain `player:key`. */
const underWay = new Set<string>()
const unsettled = new Set<string>()

const cannotSay = () => Promise.reject(new Error('nobody can say'))

/**
 * Requests a reward. While it waits for the answer, the same claim isn't sent again.
 * A lost answer doesn't mean that the reward was refused, and a refusal after a lost answer may mean that the first
 * request was carried out. In both cases `look` asks the server whether the player has the reward. It gives what the
 * lost answer would have contained, or null if he hasn't got the reward, and rejects if it can't find out.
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
  // The claim counts as settled. So if the server refuses once more, the player is told the server's words, even where
  // `look` always fails: he may have mistyped a code.
  else unsettled.delete(id)
  if (held) return { end: 'granted', data: held }
  return held === undefined ? { end: 'unknown' } : ending
}

/**
 * The data of a granted claim. Throws the server's text if the claim was refused, and the `Ending` if that is unknown.
 */
export function granted<T>(ending: Ending): T {
  if (ending.end === 'granted') return ending.data as T
  throw ending.end === 'refused' ? ending.msg : ending
}
