/**
 * When only this many of today's videos are left, the player has earned the first extra reward. He earns the second
 * when no video is left.
 */
const LEFT_AT_FIRST = 3

export interface Extra {
  mallId: number
  isTaken: boolean
}

export interface NextExtra extends Extra {
  /** How many videos the player must still watch for this reward. */
  missing: number
}

/** The extra reward that the player gets next. If he has already taken both extra rewards, this is the second one. */
export function nextExtra(videosLeft: number, [first, second]: readonly Extra[]): NextExtra | null {
  if (!first) return null
  if (videosLeft > LEFT_AT_FIRST || !first.isTaken || !second)
    return { ...first, missing: Math.max(0, videosLeft - LEFT_AT_FIRST) }
  return { ...second, missing: videosLeft }
}
