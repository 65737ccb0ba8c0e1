import type { ClockSource, TimerId } from './clock'

interface Entry {
  id: TimerId
  at: number
  run: () => void
}

const FRAME = 16

/** A page has no `setImmediate`, and its time-outs wait for milliseconds. */
function messageToSelf(): (run: () => void) => void {
  const { port1, port2 } = new MessageChannel()
  const waiting: (() => void)[] = []
  port1.onmessage = () => waiting.shift()?.()
  return (run) => port2.postMessage(waiting.push(run))
}

const soon = typeof setImmediate === 'function' ? setImmediate : messageToSelf()
const nextTask = () => new Promise<void>((done) => soon(() => done()))

/** A clock that stands still until it is turned. The same turns give the same run. */
export class HandClock implements ClockSource {
  private time: number
  private lastId = 0
  private turning = 0
  /** Binary heap, earliest first; equal times in order of their ids. */
  private readonly heap: Entry[] = []
  private readonly waiting = new Set<TimerId>()
  private readonly held = new Set<Promise<unknown>>()

  constructor(start = Date.UTC(2026, 0, 1)) {
    this.time = start
  }

  now(): number {
    return this.time
  }

  setTimeout(run: () => void, ms: number): TimerId {
    const id = ++this.lastId
    this.waiting.add(id)
    this.push({ id, at: this.time + Math.max(0, ms || 0), run })
    return id
  }

  clearTimeout(id: TimerId): void {
    this.waiting.delete(id)
  }

  requestFrame(run: () => void): void {
    this.setTimeout(run, FRAME - (this.time % FRAME))
  }

  hold<T>(work: Promise<T>): Promise<T> {
    const done = () => this.held.delete(work)
    this.held.add(work)
    work.then(done, done)
    return work
  }

  /** Lets the time pass and runs what falls due, without giving promises a turn. */
  advance(ms: number): void {
    const end = this.time + ms
    while (this.step(end));
    this.time = end
  }

  /** The time has passed with nothing running, as on a device that sleeps: what fell due runs late, at the next turn. */
  skip(ms: number): void {
    this.time += ms
  }

  /** Whether somebody is in the middle of turning it. */
  get isTurning(): boolean {
    return this.turning > 0
  }

  /** Lets the time pass; after everything that falls due, pending promises go on. */
  async run(ms: number): Promise<void> {
    const end = this.time + ms
    await this.reaches(() => false, ms)
    this.time = Math.max(this.time, end)
  }

  /** Turns the clock until the condition holds, and fails when it does not within the given time. */
  async until(condition: () => boolean, ms = 60000): Promise<void> {
    if (!(await this.reaches(condition, ms))) throw new Error(`not within ${ms} ms: ${condition}`)
  }

  /** The same for who wants the answer: false when the time has run out. */
  async reaches(condition: () => boolean, ms = 60000): Promise<boolean> {
    const end = this.time + ms
    await this.turn()
    while (!condition()) {
      if (!this.step(end)) return condition()
      await this.turn()
    }
    return true
  }

  /** One turn of the host's loop: every promise that can go on has gone on. */
  private async turn(): Promise<void> {
    this.turning++
    await nextTask()
    while (this.held.size > 0) {
      await Promise.allSettled(this.held)
      await nextTask()
    }
    this.turning--
  }

  private step(end: number): boolean {
    for (;;) {
      const next = this.heap[0]
      if (!next || next.at > end) return false
      this.pop()
      if (!this.waiting.delete(next.id)) continue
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
