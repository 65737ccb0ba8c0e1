import type { Quest } from '../../framework/managers/quest'
import { dayStart } from '../../sdk/http/calendar'

const UNTIL_NEXT_DAY = 1

/**
 * Whether it is too late to claim the quest's reward. The time ends `timeLimitValue` seconds after the midnight that
 * follows `updateTime`.
 */
export function isExpired(
  { updateTime, timeLimitType, timeLimitValue }: Pick<Quest, 'updateTime' | 'timeLimitType' | 'timeLimitValue'>,
  now: number,
): boolean {
  if (!updateTime || timeLimitType !== UNTIL_NEXT_DAY || !timeLimitValue) return false
  return dayStart(updateTime * 1000, 1) + timeLimitValue * 1000 <= now
}

/** The number by which a list of quests is sorted. Quests whose reward was claimed come last. */
export const questOrder = ({ sort, rewarded }: Pick<Quest, 'sort' | 'rewarded'>): number => sort + (rewarded ? 1000 : 0)
