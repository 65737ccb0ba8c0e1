import { mvc } from '../../net/core/mvc'
import { doubtServerTime, serverNow, serverTime, setServerTime } from '../../net/core/server-clock'
import { clock } from '../../platform/base/clock'
import { EVT } from './evt'
import { laterSingletons } from './later-singletons'
import { logger } from './logger'
import { timer } from './timer'

export { serverNow, serverTime }

/**
 * If at least this many milliseconds lie between two ticks, the device has slept or its clock was set forward. The app
 * then asks the lobby for the time again.
 */
const LEAP = 5000

function tick(last = clock.now()): void {
  clock.setTimeout(() => {
    const now = clock.now()
    if (now - last >= LEAP) {
      doubtServerTime()
      if (isNetworkReady()) laterSingletons.plazaCtrl?.querySystemTime()
    }
    // Called without using the result, because `serverNow` also updates the variable `serverTime`.
    serverNow()
    tick(now)
  }, 1000)
}
tick()

const NETWORK_READY_TIMEOUT_MS = 3000

const readiness = {
  /** When the lobby last sent the player's data, in milliseconds; -1 after a logout or a lost connection. */
  initedAt: -1,
  wasWorking: false,

  isWorking: () => laterSingletons.plazaCtrl?.working === true,

  poll(): void {
    const working = this.isWorking()
    if (this.wasWorking && !working) this.initedAt = -1
    this.wasWorking = working
  },
}

timer.setInterval(readiness.poll, readiness, 500)

const listeners = {}
mvc.on(EVT.LoginOut, () => (readiness.initedAt = -1), listeners)
mvc.on(
  EVT.PlazaInited,
  () => {
    readiness.initedAt = clock.now()
    laterSingletons.plazaCtrl?.querySystemTime()
  },
  listeners,
)
mvc.on(
  EVT.SyncSystemTime,
  (seconds: number) => {
    setServerTime(seconds)
    logger.debug('[ServerTime] 同步服务器时间: ', seconds)
  },
  listeners,
)

/** Whether the player is logged in to the lobby, and the lobby has sent his data (`PlazaInited`). */
export const isNetworkReady = (): boolean => readiness.isWorking() && readiness.initedAt !== -1

/** Waits until `isNetworkReady` holds. Gives false if that takes longer than `timeoutMs`. */
export function waitNetworkReady(timeoutMs = NETWORK_READY_TIMEOUT_MS): Promise<boolean> {
  if (isNetworkReady()) return Promise.resolve(true)
  logger.debug('[NetworkReady] 等待网络就绪，timeoutMs=', timeoutMs)
  return new Promise((resolve) => {
    const owner = {}
    const settle = (ready: boolean) => {
      mvc.offAll(owner)
      timer.clear(poll)
      timer.clear(timeout)
      resolve(ready)
    }
    mvc.once(EVT.PlazaInited, () => settle(true), owner)
    const poll = timer.setInterval(() => isNetworkReady() && settle(true), owner, 200)
    const timeout = timer.setTimeout(() => settle(false), owner, timeoutMs)
  })
}
