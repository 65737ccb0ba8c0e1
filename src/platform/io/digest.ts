import { hmac } from '@noble/hashes/hmac.js'
import { md5 } from '@noble/hashes/legacy.js'
import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'

const asBytes = (data: string | Uint8Array) => (typeof data === 'string' ? utf8ToBytes(data) : data)

/** The MD5 sum of `data`, in lower-case hex digits. */
export const md5Hex = (data: string | Uint8Array): string => bytesToHex(md5(asBytes(data)))

/** The HMAC-SHA256 of `data`, in lower-case hex digits. */
export const hmacSha256Hex = (key: string, data: string | Uint8Array): string =>
  bytesToHex(hmac(sha256, utf8ToBytes(key), asBytes(data)))
