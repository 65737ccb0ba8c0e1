import { installMemoryHost } from '../../platform/host/memory'
import type { HttpRequest } from '../../platform/io/http'
import { setStage, setTokenExpireTime } from '../../sdk/http/quillo'

/** A host in memory whose operator's server answers by "METHOD /path"; anything else it refuses. */
export async function apiWorld(answers: Record<string, (request: HttpRequest) => object>) {
  const host = await installMemoryHost()
  setStage('prod')
  setTokenExpireTime(Number.POSITIVE_INFINITY)
  /** What was asked, in order. */
  const asked: string[] = []
  host.network.serve('https://localhost', (request) => {
    const call = `${request.method} ${new URL(request.url).pathname}`
    asked.push(call)
    return { body: { code: 200, msg: '', ...(answers[call]?.(request) ?? { code: 1, msg: '不行' }) } }
  })
  /** Lets the answer arrive. */
  const settle = async <T>(work: Promise<T>): Promise<T | string> => {
    const result = work.catch((reason: string) => reason)
    await host.clock.run(10)
    return result
  }
  return { ...host, asked, settle }
}
