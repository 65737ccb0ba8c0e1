import { durationOf, twoDigits } from '../../framework/core/texts'

/** The number of days on which the pack gives rewards. */
export const DAYS = 3

export interface Facts {
  boughtEarlierOffer: boolean
  bought: boolean
  isDiscounted: boolean
  /** Whether the player has the item that comes with the pack. An expired item doesn't count. */
  mayClaim: boolean
  /** When the reward of the last day was claimed. */
  completed: 'not' | 'today' | 'earlier'
  /** The state of the daily check-in by which the player claims the pack's rewards. Null if there is no check-in. */
  signin: { isSignedToday: boolean; hasClaimable: boolean } | null
}

export type Stage = 'closed' | 'discounted' | 'normal' | 'claiming' | 'completed' | 'over'

export interface Standing {
  stage: Stage
  hasEntry: boolean
  popsUp: boolean
  hasBadge: boolean
}

function stageOf({ boughtEarlierOffer, bought, isDiscounted, mayClaim, completed }: Facts): Stage {
  if (boughtEarlierOffer) return 'closed'
  if (!bought) return isDiscounted ? 'discounted' : 'normal'
  if (!mayClaim || completed === 'earlier') return 'over'
  return completed === 'today' ? 'completed' : 'claiming'
}

/** How far the player has come with the offer, and whether he sees the activity's button, a popup and a red dot. */
export function standingOf(facts: Facts): Standing {
  const { bought, signin } = facts
  const stage = stageOf(facts)
  const hasEntry = stage !== 'closed' && stage !== 'over'
  const isDue = stage === 'claiming' && !signin?.isSignedToday
  return {
    stage,
    hasEntry,
    popsUp: hasEntry && (!bought || (signin !== null && (isDue || signin.hasClaimable))),
    hasBadge: stage === 'discounted' || isDue,
  }
}

/**
 * Seconds until the discount ends; null if it is over. The discount begins when the player first sees the offer. Until
 * then, `firstOpenTime` is 0.
 */
export function discountLeft(firstOpenTime: number, minutes: number, now: number): number | null {
  if (firstOpenTime === 0) return minutes * 60
  const left = minutes * 60 - (now - firstOpenTime)
  return minutes > 0 && left >= 0 ? left : null
}

/** Seconds as a text: "2天 23:41:08", or "23:41:08" for less than a day. */
export function formatTime2Str(left: number): string {
  const { days, hours, minutes, seconds } = durationOf(Math.max(0, left))
  const time = [hours, minutes, seconds].map(twoDigits).join(':')
  return days > 0 ? `${days}天 ${time}` : time
}
