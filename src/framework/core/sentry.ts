interface CrashHub {
  captureEvent(event: unknown): void
  captureMessage(message: string, level?: string): void
  captureException(error: unknown): void
}

/** The crash reporter's entrance, where the host has installed one. */
const hub = () => (globalThis as { crashHub?: CrashHub }).crashHub

export const sentry: CrashHub = {
  captureEvent: (event) => hub()?.captureEvent(event),
  captureMessage: (message, level) => hub()?.captureMessage(message, level),
  captureException: (error) => hub()?.captureException(error),
}
