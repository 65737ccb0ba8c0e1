import type { Surroundings } from '../line'

const SIGNS = 'abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789'
const LENGTH = 32

/** A text that nobody guesses, from the given source of chance. It may stand in an address as it is. */
export const secretText = (random: () => number, length = LENGTH): string =>
  Array.from({ length }, () => SIGNS[Math.floor(random() * SIGNS.length)]).join('')

/** Texts given out that stand for something for a while: tokens, links. */
export class Passes<T> {
  private readonly held = new Map<string, { value: T; until: number }>()

  constructor(
    private readonly around: Pick<Surroundings, 'clock' | 'random'>,
    private readonly life: number,
  ) {}

  issue(value: T): { text: string; until: number } {
    const now = this.around.clock.now()
    // They all live equally long, so the old ones stand in front.
    for (const [text, { until }] of this.held) {
      if (until > now) break
      this.held.delete(text)
    }
    const text = secretText(this.around.random)
    const until = now + this.life
    this.held.set(text, { value, until })
    return { text, until }
  }

  read(text: string): T | undefined {
    const pass = this.held.get(text)
    return pass && pass.until > this.around.clock.now() ? pass.value : undefined
  }

  /** The next reader finds nothing. */
  take(text: string): T | undefined {
    const value = this.read(text)
    this.held.delete(text)
    return value
  }

  revoke(matches: (value: T) => boolean): void {
    for (const [text, { value }] of this.held) if (matches(value)) this.held.delete(text)
  }
}
