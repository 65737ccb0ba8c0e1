import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import type { Surroundings } from '../line'

const SIGNS = 'abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789'
const LENGTH = 32

/** A text that nobody guesses, from the given source of chance. It may stand in an address as it is. */
export const secretText = (random: () => number, length = LENGTH): string =>
  Array.from({ length }, () => SIGNS[Math.floor(random() * SIGNS.length)]).join('')

/** So many at a time stand for the same thing; a further one ends the oldest. */
const MOST_ALIKE = 20

/** Who reads what is kept can't use the passes. */
const keyOf = (text: string) => bytesToHex(sha256(utf8ToBytes(text)))

/** Texts given out that stand for something for a while: tokens, links. */
export class Passes<T> {
  constructor(
    private readonly around: Pick<Surroundings, 'clock' | 'random'>,
    private readonly life: number,
    private readonly held = new Map<string, { readonly value: T; readonly until: number }>(),
  ) {}

  issue(value: T): { text: string; until: number } {
    const now = this.around.clock.now()
    for (const [key, { until }] of this.held) if (until <= now) this.held.delete(key)
    const alike = [...this.held].filter(([, pass]) => pass.value === value).sort(([, a], [, b]) => a.until - b.until)
    for (const [key] of alike.slice(0, 1 - MOST_ALIKE)) this.held.delete(key)

    const text = secretText(this.around.random)
    const until = now + this.life
    this.held.set(keyOf(text), Object.freeze({ value, until }))
    return { text, until }
  }

  read(text: string): T | undefined {
    const pass = this.held.get(keyOf(text))
    return pass && pass.until > this.around.clock.now() ? pass.value : undefined
  }

  /** The next reader finds nothing. */
  take(text: string): T | undefined {
    const value = this.read(text)
    this.held.delete(keyOf(text))
    return value
  }

  revoke(matches: (value: T) => boolean): void {
    for (const [key, { value }] of this.held) if (matches(value)) this.held.delete(key)
  }
}
