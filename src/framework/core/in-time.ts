import { clock } from '../../platform/base/clock'

/** Fails with the message when the work takes longer; the work itself goes on. */
export function inTime<T>(ms: number, message: string, work: Promise<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    const id = clock.setTimeout(() => reject(new Error(message)), ms)
    work.then(resolve, reject).finally(() => clock.clearTimeout(id))
  })
}

export const pause = (ms: number): Promise<void> => new Promise((resolve) => clock.setTimeout(resolve, ms))

/** Asks at once, and then up to so many times again. Whether it came true. */
export async function poll(isTrue: () => boolean | Promise<boolean>, again: number, every: number): Promise<boolean> {
  for (let left = again; !(await isTrue()); left--) {
    if (left <= 0) return false
    await pause(every)
  }
  return true
}
