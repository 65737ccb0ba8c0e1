/** The pages of the window's controller "cFinger". */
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
  /** The most that he has paid at once, in yuan. */
  maxPay: number
}

/** Who watches many videos and doesn't pay is pointed to one more. */
export function fingerFor({ cards, hasAds, videosLeft, videosWatched, maxPay }: Seeker): Finger {
  if (cards > 0) return Finger.None
  if (!hasAds) return Finger.BuyWithoutAds
  return videosLeft > 0 && videosWatched >= 3 && maxPay <= 1 ? Finger.Video : Finger.Buy
}

export const MOST_CARDS = 99

/** How many cards a number or what was typed stands for. */
export const cardCount = (wish: number | string): number =>
  Math.min(MOST_CARDS, Math.max(1, Number.parseInt(String(wish), 10) || 1))
