import type { Surroundings } from '../line'

const ALLOWED = 5
const WINDOW = 10 * 60 * 1000

/** Counts wrong answers, so that nobody finds a code or password by trying. */
export class Guesses {
  private readonly wrong = new Map<string, { count: number; until: number }>()

  constructor(private readonly clock: Surroundings['clock']) {}

  isBlocked(key: string): boolean {
    const past = this.wrong.get(key)
    if (past && past.until <= this.clock.now()) this.wrong.delete(key)
    return (this.wrong.get(key)?.count ?? 0) >= ALLOWED
  }

  failed(key: string): void {
    const past = this.wrong.get(key)
    this.wrong.set(key, { count: (past?.count ?? 0) + 1, until: this.clock.now() + WINDOW })
  }

  forget(key: string): void {
    this.wrong.delete(key)
  }
}
