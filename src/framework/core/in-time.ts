import { clock } from '../../platform/base/clock'

/** Rejects with `message` when `work` takes longer than `ms` milliseconds. `work` itself isn't stopped. */
export function inTime<T>(ms: number, message: string, work: Promise<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    const id = clock.setTimeout(() => reject(new Error(message)), ms)
    work.then(resolve, reject).finally(() => clock.clearTimeout(id))
  })
}

export const pause = (ms: number): Promise<void> => new Promise((resolve) => clock.setTimeout(resolve, ms))

/**
 * Calls `isTrue` at once, and then up to `retries` more times, every `interval` milliseconds. Stops as soon as `isTrue`
 * gives true, and gives whether it ever did.
 */
export async function poll(
  isTrue: () => boolean | Promise<boolean>,
  retries: number,
  interval: number,
): Promise<boolean> {
  for (let left = retries; !(await isTrue()); left--) {
    if (left <= 0) return false
    await pause(interval)
  }
  return true
}
