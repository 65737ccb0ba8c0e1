/** The first extra is earned when so many videos are left, the second with the last one. */
const LEFT_AT_FIRST = 3

export interface Extra {
  mallId: number
  isTaken: boolean
}

export interface NextExtra extends Extra {
  /** Videos until it can be claimed. */
  missing: number
}

/** The extra reward that the player is on his way to; when he has both, the last. */
export function nextExtra(videosLeft: number, [first, second]: readonly Extra[]): NextExtra | null {
  if (!first) return null
  if (videosLeft > LEFT_AT_FIRST || !first.isTaken || !second)
    return { ...first, missing: Math.max(0, videosLeft - LEFT_AT_FIRST) }
  return { ...second, missing: videosLeft }
}
