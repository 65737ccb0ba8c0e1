import { mvc } from '../../net/core/mvc'
import { doubtServerTime, serverNow, serverTime, setServerTime } from '../../net/core/server-clock'
import { clock } from '../../platform/base/clock'
import { EVT } from './evt'
import { late } from './late'
import { logger } from './logger'
import { timer } from './timer'

export { serverNow, serverTime }

/** A tick that comes so many milliseconds after the last one follows a sleep, or the device's clock was set forward. */
const LEAP = 5000

function tick(last = clock.now()): void {
  clock.setTimeout(() => {
    const now = clock.now()
    if (now - last >= LEAP) {
      doubtServerTime()
      if (isNetworkReady()) late.plazaCtrl?.querySystemTime()
    }
    // Nobody else may ask for a while, and `serverTime` is a plain number.
    serverNow()
    tick(now)
  }, 1000)
}
tick()

const NETWORK_READY_TIMEOUT_MS = 3000

const readiness = {
  /** When the lobby was last initialised; -1 while it isn't. */
  initedAt: -1,
  wasWorking: false,

  isWorking: () => late.plazaCtrl?.working === true,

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
    late.plazaCtrl?.querySystemTime()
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

/** Whether the lobby is logged in and has told everything. */
export const isNetworkReady = (): boolean => readiness.isWorking() && readiness.initedAt !== -1

/** Whether the lobby gets ready within the time. */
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
