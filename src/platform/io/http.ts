import { clock } from '../base/clock'
import { guarded } from '../base/errors'

export interface HttpRequest {
  method: 'GET' | 'HEAD' | 'POST' | 'PUT' | 'DELETE'
  url: string
  /** The headers, in the order in which they are sent. */
  headers?: [name: string, value: string][]
  body?: string
  /** Milliseconds until the request counts as timed out. */
  timeout: number
}

export type HttpOutcome =
  | { kind: 'reply'; status: number; body: Uint8Array }
  /** `progress` tells how far the request came: 0 not sent, 1 opened, 2 headers received, 3 loading, 4 done. */
  | { kind: 'error' | 'timeout'; progress: number; message: string }

/** Sends one request. Calls `done` exactly once, and not before the function has returned. */
export type HttpClient = (request: HttpRequest, done: (outcome: HttpOutcome) => void) => void

let client: HttpClient = (request, done) => {
  const abort = new AbortController()
  let progress = 1
  let open = true
  const finish = (outcome: HttpOutcome) => {
    if (!open) return
    open = false
    clock.clearTimeout(timer)
    guarded(`reply of ${request.url.replace(/\?.*/, '')}`, () => done(outcome))
  }
  const timer = clock.setTimeout(() => {
    finish({ kind: 'timeout', progress, message: 'timeout' })
    abort.abort()
  }, request.timeout)
  fetch(request.url, {
    method: request.method,
    headers: request.headers ?? [],
    body: request.body ?? null,
    signal: abort.signal,
    // Asks the server each time whether its file has changed. Otherwise settings from the browser's cache could
    // name servers that have moved since.
    cache: 'no-cache',
  })
    .then(async (reply) => {
      progress = 3
      finish({ kind: 'reply', status: reply.status, body: new Uint8Array(await reply.arrayBuffer()) })
    })
    .catch((error) => finish({ kind: 'error', progress, message: String(error) }))
}

/** Replaces the client behind `httpRequest`. Tests pass one that answers in memory. */
export function useHttp(next: HttpClient): void {
  client = next
}

export const httpRequest: HttpClient = (request, done) => client(request, done)

export const bodyText = (body: Uint8Array): string => new TextDecoder().decode(body)
