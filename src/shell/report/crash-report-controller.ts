/*
 * Takes in script errors, drops repeated ones and passes the rest to the operator's service in
 * batches. An error goes from `handleError` through the check against `known` to a data event of
 * its own, then into the queue. `flush` empties the queue: at once if the last flushes leave room
 * for it, otherwise when the timer fires or a pause ends. Three failed flushes in a row start a
 * pause, in which errors are still queued. The constructor starts the timer, so the owner has to
 * call `destroy` at the end.
 */
import { define } from '../../framework/core/define'
import { Severity } from '../../framework/core/enums'
import { logger } from '../../framework/core/logger'
import { mySelf } from '../../framework/managers/my-self'
import { clock, type TimerId } from '../../platform/base/clock'
import { host } from '../../platform/host/host'
import { TOVI } from '../../sdk/core/service'
import { CrashDef, CrashErrorCode, toCrashErrorCode } from './crash-def'
import { TraceException } from './trace-exception'

export interface ScriptError {
  message?: string
  stack?: string
  location?: string
  /**
   * Goes into the data event only. It isn't part of the fingerprint, so two errors that differ
   * just in this are the same error.
   */
  errorType?: string
  /** When the error happened, in milliseconds. */
  timestamp?: number
}

/** Milliseconds in which the same error isn't reported again. */
const SILENCE = 600000
const MAX_KNOWN = 100
const MAX_QUEUED = 50

const FLUSH_INTERVAL = 30000
const RATE_WINDOW = 60000
/**
 * The most flushes within `RATE_WINDOW` after which a new error may still wait for the timer
 * instead of starting a flush itself.
 */
const MAX_FLUSHES = 10
const MIN_DISTANCE = 1000

const MAX_FAILURES = 3
const PAUSE = 60000

const CODE = toCrashErrorCode(CrashErrorCode.JSError)

/**
 * Reports script errors that nobody caught: equal errors only once in a while, and never so many at once that reporting
 * slows the app down.
 */
export class CrashReportController {
  /** The time of the last report of each error, by the error's fingerprint. Holds at most `MAX_KNOWN` errors. */
  private readonly known = new Map<string, number>()
  private queue: ScriptError[] = []
  private flushes: number[] = []
  /**
   * True while `flush` sends. An error that is handled during this time is only queued, so flushes
   * can't nest.
   */
  private isReporting = false
  private isPaused = false
  private failures = 0
  private flushTimer: TimerId = 0
  private pauseTimer: TimerId = 0

  constructor() {
    this.startFlushTimer()
  }

  /** Never throws, so that reporting an error can't cause another one. */
  handleError(error: ScriptError): void {
    try {
      this.take(error)
    } catch (failure) {
      logger.error('[CrashListener] 处理错误时异常:', failure)
    }
  }

  private take(error: ScriptError): void {
    const now = clock.now()
    const kind = fingerprint(error)
    const last = this.known.get(kind)
    if (last !== undefined && now - last <= SILENCE) {
      logger.debug('[CrashListener] 重复错误已跳过:', kind)
      return
    }
    // A map keeps the order of insertion, so the first key is the error that was added first.
    // Setting a known key again doesn't move it. Only a new error needs room, hence the check of
    // `last`.
    if (last === undefined && this.known.size >= MAX_KNOWN) this.known.delete(this.known.keys().next().value ?? '')
    // Noted before anything is sent, so an error stays silent for the whole time even if its
    // report fails.
    this.known.set(kind, now)

    // `||` also replaces an empty message. The copy leaves the caller's object as it was.
    const report = { ...error, message: error.message || 'Unknown error' }
    // Neither the pause nor the limit on flushes holds this event back.
    traceError(report)
    logger.error('[CrashListener]', report.message, report.stack ?? '')
    this.enqueue(report)
    if (this.isReporting || this.isPaused) return
    if (this.mayFlush()) this.flush()
    else logger.debug('[CrashListener] 频率限制，错误已入队')
  }

  private enqueue(report: ScriptError): void {
    if (this.queue.length >= MAX_QUEUED) {
      this.queue.shift()
      logger.warn('[CrashListener] 错误队列已满，覆盖最旧的记录')
    }
    this.queue.push(report)
  }

  private recentFlushes(): number[] {
    // A flush exactly 60000 ms ago no longer counts.
    this.flushes = this.flushes.filter((time) => clock.now() - time < RATE_WINDOW)
    return this.flushes
  }

