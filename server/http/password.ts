import { scryptSync, timingSafeEqual } from 'node:crypto'
import { secretText } from './passes'

export interface Password {
  readonly salt: string
  readonly hash: Buffer
}

const hashOf = (text: string, salt: string) => scryptSync(text, salt, 32)

export function keepPassword(text: string, random: () => number): Password {
  const salt = secretText(random)
  return { salt, hash: hashOf(text, salt) }
}

const nobody: Password = { salt: '', hash: Buffer.alloc(32) }

/** Takes as long for an account that isn't there. */
export const isPassword = (text: string, { salt, hash }: Password = nobody): boolean =>
  timingSafeEqual(hashOf(text, salt), hash)
