import { clock } from '../../platform/base/clock'

/** By so many milliseconds the lobby's clock is ahead of ours; null until it has told its time. */
let ahead: number | null = null

/** `serverNow` in whole seconds, which a timer keeps up. Read it anew each time. */
export let serverTime = Math.floor(clock.date() / 1000)

/** What the servers go by, in milliseconds: for all that they sign, sell, lend or end. The device's date until told. */
export function serverNow(): number {
  const now = ahead === null ? clock.date() : clock.now() + ahead
  // So that who reads both finds the same day.
  serverTime = Math.floor(now / 1000)
  return now
}

export function setServerTime(seconds: number): void {
  ahead = seconds * 1000 - clock.now()
  serverNow()
}

/** Our clock has leapt: the device has slept or was set, and only the lobby knows which. */
export function doubtServerTime(): void {
  ahead = null
}
