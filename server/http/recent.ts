import type { Surroundings } from '../line'

/**
 * Keeps values for `life` milliseconds, and at most `most` of them, so that strangers' requests can't fill the memory.
 */
export class Recent<T> {
  /** The values by their keys, in the order in which they expire. */
  private readonly notes = new Map<string, { value: T; until: number }>()

  constructor(
    private readonly clock: Surroundings['clock'],
    private readonly life: number,
    private readonly most = 10000,
  ) {}

  get(key: string): T | undefined {
    this.dropOld()
    return this.notes.get(key)?.value
  }

  hasRoomFor(key: string): boolean {
    return this.get(key) !== undefined || this.notes.size < this.most
  }

  /** Keeps a value. If the list is full, the oldest value is removed. */
  set(key: string, value: T): void {
    this.notes.delete(key)
    const [oldest] = this.notes.keys()
    if (this.notes.size >= this.most) this.notes.delete(oldest!)
    this.notes.set(key, { value, until: this.clock.now() + this.life })
  }

  delete(key: string): void {
    this.notes.delete(key)
  }

  private dropOld(): void {
    const now = this.clock.now()
    for (const [key, { until }] of this.notes) {
      if (until > now) break
      this.notes.delete(key)
    }
  }
}
