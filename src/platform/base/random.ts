let source: () => number = Math.random

/** Replaces the source of random numbers; a test hands in `seeded(n)`. */
export function useRandom(next: () => number): void {
  source = next
}

/** A number from 0 up to, but not including, 1. */
export const random = (): number => source()

/** A whole number from 0 up to, but not including, `count`. */
export const randomInt = (count: number): number => Math.floor(source() * count)

/** A source of random numbers that gives the same numbers for the same seed. */
export function seeded(seed: number): () => number {
  let state = seed >>> 0
  return () => {
    state = (state + 0x6d2b79f5) >>> 0
    let t = state
    t = Math.imul(t ^ (t >>> 15), t | 1)
    t ^= t + Math.imul(t ^ (t >>> 7), t | 61)
    return ((t ^ (t >>> 14)) >>> 0) / 4294967296
  }
}
