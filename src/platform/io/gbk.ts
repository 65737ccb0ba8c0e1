const decoder = new TextDecoder('gbk')

/**
 * Each character's GBK code by its Unicode number, 0 if GBK lacks the character. The table is built with the decoder,
 * because browsers can read GBK but not write it.
 */
let codes: Uint16Array | undefined

function table(): Uint16Array {
  if (codes) return codes
  codes = new Uint16Array(0x10000)
  const pair = new Uint8Array(2)
  for (let lead = 0x81; lead <= 0xfe; lead++) {
    for (let trail = 0x40; trail <= 0xfe; trail++) {
      if (trail === 0x7f) continue
      pair[0] = lead
      pair[1] = trail
      const text = decoder.decode(pair)
      if (text.length === 1 && text !== '\ufffd') codes[text.charCodeAt(0)] ||= (lead << 8) | trail
    }
  }
  return codes
}

export const decodeGbk = (bytes: Uint8Array): string => decoder.decode(bytes)

/** Turns a text into GBK bytes. Characters that GBK lacks become question marks. */
export function encodeGbk(text: string): Uint8Array {
  const bytes = new Uint8Array(text.length * 2)
  let size = 0
  for (const character of text) {
    const code = character.charCodeAt(0)
    const pair = code < 0x80 ? code : table()[code] || 0x3f
    if (pair > 0xff) bytes[size++] = pair >> 8
    bytes[size++] = pair
  }
  return bytes.slice(0, size)
}