  private mayFlush(): boolean {
    const flushes = this.recentFlushes()
    // After a flush at 5000 ms, an error at 5999 waits in the queue and one at 6000 may go out.
    // The timer and the end of a pause flush without asking here, but their flushes count as well.
    return flushes.length < MAX_FLUSHES && clock.now() - (flushes.at(-1) ?? 0) >= MIN_DISTANCE
  }

  /**
   * Contains no `await`, so everything is done when the call returns. Failures in sending are
   * caught here, which is why callers can ignore the promise.
   */
  async flush(): Promise<void> {
    if (this.isReporting || this.queue.length === 0) return
    if (this.isPaused) {
      logger.debug('[CrashListener] 熔断中，暂停上报')
      return
    }
    this.isReporting = true
    const reports = this.queue
    // The new queue takes errors that arrive during the sending. Reports of the old one aren't put
    // back: if the third of five fails, the third to the fifth are dropped.
    this.queue = []
    // Counted before the sending, so failed flushes use up the limit, too.
    this.flushes.push(clock.now())
    logger.info('[CrashListener] 开始上报错误，数量:', reports.length)
    try {
      for (const report of reports) send(report)
      // Only failures in a row count towards the pause.
      this.failures = 0
      logger.info('[CrashListener] 错误上报完成')
    } catch (error) {
      logger.error('[CrashListener] 错误上报失败:', error)
      if (++this.failures >= MAX_FAILURES) this.pause()
    } finally {
      this.isReporting = false
    }
  }

  private pause(): void {
    this.isPaused = true
    logger.warn('[CrashListener] 连续上报失败，熔断器已打开，暂停上报')
    this.pauseTimer = clock.setTimeout(() => {
      // Has to come before the `flush` below, which would otherwise return without sending.
      this.isPaused = false
      this.failures = 0
      logger.info('[CrashListener] 熔断器已关闭，恢复上报')
      this.flush()
    }, PAUSE)
  }

  startFlushTimer(): void {
    // Ends a timer that is still running, so that calling this twice doesn't leave two chains of
    // timers.
    this.stopFlushTimer()
    this.flushTimer = clock.setTimeout(() => {
      this.flush()
      this.startFlushTimer()
    }, FLUSH_INTERVAL)
  }

  stopFlushTimer(): void {
    clock.clearTimeout(this.flushTimer)
  }

  /**
   * Stops both timers. Errors that are still queued aren't sent.
   */
  destroy(): void {
    this.stopFlushTimer()
    clock.clearTimeout(this.pauseTimer)
  }

  /**
   * `reportCount` is the number of flushes in the last minute, not of errors.
   */
  getStats() {
    return {
      queueLength: this.queue.length,
      isReporting: this.isReporting,
      circuitBreakerOpen: this.isPaused,
      consecutiveFailures: this.failures,
      reportCount: this.recentFlushes().length,
    }
  }
}

/** A short key for an error. Errors with the same message from the same place have the same key. */
export function fingerprint({ message = '', stack = '', location = '' }: ScriptError): string {
  // Only the first line of the stack counts, so errors that differ further down are equal.
  const text = `${message}|${stack.split('\n', 1)[0]}|${location}`
  let hash = 0
  // `Math.imul` and `| 0` keep the hash a signed 32-bit integer. "abc||" gives 92600162, which is
  // "1j4qqq" in base 36; a negative hash gets a minus sign.
  for (let index = 0; index < text.length; index++) hash = (Math.imul(hash, 31) + text.charCodeAt(index)) | 0
  return hash.toString(36)
}

/**
 * Lets exceptions through, because `flush` counts them as failures.
 */
function send({ message, stack, location }: ScriptError): void {
  TOVI.Service.instance().sendCrashEvent({
    eventName: CrashDef.xvJSError,
    errorCode: CODE,
    level: Severity.Error,
    eventInfo: { message, stack, location },
  })
}

/**
 * Catches its own failures, so an error whose data event fails still gets into the queue.
 */
function traceError({ message = '', stack, location, errorType = 'unknown' }: ScriptError): void {
  try {
    const { os, osVersion } = host.facts
    // `JSON.stringify` leaves out fields that are undefined, here `location` and `userId`.
    const context = {
      location,
      appVersion: define.Version || 'unknown',
      platform: os || 'unknown',
      osVersion: osVersion || 'unknown',
      userId: mySelf?.UID ? String(mySelf.UID) : undefined,
      gameId: String(define.GameId),
    }
    TraceException.logClientException({
      exceptionType: errorType,
      exceptionCode: CODE,
      exceptionMessage: message,
      stackTrace: stack,
      customData: JSON.stringify(context),
    })
  } catch (error) {
    logger.error('[CrashListener] 客户端异常埋点失败:', error)
  }
}
