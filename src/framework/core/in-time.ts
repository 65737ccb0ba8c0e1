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
 * Calls `isTrue` every `interval` milliseconds until the result is true, but at most `retries` times after the first
 * call. Returns false if the result was never true.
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
