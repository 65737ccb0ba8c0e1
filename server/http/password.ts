import { scrypt } from '@noble/hashes/scrypt.js'
import { bytesToHex } from '@noble/hashes/utils.js'
import { isSame } from './is-same'
import { secretText } from './passes'

export interface Password {
  readonly salt: string
  readonly hash: string
}

const hashOf = (text: string, salt: string) => bytesToHex(scrypt(text, salt, { N: 2 ** 14, r: 8, p: 1, dkLen: 32 }))

export function keepPassword(text: string, random: () => number): Password {
  const salt = secretText(random)
  return { salt, hash: hashOf(text, salt) }
}

const nobody: Password = { salt: '', hash: '' }

/** Takes as long for an account that isn't there. */
export const isPassword = (text: string, { salt, hash }: Password = nobody): boolean => isSame(hashOf(text, salt), hash)
