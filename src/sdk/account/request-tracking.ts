import { clock } from '../../platform/base/clock'
import { sendEvent } from '../core/fan-out'
import { RequestTimingStats, secondsSince } from '../core/request-timing-stats'
import type { Callbacks, Fields } from '../core/sdk-types'

export const SUCCESS: Fields = { tovi_request_is_success: true }
export const failure = (reason: string): Fields => ({
  tovi_request_is_success: false,
  tovi_request_fail_reason: reason,
})

/** Turns the server's reply into fields for the analytics: whether the request succeeded, and why not. */
export const outcome = ({ code, msg }: { code: number; msg?: string }): Fields => ({
  tovi_request_is_success: code === 200,
  tovi_request_fail_reason: msg ?? '',
})

const NO_REASON = '登录失败'

/** Starts to measure a request. The returned function reports its result and its time. */
export function trackRequest(timingName: string, event: string): (result: Fields) => void {
  const start = clock.now()
  return (result) => {
    const seconds = secondsSince(start)
    RequestTimingStats.instance.record(timingName, seconds)
    sendEvent(event, { ...result, tovi_request_time_consuming: seconds })
  }
}

/** Wraps the callbacks of a request: reports the result to the analytics first, and then calls them. */
export function tracked<T>(
  timingName: string,
  event: string,
  { success, fail }: Callbacks<T>,
  noReason = NO_REASON,
): Callbacks<T> {
  const report = trackRequest(timingName, event)
  return {
    success(data) {
      report(SUCCESS)
      success(data)
    },
    fail(code, message) {
      report(failure(message || noReason))
      fail(code, message)
    },
  }
}

/**
 * Wraps the callbacks of a request: calls them first, and then reports the result to the analytics. `details` gives
 * further fields for the report of a success.
 */
export function trackedAfter<T>(
  timingName: string,
  event: string,
  { success, fail }: Callbacks<T>,
  details: (data: T) => Fields = () => ({}),
): Callbacks<T> {
  const report = trackRequest(timingName, event)
  return {
    success(data) {
      success(data)
      report({ ...SUCCESS, ...details(data) })
    },
    fail(code, message) {
      fail(code, message)
      report(failure(message || NO_REASON))
    },
  }
}
