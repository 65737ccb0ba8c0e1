import { clock, type TimerId } from '../../platform/base/clock'
import { logger } from './logger'

/** `elapsed` is the length of the current tick in milliseconds. */
export type TimerCallback = (elapsed: number) => void

interface Entry {
  id: string
  callback: TimerCallback
  caller: object
  /** Milliseconds counted since the entry was registered or last called. */
  elapse: number
  interval: number
  times: number
  /** 0 for an entry that repeats until it is cleared. */
  maxCallTimes: number
}

const TICK = 16
const MAX_SIZE = 50
const CONTRACT_INTERVAL = 30000

/**
 * Calls functions after a number of milliseconds, which are counted tick by tick. An entry is called on the first tick
 * after its interval is over, so always a little late.
 */
export class Timer {
  /** The registered entries. Null is a free place, which the next entry takes. */
  private slots: (Entry | null)[] = []
  private live = 0
  private sinceContraction = 0
  private lastId = 0
  private lastTick = 0
  private pending: TimerId | null = null

  start(): void {
    if (this.pending === null) this.tick()
  }

  shutdown(): void {
    if (this.pending !== null) clock.clearTimeout(this.pending)
    this.pending = null
  }

  /**
   * Returns the id for `clear`. Returns '' without setting a timer when the arguments are invalid, or when this caller
   * already has a timer with the same callback.
   */
  setInterval(callback: TimerCallback, caller: object, interval: number): string {
    return this.register('i', callback, caller, interval, 0)
  }

  /**
   * Like `setInterval`, but ends after `times` calls. With a delay of 0, `callback` is called only once, right after
   * the running code, and can't be cleared.
   */
  setTimeout(callback: TimerCallback, caller: object, delay: number, times = 1): string {
    if (delay > 0 || !isValid(callback, caller)) return this.register('o', callback, caller, delay, times)
    clock.setTimeout(() => (callback as () => void).call(caller), 0)
    return ''
  }

  clear(id: string): void {
    const index = id ? this.slots.findIndex((entry) => entry?.id === id) : -1
    if (index >= 0) this.free(index)
  }

  /** Runs one tick, which is `elapsed` milliseconds long. */
  update(elapsed: number): void {
    this.contract(elapsed)
    const { slots } = this
    // Entries that a callback appends wait for the next tick.
    const count = slots.length
    for (let index = 0; index < count; index++) {
      const entry = slots[index]
      if (!entry) continue
      if (entry.elapse < entry.interval) entry.elapse += elapsed
      else this.fire(entry, index, elapsed)
    }
  }

  private fire(entry: Entry, index: number, elapsed: number): void {
    entry.elapse = 0
    try {
      entry.callback.call(entry.caller, elapsed)
    } catch (error) {
      const what = entry.maxCallTimes > 0 ? 'timeout调用异常: ' : 'interval调用异常:'
      logger.warn(`[Timer->Error] ${what}`, error)
    }
    // The callback may have cleared `entry`, and another entry may already be in its place. So free the place only if
    // `entry` is still there.
    if (entry.maxCallTimes > 0 && this.slots[index] === entry && ++entry.times >= entry.maxCallTimes) this.free(index)
  }

  private register(kind: 'i' | 'o', callback: TimerCallback, caller: object, interval: number, maxCallTimes: number) {
    if (!isValid(callback, caller)) {
      logger.warn('[Timer->Warn] 计时器回调函数为null或其caller不为object')
      return ''
    }
    if (this.slots.some((entry) => entry?.callback === callback && entry.caller === caller)) {
      logger.warn(`[Timer->Warn] 重复注册计时器：${callback}`)
      return ''
    }
    const id = `${kind}${++this.lastId}`
    const index = this.live < this.slots.length ? this.slots.indexOf(null) : this.slots.length
    this.slots[index] = { id, callback, caller, elapse: 0, interval, times: 0, maxCallTimes }
    this.live++
    return id
  }

  private free(index: number): void {
    this.slots[index] = null
    this.live--
  }

  private contract(elapsed: number): void {
    if (this.sinceContraction < CONTRACT_INTERVAL) {
      this.sinceContraction += elapsed
      return
    }
    this.sinceContraction = 0
    const { length } = this.slots
    if (length > MAX_SIZE && length > this.live * 2) this.slots = this.slots.filter((entry) => entry !== null)
  }

  private tick(): void {
    this.lastTick = clock.now()
    this.pending = clock.setTimeout(() => {
      // `pending` stays set during `update`, so that a callback that calls `start` doesn't start a second chain of
      // ticks.
      const chain = this.pending
      this.update(Math.max(0, clock.now() - this.lastTick))
      if (this.pending === chain) this.tick()
    }, TICK)
  }
}

const isValid = (callback: unknown, caller: unknown): boolean =>
  typeof callback === 'function' && typeof caller === 'object' && caller !== null

/** The app's only timer, on which `FuiComp.schedule` and `Lifetime.after` are built. */
export const timer = new Timer()
