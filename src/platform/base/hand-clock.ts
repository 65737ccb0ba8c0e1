import type { ClockSource, TimerId } from './clock'

interface Entry {
  id: TimerId
  at: number
  run: () => void
}

const FRAME = 16

/**
 * Replaces `setImmediate`, which browsers lack. `setTimeout` would be too slow, because browsers wait some milliseconds
 * even if the time-out is 0.
 */
function messageToSelf(): (run: () => void) => void {
  const { port1, port2 } = new MessageChannel()
  const waiting: (() => void)[] = []
  port1.onmessage = () => waiting.shift()?.()
  return (run) => port2.postMessage(waiting.push(run))
}

const soon = typeof setImmediate === 'function' ? setImmediate : messageToSelf()
const nextTask = () => new Promise<void>((done) => soon(() => done()))

/** A clock on which time passes only in calls such as `run`, so that a test runs in the same way each time. */
export class HandClock implements ClockSource {
  private time: number
  private lastId = 0
  private turning = 0
  /** The time-outs as a binary heap, earliest first. Time-outs for the same time are in the order of their ids. */
  private readonly heap: Entry[] = []
  private readonly pendingTimers = new Set<TimerId>()
  private readonly heldWork = new Set<Promise<unknown>>()

  constructor(start = Date.UTC(2026, 0, 1)) {
    this.time = start
  }

  now(): number {
    return this.time
  }

  setTimeout(run: () => void, ms: number): TimerId {
    const id = ++this.lastId
    this.pendingTimers.add(id)
    this.push({ id, at: this.time + Math.max(0, ms || 0), run })
    return id
  }

  clearTimeout(id: TimerId): void {
    this.pendingTimers.delete(id)
  }

  requestFrame(run: () => void): void {
    this.setTimeout(run, FRAME - (this.time % FRAME))
  }

  hold<T>(work: Promise<T>): Promise<T> {
    const done = () => this.heldWork.delete(work)
    this.heldWork.add(work)
    work.then(done, done)
    return work
  }

  /** Lets `ms` pass and runs the time-outs that fall due. Unlike `run`, it doesn't wait for promises. */
  advance(ms: number): void {
    const end = this.time + ms
    while (this.step(end));
    this.time = end
  }

  /**
   * Lets `ms` pass without running anything, as on a device that sleeps. Time-outs that fell due meanwhile run when the
   * test next lets time pass.
   */
  skip(ms: number): void {
    this.time += ms
  }

  /** Whether `run`, `until` or `reaches` is giving other code time to run. */
  get isTurning(): boolean {
    return this.turning > 0
  }

  /**
   * Lets `ms` pass and runs the time-outs that fall due. Between two time-outs, gives code that awaits promises time to
   * run.
   */
  async run(ms: number): Promise<void> {
    const end = this.time + ms
    await this.reaches(() => false, ms)
    this.time = Math.max(this.time, end)
  }

  /** Lets time pass until the condition holds. Throws if the condition doesn't hold within `ms`. */
  async until(condition: () => boolean, ms = 60000): Promise<void> {
    if (!(await this.reaches(condition, ms))) throw new Error(`not within ${ms} ms: ${condition}`)
  }

  /** Like `until`, but returns false instead of throwing when the time has run out. */
  async reaches(condition: () => boolean, ms = 60000): Promise<boolean> {
    const end = this.time + ms
    await this.turn()
    while (!condition()) {
      if (!this.step(end)) return condition()
      await this.turn()
    }
    return true
  }

  /** Gives code that awaits promises time to run, and waits until all work that was passed to `hold` has ended. */
  private async turn(): Promise<void> {
    this.turning++
    await nextTask()
    while (this.heldWork.size > 0) {
      await Promise.allSettled(this.heldWork)
      await nextTask()
    }
    this.turning--
  }

  private step(end: number): boolean {
    for (;;) {
      const next = this.heap[0]
      if (!next || next.at > end) return false
      this.pop()
      if (!this.pendingTimers.delete(next.id)) continue
      this.time = Math.max(this.time, next.at)
      next.run()
      return true
    }
  }

  private push(entry: Entry): void {
    const { heap } = this
    let index = heap.push(entry) - 1
    while (index > 0) {
      const parent = (index - 1) >> 1
      if (!before(entry, heap[parent] as Entry)) break
      heap[index] = heap[parent] as Entry
      index = parent
    }
    heap[index] = entry
  }

  private pop(): void {
    const { heap } = this
    const last = heap.pop() as Entry
    if (heap.length === 0) return
    let index = 0
    for (;;) {
      let child = index * 2 + 1
      if (child >= heap.length) break
      if (child + 1 < heap.length && before(heap[child + 1] as Entry, heap[child] as Entry)) child++
      if (!before(heap[child] as Entry, last)) break
      heap[index] = heap[child] as Entry
      index = child
    }
    heap[index] = last
  }
}

const before = (a: Entry, b: Entry) => a.at < b.at || (a.at === b.at && a.id < b.id)
