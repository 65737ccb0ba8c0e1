import { clock } from '../../platform/base/clock'

/** After a dozen failed connections a browser holds each new one back for up to 5 s. It forgets them in four minutes. */
const MEMORY = 240000
const DOZEN = 12

/** When connections have failed, of all lines together, as the browser counts them. */
let failures: number[] = []
let silentSince = 0

export function lineFailed(): void {
  const now = clock.now()
  failures = [...failures.filter((time) => now - time < MEMORY), now]
}

/** A line has opened, or the device has found a network. */
export const endSilence = (): void => {
  silentSince = clock.now()
}

/** Whether a new connection may be held back, and needs more time. */
export const areLinesHeldBack = (): boolean => failures.filter((time) => clock.now() - time < MEMORY).length >= DOZEN

/** Connections that have failed since any has opened. */
export const failedInARow = (): number => failures.filter((time) => time > silentSince).length
