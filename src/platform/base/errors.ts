/** Receives the errors that listeners and other callbacks throw. `where` names the callback. */
export type ErrorSink = (error: unknown, where: string) => void

let sink: ErrorSink = (error, where) => console.error(`[${where}]`, error)

export function useErrorSink(next: ErrorSink): void {
  sink = next
}

export function reportError(error: unknown, where: string): void {
  sink(error, where)
}

/** Runs a callback. If it throws, the error is reported and the caller goes on. */
export function guarded(where: string, run: () => void): void {
  try {
    run()
  } catch (error) {
    reportError(error, where)
  }
}
