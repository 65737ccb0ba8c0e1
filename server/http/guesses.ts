import type { Surroundings } from '../line'
import { Recent } from './recent'

/** Wrong answers after which a key is blocked. */
const ALLOWED = 5
/** Milliseconds after which wrong answers are forgotten. */
const WINDOW = 10 * 60 * 1000

/** Counts wrong answers, so that nobody finds a code or password by trying. */
export class Guesses {
  private readonly wrong: Recent<number>

  constructor(clock: Surroundings['clock'], mostKeys?: number) {
    this.wrong = new Recent(clock, WINDOW, mostKeys)
  }

  /**
   * Whether no more answers are taken for this key. While the limit of counted keys is reached, this is true for all
   * new keys. If old keys were dropped instead, a flood of guesses would get new tries.
   */
  isBlocked(key: string): boolean {
    return !this.wrong.hasRoomFor(key) || (this.wrong.get(key) ?? 0) >= ALLOWED
  }

  failed(key: string): void {
    this.wrong.set(key, (this.wrong.get(key) ?? 0) + 1)
  }

  forget(key: string): void {
    this.wrong.delete(key)
  }
}
