import { refusalText } from '../../sdk/http/failure-text'
import type { RawCallback } from '../../sdk/http/request'
import type { Reply } from '../../sdk/http/transport'
import { M_ERR_NONE } from './define'
import { logger } from './logger'

/** What the operator's server answers with. Whatever else has come of a request is thrown as words for the player. */
export function dataOf<T>(reply: Reply, { needsData = false } = {}): T {
  const { code, msg, data } = reply
  if (code === M_ERR_NONE && (data != null || !needsData)) return data as T
  const words = refusalText(reply)
  if (words !== msg) logger.warn('[App-Http] 没有应答', code, msg)
  throw words
}

/** The same for a request that is still to be sent. */
export const ask = async <T>(send: (hear: RawCallback) => unknown, options?: { needsData?: boolean }): Promise<T> =>
  dataOf(await new Promise<Reply>((resolve) => send(resolve)), options)
