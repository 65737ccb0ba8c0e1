import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import type { Surroundings } from '../line'

const SIGNS = 'abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789'
const LENGTH = 32

/** A random text that nobody guesses. It can stand in an address without being escaped. */
export const secretText = (random: () => number, length = LENGTH): string =>
  Array.from({ length }, () => SIGNS[Math.floor(random() * SIGNS.length)]).join('')

/**
 * How many texts can be valid for the same value. For example, a player can have this many login tokens, each on
 * another device. A further text makes the oldest one invalid.
 */
const MOST_ALIKE = 20

/** Only the hash of each text is kept, so that nobody who reads the database can use the texts. */
const keyOf = (text: string) => bytesToHex(sha256(utf8ToBytes(text)))

/** Makes random texts, such as tokens and links. Each text stands for a value, and is valid for `life` milliseconds. */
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

  /** Returns the value for which a text stands, and makes the text invalid. For texts that may be used only once. */
  take(text: string): T | undefined {
    const value = this.read(text)
    this.held.delete(keyOf(text))
    return value
  }

  revoke(matches: (value: T) => boolean): void {
    for (const [key, { value }] of this.held) if (matches(value)) this.held.delete(key)
  }
}
