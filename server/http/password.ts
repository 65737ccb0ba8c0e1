import { scrypt } from '@noble/hashes/scrypt.js'
import { bytesToHex } from '@noble/hashes/utils.js'
import { isSame } from './is-same'
import { secretText } from './passes'

export interface Password {
  readonly salt: string
  readonly hash: string
}

const COST = { N: 2 ** 14, r: 8, p: 1, dkLen: 32 }

/** Computes scrypt, which is slow by design. */
export type Derive = (text: string, salt: string, cost: typeof COST) => Uint8Array | Promise<Uint8Array>

const matches = (bytes: Uint8Array, hash: string) => isSame(bytesToHex(bytes), hash)

export function hashPassword(text: string, random: () => number): Password {
  const salt = secretText(random)
  return { salt, hash: bytesToHex(scrypt(text, salt, COST)) }
}

export const isPassword = (text: string, { salt, hash }: Password): boolean => matches(scrypt(text, salt, COST), hash)

/**
 * Checked in place of a password when the account doesn't exist or has none, so that the answer takes as long as for
 * other accounts.
 */
const nobody: Password = { salt: '', hash: '' }

/** How many checks run at the same time. They leave half of Node's threads to other work. */
const AT_ONCE = 2
/** How many checks may wait for their turn. Even the last one is done within seconds. */
const MOST_WAITING = 100

/** Checks the passwords of logins. Strangers can send any number of these, so only some are checked at a time. */
export class PasswordChecks {
  private running = 0
  private readonly waiting: (() => void)[] = []

  constructor(private readonly derive: Derive = scrypt) {}

  get isFull(): boolean {
    return this.waiting.length >= MOST_WAITING
  }

  /**
   * Hashes `text` even when there is no password to compare. So the answer takes as long for accounts that don't exist,
   * and nobody learns which ones do.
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
