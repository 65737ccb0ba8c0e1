/*
 * Streams a download to `events`: first the offset at which the data begins, then each chunk, then
 * the end, or a failure at whatever point it occurs.
 */
import { guarded } from '../base/errors'
import type { Transfer } from '../engine/transfer'

/** Fetches files piece by piece with the browser's or Node's own client. */
export const webTransfer: Transfer = (url, from, events) => {
  const abort = new AbortController()
  // Keeps quiet after a cancel, also about the error that the abort itself causes in `fetch`.
  const report = (run: () => void) => {
    if (!abort.signal.aborted) guarded('transfer', run)
  }
  const run = async () => {
    const headers: Record<string, string> = from > 0 ? { Range: `bytes=${from}-` } : {}
    const reply = await fetch(url, { headers, signal: abort.signal, cache: 'no-cache' })
    if (!reply.ok) return report(() => events.fail(`status ${reply.status}`, reply.status))
    // A server that ignores the range sends status 200 and the whole file, so the data begins at
    // 0.
    report(() => events.start(reply.status === 206 ? from : 0))
    const reader = reply.body?.getReader()
    for (let next = await reader?.read(); next && !next.done; next = await reader?.read()) {
      const piece = next.value
      report(() => events.piece(piece))
    }
    report(() => events.end())
  }
  run().catch((error) => report(() => events.fail(String(error), 0)))
  return () => abort.abort()
}
