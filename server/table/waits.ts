/** Timers by key. A new timer cancels the old one with the same key. */
export class Waits {
  private readonly stops = new Map<number, () => void>()

  constructor(private readonly after: (ms: number, run: () => void) => () => void) {}

  start(key: number, ms: number, run: () => void): void {
    this.stop(key)
    const stop = this.after(ms, () => {
      this.stops.delete(key)
      run()
    })
    this.stops.set(key, stop)
  }

  stop(key: number): void {
    this.stops.get(key)?.()
    this.stops.delete(key)
  }

  stopAll(): void {
    for (const key of [...this.stops.keys()]) this.stop(key)
  }
}
