import type { Surroundings } from '../line'
import { Recent } from './recent'

/**
 * How many wrong answers block a key. The key is the phone number or account name for which somebody tries out codes or
 * passwords.
 */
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
   * Whether further answers for this key are refused, because too many were wrong. While the list of keys is full, new
   * keys are refused too. If the list dropped old keys instead, somebody could add invented keys until his own wrong
   * answers are forgotten.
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
