import { scrypt } from '@noble/hashes/scrypt.js'
import { bytesToHex } from '@noble/hashes/utils.js'
import { isSame } from './is-same'
import { secretText } from './passes'

export interface Password {
  readonly salt: string
  readonly hash: string
}

const COST = { N: 2 ** 14, r: 8, p: 1, dkLen: 32 }

/** Hashes a text with scrypt, which is slow by design, so that nobody can try out many passwords. */
export type Derive = (text: string, salt: string, cost: typeof COST) => Uint8Array | Promise<Uint8Array>

const matches = (bytes: Uint8Array, hash: string) => isSame(bytesToHex(bytes), hash)

export function hashPassword(text: string, random: () => number): Password {
  const salt = secretText(random)
  return { salt, hash: bytesToHex(scrypt(text, salt, COST)) }
}

export const isPassword = (text: string, { salt, hash }: Password): boolean => matches(scrypt(text, salt, COST), hash)

/**
 * The password that is checked when the account doesn't exist or has no password. Without this check the answer would
 * come sooner, and would tell a stranger that there is no such account.
 */
const nobody: Password = { salt: '', hash: '' }

/**
 * How many password checks run at the same time. Each of them takes one of Node's four threads, so two threads stay
 * free for other work.
 */
const AT_ONCE = 2
/**
 * How many password checks may wait for their turn. Further logins are refused. With this limit, nobody waits longer
 * than a few seconds.
 */
const MOST_WAITING = 100

/**
 * Checks the passwords of logins, only a few at a time. Without this limit, strangers could keep the server busy with
 * any number of wrong logins.
 */
export class PasswordChecks {
  private running = 0
  private readonly waiting: (() => void)[] = []

  constructor(private readonly derive: Derive = scrypt) {}

  get isFull(): boolean {
    return this.waiting.length >= MOST_WAITING
  }

  /**
   * Whether `text` is the password. `text` is hashed even if the account doesn't exist. So the answer always takes
   * equally long, and tells nobody which accounts exist.
   */
  async isPassword(text: string, { salt, hash }: Password = nobody): Promise<boolean> {
    if (this.running < AT_ONCE) this.running++
    else await new Promise<void>((takeOver) => this.waiting.push(takeOver))
    try {
      return matches(await this.derive(text, salt, COST), hash)
    } finally {
      const takeOver = this.waiting.shift()
      if (takeOver) takeOver()
      else this.running--
    }
  }
}
