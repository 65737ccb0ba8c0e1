import { Unzlib } from 'fflate'

/**
 * Unpacks zlib data. Throws if the input is damaged, or as soon as the output exceeds `limit` bytes, so that a small
 * input can't fill the memory.
 */
export function inflateZlib(packed: Uint8Array, limit = 16 * 1024 * 1024): Uint8Array {
  const chunks: Uint8Array[] = []
  let size = 0
  let finished = false
  const stream = new Unzlib((chunk, final) => {
    size += chunk.length
    if (size > limit) throw new Error(`inflated data exceeds ${limit} bytes`)
    chunks.push(chunk)
    finished = final
  })
  // Unpacks 4 KB at a time and then checks the limit. A packed byte gives about a thousand bytes at most, so the output
  // can exceed the limit by no more than 4 MB.
  const step = 4096
  for (let at = 0; at < packed.length; at += step) {
    stream.push(packed.subarray(at, at + step), at + step >= packed.length)
  }
  if (!finished) throw new Error('inflated data ends early')
  const data = new Uint8Array(size)
  let at = 0
  for (const chunk of chunks) {
    data.set(chunk, at)
    at += chunk.length
  }
  return data
}
