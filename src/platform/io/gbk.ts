const decoder = new TextDecoder('gbk')

/** Character to its two bytes; built from the decoder, since hosts decode GBK but don't write it. */
let codes: Map<string, number> | undefined

function table(): Map<string, number> {
  if (codes) return codes
  codes = new Map()
  const pair = new Uint8Array(2)
  for (let lead = 0x81; lead <= 0xfe; lead++) {
    for (let trail = 0x40; trail <= 0xfe; trail++) {
      if (trail === 0x7f) continue
      pair[0] = lead
      pair[1] = trail
      const text = decoder.decode(pair)
      if (text.length === 1 && text !== '\ufffd' && !codes.has(text)) codes.set(text, (lead << 8) | trail)
    }
  }
  return codes
}

export const decodeGbk = (bytes: Uint8Array): string => decoder.decode(bytes)

/** What GBK can't say becomes a question mark. */
export function encodeGbk(text: string): Uint8Array {
  const bytes: number[] = []
  for (const character of text) {
    const code = character.charCodeAt(0)
    if (code < 0x80) bytes.push(code)
    else {
      const pair = table().get(character) ?? 0x3f
      if (pair > 0xff) bytes.push(pair >> 8)
      bytes.push(pair & 0xff)
    }
  }
  return Uint8Array.from(bytes)
}
