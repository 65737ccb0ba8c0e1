/** Where failures of callbacks end up that nobody else could catch: listeners, timers, frames. */
export type ErrorSink = (error: unknown, where: string) => void

let sink: ErrorSink = (error, where) => console.error(`[${where}]`, error)

export function useErrorSink(next: ErrorSink): void {
  sink = next
}

export function reportError(error: unknown, where: string): void {
  sink(error, where)
}

/** Runs a callback that must not stop its caller, whatever it does. */
export function guarded(where: string, run: () => void): void {
  try {
    run()
  } catch (error) {
    reportError(error, where)
  }
}
