/** The button at which the window shows a pointing finger. The numbers are the states of the controller "cFinger". */
export enum Finger {
  None,
  Video,
  Buy,
  BuyWithoutAds,
}

export interface Seeker {
  cards: number
  hasAds: boolean
  videosLeft: number
  videosWatched: number
  /** The player's largest payment, in yuan. */
  maxPay: number
}

/**
 * The button at which the window shows a pointing finger. Players who watch many videos and hardly pay are shown the
 * button for another video.
 */
export function fingerFor({ cards, hasAds, videosLeft, videosWatched, maxPay }: Seeker): Finger {
  if (cards > 0) return Finger.None
  if (!hasAds) return Finger.BuyWithoutAds
  return videosLeft > 0 && videosWatched >= 3 && maxPay <= 1 ? Finger.Video : Finger.Buy
}

export const MOST_CARDS = 99

/** Turns the number of wild card items that the player has chosen or typed into a number from 1 to `MOST_CARDS`. */
export const cardCount = (wish: number | string): number =>
  Math.min(MOST_CARDS, Math.max(1, Number.parseInt(String(wish), 10) || 1))
