import type { RawCallback } from '../../sdk/http/request'
import { M_ERR_NONE } from './define'

/** The data that the operator's server answers with. Whatever else comes of it rejects with the server's words. */
export function ask<T>(send: (hear: RawCallback) => unknown, { needsData = false } = {}): Promise<T> {
  return new Promise((resolve, reject) => {
    send(({ code, msg, data }) => {
      if (code === M_ERR_NONE && (data != null || !needsData)) resolve(data as T)
      else reject(msg)
    })
  })
}
