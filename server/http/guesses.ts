import type { Surroundings } from '../line'
import { Recent } from './recent'

const ALLOWED = 5
const WINDOW = 10 * 60 * 1000

/** Counts wrong answers, so that nobody finds a code or password by trying. */
export class Guesses {
  private readonly wrong: Recent<number>

  constructor(clock: Surroundings['clock'], mostKeys?: number) {
    this.wrong = new Recent(clock, WINDOW, mostKeys)
  }

  /** Also while no more can be counted: forgetting others instead would give a flood new tries. */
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
