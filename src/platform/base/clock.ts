import { guarded } from './errors'

export type TimerId = number

/** The functions that `clock` runs on. All times are milliseconds. */
export interface ClockSource {
  /**
   * The time since 1970. On a page it never runs backwards, even if the device's clock is set back. In the back end it
   * is the machine's own time, which can.
   */
  now(): number
  /**
   * The time on the device's own clock, for times that are only shown, or kept on the device. Without this function
   * `now` is used.
   */
  date?(): number
  setTimeout(run: () => void, ms: number): TimerId
  clearTimeout(id: TimerId): void
  /** Calls `run` once, before the next frame is drawn. */
  requestFrame(run: () => void): void
  /** Makes a `HandClock`, the clock of tests, stand still until `work` has ended. Returns `work`. */
  hold?<T>(work: Promise<T>): Promise<T>
}

/** A clock on the machine's own time and timers. Its timers never keep a Node process alive. */
export function machineClock(): ClockSource {
  const timers = new Map<TimerId, ReturnType<typeof setTimeout>>()
  let lastId = 0
  const source: ClockSource = {
    now: () => Date.now(),
    setTimeout(run, ms) {
      const id = ++lastId
      const timer = setTimeout(() => {
        timers.delete(id)
        run()
      }, ms)
      if (typeof timer === 'object') timer.unref()
      timers.set(id, timer)
      return id
    },
    clearTimeout(id) {
      clearTimeout(timers.get(id))
      timers.delete(id)
    },
    requestFrame(run) {
      if (typeof requestAnimationFrame === 'function') requestAnimationFrame(run)
      else source.setTimeout(run, 16)
    },
  }
  return source
}

let source = machineClock()

/** Replaces the source of `clock`. Tests pass a `HandClock`, whose time passes only when the test says so. */
export function useClock(next: ClockSource): void {
  source = next
}

/** The one clock of the app. Code above `src/platform` reads times and sets time-outs only here. */
export const clock: Required<Omit<ClockSource, 'hold'>> = {
  now: () => source.now(),
  date: () => source.date?.() ?? source.now(),
  setTimeout: (run, ms) => source.setTimeout(() => guarded('timer', run), ms),
  clearTimeout: (id) => source.clearTimeout(id),
  requestFrame: (run) => source.requestFrame(() => guarded('frame', run)),
}

/** Marks work that takes real time, such as loading a module, so that a `HandClock` waits for it. */
export function machineWork<T>(work: Promise<T>): Promise<T> {
  return source.hold?.(work) ?? work
}
