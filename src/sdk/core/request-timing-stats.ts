/*
 * Sums up request durations by API name and sends them as one analytics event per interval. Calls
 * to record fill the map at any time, while start and stop control only the timer that triggers
 * report. Each report empties the map, so its figures cover just the time since the previous one.
 */
import { clock, type TimerId } from '../../platform/base/clock'
import { quillo } from '../http/quillo'
import { sendEvent } from './fan-out'
import { sdk } from './ports'

interface Timing {
  times: number
  totalTime: number
  minTime: number
  maxTime: number
}

const REPORT_INTERVAL = 30000

/**
 * toFixed gives text, so Number turns it back: 0.50000001 becomes 0.5, not "0.500".
 */
const threeDecimals = (seconds: number): number => Number(seconds.toFixed(3))

/** The time since `start` as the analytics want it: seconds with three decimals. */
export const secondsSince = (start: number): number => threeDecimals((clock.now() - start) / 1000)

/** Collects how long the account requests take and reports them every half minute. */
export class RequestTimingStats {
  static readonly instance = new RequestTimingStats()

  private stats = new Map<string, Timing>()
  /**
   * 0 means that no timer is running, which is how start avoids arming a second one.
   */
  private timer: TimerId = 0

  start(): void {
    if (!this.timer) this.arm()
  }

  /**
   * Durations already recorded stay in the map and go out with the first report after a restart.
   */
  stop(): void {
    clock.clearTimeout(this.timer)
    this.timer = 0
  }

  record(apiName: string, seconds: number): void {
    // A first duration serves as its own minimum and maximum. For 0.2, 0.4 and 0.9 the entry ends
    // with 3 times, a total of 1.5, and the limits 0.2 and 0.9.
    const { times, totalTime, minTime, maxTime } = this.stats.get(apiName) ?? {
      times: 0,
      totalTime: 0,
      minTime: seconds,
      maxTime: seconds,
    }
    this.stats.set(apiName, {
      times: times + 1,
      totalTime: totalTime + seconds,
      minTime: Math.min(minTime, seconds),
      maxTime: Math.max(maxTime, seconds),
    })
  }

  report(): void {
    if (this.stats.size === 0) return
    const rows = [...this.stats].map(([name, { times, totalTime, minTime, maxTime }]) => ({
      tovi_request_type_name: name,
      tovi_request_api: name,
      tovi_request_times: times,
      tovi_request_avg_time_consuming: threeDecimals(totalTime / times),
      tovi_request_min_time_consuming: threeDecimals(minTime),
      tovi_request_max_time_consuming: threeDecimals(maxTime),
    }))
    this.stats.clear()
    const { mshost = quillo.domain, stage } = sdk.core.config
    sendEvent('tovi_statistics_request_time_consuming', {
      tovi_request_host: stage === 'prod' ? mshost : `${stage}-${mshost}`,
      tovi_request_detail: rows,
    })
  }

  private arm(): void {
    this.timer = clock.setTimeout(() => {
      // Armed before reporting, so an error in report can't end the series.
      this.arm()
      this.report()
    }, REPORT_INTERVAL)
  }
}
