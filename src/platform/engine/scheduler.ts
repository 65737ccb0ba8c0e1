import { clock, type TimerId } from '../base/clock'

/** Milliseconds of a frame, the shortest time after which a scheduled callback runs. */
const FRAME = 16

const schedules = new Map<object, Map<() => void, TimerId>>()

/**
 * Calls `run` after `delay` seconds, and `repeat` times more, every `interval` seconds. If the owner has already
 * scheduled the same callback, this schedule replaces the earlier one.
 */
export function schedule(owner: object, run: () => void, interval: number, repeat: number, delay: number): void {
  const own = schedules.get(owner) ?? new Map<() => void, TimerId>()
  schedules.set(owner, own)
  clock.clearTimeout(own.get(run) ?? 0)
  let left = repeat
  const arm = (seconds: number) => own.set(run, clock.setTimeout(tick, Math.max(FRAME, seconds * 1000)))
  const tick = () => {
    if (left-- > 0) arm(interval)
    else unschedule(owner, run)
    run()
  }
  arm(delay)
}

export function unschedule(owner: object, run: () => void): void {
  const own = schedules.get(owner)
  clock.clearTimeout(own?.get(run) ?? 0)
  own?.delete(run)
  if (own?.size === 0) schedules.delete(owner)
}

export function unscheduleAll(owner: object): void {
  for (const run of [...(schedules.get(owner)?.keys() ?? [])]) unschedule(owner, run)
}
