import type { Surroundings } from '../line'

/** Notes that count for a while. Anybody may cause one, so there is room for only so many. */
export class Recent<T> {
  /** They all count equally long, so the old ones stand in front. */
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

  /** Where there is no room, the oldest makes way. */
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
