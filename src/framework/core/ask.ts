import { refusalText } from '../../sdk/http/failure-text'
import type { RawCallback } from '../../sdk/http/request'
import type { Reply } from '../../sdk/http/transport'
import { M_ERR_NONE } from './define'
import { logger } from './logger'

/**
 * Sends a request to the operator's server and gives the data of the answer. When the request fails, throws a text for
 * the player. `needsData`: an answer without data counts as failed. For a request that grants a reward, use `claim`.
 */
export async function ask<T>(send: (hear: RawCallback) => unknown, { needsData = false } = {}): Promise<T> {
  const reply = await new Promise<Reply>((resolve) => send(resolve))
  const { code, msg, data } = reply
  if (code === M_ERR_NONE && (data != null || !needsData)) return data as T
  const words = refusalText(reply)
  if (words !== msg) logger.warn('[App-Http] 没有应答', code, msg)
  throw words
}
