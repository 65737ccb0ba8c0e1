import { quillo, type Reply } from '../../sdk/http'
import { UNCERTAIN_TEXT } from '../../sdk/http/failure-text'
import type { RawCallback } from '../../sdk/http/request'
import { M_ERR_NONE } from '../core/define'
import { logger } from '../core/logger'
import { isUncertain } from './mall-order'

/** The code of a claim of which nobody can say how it has ended. */
export const UNKNOWN_END = -1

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
): Promise<Reply> {
  const player = quillo.userid
  const id = `${player}:${key}`
  const unknown = { code: UNKNOWN_END, msg: UNCERTAIN_TEXT }
  if (underWay.has(id)) return unknown
  underWay.add(id)
  const reply = await new Promise<Reply>((resolve) => send(resolve))
  const isLost = isUncertain(reply)
  let held: object | null | undefined = null
  if (isLost || (unsettled.has(id) && reply.code !== M_ERR_NONE)) {
    logger.warn('[App-Claim] 领取结果未知', key, reply.code, reply.msg)
    held = player === quillo.userid ? await look().catch(() => undefined) : undefined
  }
  underWay.delete(id)
  if (isLost && !held) unsettled.add(id)
  // A second refusal is told in the server's words, also where nobody can look: a code may be mistyped.
  else unsettled.delete(id)
  if (held) return { code: M_ERR_NONE, msg: '', data: held }
  return isLost || held === undefined ? unknown : reply
}
