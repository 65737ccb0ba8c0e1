import { clock } from '../../platform/base/clock'

export interface SliceStatistics {
  computeMs: number
  wallMs: number
  /** Whether the time budget ran out before the generator came to its end. */
  truncated: boolean
}

export interface SliceOptions {
  sliceMs?: number
  budgetMs: number
  /** Calls `run` once, after the next update of the frame. */
  afterUpdate(run: () => void): void
}

/**
 * Runs a generator in short slices between frames. `onDone` gets the generator's result. If the time `budgetMs` runs
 * out before, `onDone` gets the last value that the generator has yielded.
 */
export class GenSliceRunner<T> {
  private state: 'idle' | 'running' | 'done' = 'idle'
  private computeMs = 0
  private wallStart = 0
  private last: T | undefined

  constructor(
    private readonly generator: Generator<T, T>,
    private readonly options: SliceOptions,
    private readonly onDone: (value: T | undefined, statistics: SliceStatistics) => void,
  ) {}

  start(): void {
    if (this.state !== 'idle') return
    this.state = 'running'
    this.wallStart = clock.now()
    this.pump()
  }

  /** Stops the generator without calling `onDone`. */
  cancel(): void {
    this.state = 'done'
  }

  private pump(): void {
    if (this.state !== 'running') return
    const { sliceMs = 8, budgetMs, afterUpdate } = this.options
    const sliceStart = clock.now()
    for (;;) {
      const spent = clock.now() - sliceStart
      if (this.computeMs + spent >= budgetMs) {
        this.computeMs += spent
        this.finish(true)
        return
      }
      if (spent >= sliceMs) {
        this.computeMs += spent
        afterUpdate(() => this.pump())
        return
      }
      const { done, value } = this.generator.next()
      this.last = value
      if (done) {
        this.computeMs += clock.now() - sliceStart
        this.finish(false)
        return
      }
    }
  }

  private finish(truncated: boolean): void {
    this.state = 'done'
    this.onDone(this.last, { computeMs: this.computeMs, wallMs: clock.now() - this.wallStart, truncated })
  }
}
