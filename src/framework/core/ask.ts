import { refusalText } from '../../sdk/http/failure-text'
import type { RawCallback } from '../../sdk/http/request'
import type { Reply } from '../../sdk/http/transport'
import { M_ERR_NONE } from './define'
import { logger } from './logger'

/**
 * What the operator's server answers with, for a request that grants nothing. Whatever else has come of it is thrown
 * as words for the player.
 */
export async function ask<T>(send: (hear: RawCallback) => unknown, { needsData = false } = {}): Promise<T> {
  const reply = await new Promise<Reply>((resolve) => send(resolve))
  const { code, msg, data } = reply
  if (code === M_ERR_NONE && (data != null || !needsData)) return data as T
  const words = refusalText(reply)
  if (words !== msg) logger.warn('[App-Http] 没有应答', code, msg)
  throw words
}
