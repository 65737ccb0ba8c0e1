import type { TimerId } from '../../src/platform/base/clock'
import { describe, type Surroundings } from '../line'

/** Starts time-outs, and can cancel all of them at once. */
export class Timers {
  private readonly waiting = new Set<TimerId>()

  constructor(private readonly around: Surroundings) {}

  /** Returns a function that cancels the time-out. */
  after(ms: number, run: () => void): () => void {
    const id = this.around.clock.setTimeout(() => {
      this.waiting.delete(id)
      try {
        run()
      } catch (error) {
        this.around.log(`timer: ${describe(error)}`)
      }
    }, ms)
    this.waiting.add(id)
    return () => {
      this.waiting.delete(id)
      this.around.clock.clearTimeout(id)
    }
  }

  clear(): void {
    for (const id of this.waiting) this.around.clock.clearTimeout(id)
    this.waiting.clear()
  }
}
