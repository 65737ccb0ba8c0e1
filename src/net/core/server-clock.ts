import { clock } from '../../platform/base/clock'

/** Milliseconds by which the lobby's clock is ahead of ours; null until the lobby has told its time. */
let ahead: number | null = null

/** The servers' time in whole seconds. Don't keep a copy of `serverTime`, because it changes every second. */
export let serverTime = Math.floor(clock.date() / 1000)

/**
 * The servers' time in milliseconds. The servers check signatures and begin days by this time. Until the lobby has told
 * its time, this function returns the device's time.
 */
export function serverNow(): number {
  const now = ahead === null ? clock.date() : clock.now() + ahead
  // Update `serverTime` too, so that code that reads it and code that calls `serverNow` agree on what day it is.
  serverTime = Math.floor(now / 1000)
  return now
}

export function setServerTime(seconds: number): void {
  ahead = seconds * 1000 - clock.now()
  serverNow()
}

/** Forgets the lobby's time. Called when our clock has leapt, because the device has slept or its date was set. */
export function doubtServerTime(): void {
  ahead = null
}
