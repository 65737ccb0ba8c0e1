import { installMemoryHost } from '../../platform/host/memory'
import type { HttpRequest } from '../../platform/io/http'
import { setStage, setTokenExpireTime } from '../../sdk/http/quillo'

/**
 * Replaces browser and network by a host in memory, with a server of the operator. The keys of `answers` are the
 * requests that the server answers, as "METHOD /path". The server refuses all other requests.
 */
export async function apiWorld(answers: Record<string, (request: HttpRequest) => object>) {
  const host = await installMemoryHost()
  setStage('prod')
  setTokenExpireTime(Number.POSITIVE_INFINITY)
  /** The requests so far, in order, as "METHOD /path". */
  const asked: string[] = []
  host.network.serve('https://localhost', (request) => {
    const call = `${request.method} ${new URL(request.url).pathname}`
    asked.push(call)
    return { body: { code: 200, msg: '', ...(answers[call]?.(request) ?? { code: 1, msg: '不行' }) } }
  })
  /** Waits until the answer has arrived. Gives the result of `work`, or the text with which it was rejected. */
  const settle = async <T>(work: Promise<T>): Promise<T | string> => {
    const result = work.catch((reason: string) => reason)
    await host.clock.run(10)
    return result
  }
  return { ...host, asked, settle }
}
