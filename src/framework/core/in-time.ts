import { clock } from '../../platform/base/clock'

/** Fails with the message when the work takes longer; the work itself goes on. */
export function inTime<T>(ms: number, message: string, work: Promise<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    const id = clock.setTimeout(() => reject(new Error(message)), ms)
    work.then(resolve, reject).finally(() => clock.clearTimeout(id))
  })
}
