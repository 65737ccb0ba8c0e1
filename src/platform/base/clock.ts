import { guarded } from './errors'

export type TimerId = number

/** What a clock is made of. All times are milliseconds. */
export interface ClockSource {
  /** Goes on steadily, for all that lasts. It may be off from the device's clock once that was set. */
  now(): number
  /** What the device's clock says, for what is shown, signed, kept or compared with a date; `now`, unless told. */
  date?(): number
  setTimeout(run: () => void, ms: number): TimerId
  clearTimeout(id: TimerId): void
  /** Runs once before the next picture. */
  requestFrame(run: () => void): void
  /** A clock that is turned by hand stands still until the work is done. Answers what is to be waited for. */
  hold?<T>(work: Promise<T>): Promise<T>
}

/** The time of the machine. Its timers never keep a Node process alive. */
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

/** Replaces the time that everything runs on; a test hands in a clock that it turns itself. */
export function useClock(next: ClockSource): void {
  source = next
}

/** The one clock: nothing asks the machine for the time or a time-out past it. */
export const clock: Required<Omit<ClockSource, 'hold'>> = {
  now: () => source.now(),
  date: () => source.date?.() ?? source.now(),
  setTimeout: (run, ms) => source.setTimeout(() => guarded('timer', run), ms),
  clearTimeout: (id) => source.clearTimeout(id),
  requestFrame: (run) => source.requestFrame(() => guarded('frame', run)),
}

/** Marks work that takes the machine's own time, such as loading a module, whatever the clock says. */
export function machineWork<T>(work: Promise<T>): Promise<T> {
  return source.hold?.(work) ?? work
}
