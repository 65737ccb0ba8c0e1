import { mvc } from '../../net/core/mvc'
import { clock } from '../../platform/base/clock'
import { EVT } from './evt'
import { late } from './late'
import { logger } from './logger'
import { timer } from './timer'

/** The server's time in whole seconds, the device's until the lobby has told it. Read it anew each time. */
export let serverTime = Math.floor(clock.now() / 1000)

/** From here on the next second is counted; what a late tick is late by carries over. */
let countedUntil = clock.now()

/** By so much the device's clock is behind. */
let skew = 0

/** The server's time in milliseconds: what day it is doesn't depend on how the device's clock is set. */
export const serverNow = (): number => clock.now() + skew

/** A tick that is so many seconds late follows a sleep, or the device's clock was set forward. */
const LEAP = 5

function tick(): void {
  clock.setTimeout(() => {
    const seconds = Math.floor((clock.now() - countedUntil) / 1000)
    serverTime += seconds
    countedUntil += seconds * 1000
    // Only the lobby knows which.
    if (seconds >= LEAP && isNetworkReady()) late.plazaCtrl?.querySystemTime()
    tick()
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
    serverTime = seconds
    countedUntil = clock.now()
    skew = seconds * 1000 - countedUntil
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
