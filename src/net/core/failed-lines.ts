import { clock } from '../../platform/base/clock'

/** Milliseconds for which a browser remembers a failed connection. */
const FAILURE_MEMORY = 240000
/** Once this many connections have failed, a browser delays each new one by up to 5 s. */
const MANY_FAILURES = 12

/** The times at which connections have failed. Like the browser, this list counts the connections to all servers. */
let failures: number[] = []
/**
 * The time at which a connection last opened or the device last found a network. `failedInARow` counts only the
 * failures after this time.
 */
let countedFrom = 0

export function lineFailed(): void {
  const now = clock.now()
  failures = [...failures.filter((time) => now - time < FAILURE_MEMORY), now]
}

/** Sets `failedInARow` back to 0. Called when a connection has opened or the device has found a network. */
export const restartFailureCount = (): void => {
  countedFrom = clock.now()
}

/** Whether the browser may be delaying new connections, so that they need a longer time-out. */
export const areNewLinesDelayed = (): boolean =>
  failures.filter((time) => clock.now() - time < FAILURE_MEMORY).length >= MANY_FAILURES

/** How many connections have failed since a connection last opened or the device last found a network. */
export const failedInARow = (): number => failures.filter((time) => time > countedFrom).length
