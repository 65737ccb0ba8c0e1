/**
 * The keys of `SocketDataCrypt`. Both ends of a connection must have the same keys, so changing a key locks out all
 * peers that still have the old one.
 */

const bytes = (hex: string) => Uint8Array.from(hex.match(/../g) ?? [], (pair) => Number.parseInt(pair, 16))

/** Replaces each byte value by another. Each value occurs once, so that `RECV_BYTE_MAP` can turn the bytes back. */
export const SEND_BYTE_MAP = bytes(
  '9081b32616948d740389db248b443ebb768030611a23cfa83197be14df9dfa95' +
    '3254018f9f5c7fc5cc9e0e1feb2a2d8c3c2156717ce99187f4152e3d50dd7aac' +
    '633a18d2bc8aa26a0bf5067511d0868e990dca37af70e2cb6da40c1e7bc2f936' +
    'bd201282d94fb9835fc15e401b026910c3f63bfb385a0fe34d287df39b47456e' +
    'adf2f1680717c97ec4a06cfe05dc5dc8d5f8ce3498bf4cda854e48497242a708' +
    'eaa55939d14b93de1dd7a9fcf0d4299266b864aa35ae73ee6b5bf7e8b0223fb2' +
    'ba13a1d6e552d8b49afd84ff6704e6b1e4586f794609190096a32733e0cdef51' +
    '2f9c0a2bb52cb7c0e78841eda657ec53b6436560c7ab7778e1622555d31c4ac6',
)

/** The inverse of `SEND_BYTE_MAP`. */
export const RECV_BYTE_MAP = SEND_BYTE_MAP.map((_, value) => SEND_BYTE_MAP.indexOf(value))

export const PACKET_KEY = 0x5c37e9b1

/** How much a round counter of `SocketDataCrypt` grows with each byte. Sending and receiving have a counter each. */
export const ROUND_STEP = 5

export const MIXER_MULTIPLIER = 0x000343fd
export const MIXER_ADDEND = 0x00269ec3
