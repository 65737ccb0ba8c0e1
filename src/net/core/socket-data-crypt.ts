import { MIXER_ADDEND, MIXER_MULTIPLIER, PACKET_KEY, RECV_BYTE_MAP, ROUND_STEP, SEND_BYTE_MAP } from './cipher-keys'

// Past the end of the array, `wordAt` reads zeros and `putWord` writes nothing.

const wordAt = (bytes: Uint8Array, at: number): number =>
  bytes[at]! | (bytes[at + 1]! << 8) | (bytes[at + 2]! << 16) | (bytes[at + 3]! << 24)

function putWord(bytes: Uint8Array, at: number, word: number): void {
  bytes[at] = word
  bytes[at + 1] = word >>> 8
  bytes[at + 2] = word >>> 16
  bytes[at + 3] = word >>> 24
}

/**
 * Scrambles and unscrambles the packets of one connection. Keys and counters run on from packet to packet, so each
 * direction must process every packet once and in order.
 */
export class SocketDataCrypt {
  private readonly g_SendByteMap = SEND_BYTE_MAP
  private readonly g_RecvByteMap = RECV_BYTE_MAP
  private readonly g_PacketKey = PACKET_KEY
  // Counters are kept modulo 256. Keys are kept as signed 32-bit numbers, which JavaScript computes fastest.
  private m_SendRound = 0
  private m_RecvRound = 0
  private m_SendXorKey = 0
  private m_RecvXorKey = 0

  initialize(): void {
    this.m_SendRound = 0
    this.m_RecvRound = 0
    this.m_SendXorKey = 0
    this.m_RecvXorKey = 0
  }

  /** Scrambles the first `count` bytes in place. Returns the check code, which is the sum of the unscrambled bytes. */
  encryptSend(bytes: Uint8Array, count: number): number {
    const area = bytes.subarray(0, count)
    let sum = 0
    for (let i = 0; i < count; i++) {
      const byte = area[i]!
      sum += byte
      area[i] = this.mapSendByte(byte)
    }
    let key = this.m_SendXorKey
    for (let at = 0; at < count; at += 4) {
      const word = wordAt(area, at) ^ key
      putWord(area, at, word)
      key = this.nextKey(word)
    }
    this.m_SendXorKey = key
    return sum
  }

  /** Unscrambles the bytes in place. Returns their sum, which must equal the sender's check code. */
  decrpytRecv(bytes: Uint8Array): number {
    const count = bytes.length
    let key = this.m_RecvXorKey
    for (let at = 0; at < count; at += 4) {
      let word = wordAt(bytes, at)
      // The sender scrambles whole words of 4 bytes. It fills the last word with zeros, but doesn't send these bytes.
      // Restore them here, because the next key depends on the whole word. A scrambled zero equals the key's byte at
      // the same place.
      if (at + 4 > count) word |= key & (-1 << ((count - at) * 8))
      putWord(bytes, at, word ^ key)
      key = this.nextKey(word)
    }
    this.m_RecvXorKey = key
    let sum = 0
    for (let i = 0; i < count; i++) {
      const byte = this.mapRecvByte(bytes[i]!)
      sum += byte
      bytes[i] = byte
    }
    return sum
  }

  /** Turns one half of a word into 16 other bits, from which `nextKey` makes the next key. */
  seedRandMap(half: number): number {
    return (Math.imul(half, MIXER_MULTIPLIER) + MIXER_ADDEND) >>> 16
  }

  mapSendByte(byte: number): number {
    const mapped = this.g_SendByteMap[(byte + this.m_SendRound) & 0xff]!
    this.m_SendRound = (this.m_SendRound + ROUND_STEP) & 0xff
    return mapped
  }

  mapRecvByte(byte: number): number {
    const mapped = (this.g_RecvByteMap[byte]! - this.m_RecvRound) & 0xff
    this.m_RecvRound = (this.m_RecvRound + ROUND_STEP) & 0xff
    return mapped
  }

  /** The key for the word that follows `word`, which must be given in its scrambled form. */
  private nextKey(word: number): number {
    return (this.seedRandMap(word & 0xffff) | (this.seedRandMap(word >>> 16) << 16)) ^ this.g_PacketKey
  }
}
