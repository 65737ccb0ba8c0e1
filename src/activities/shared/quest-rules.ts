import type { Quest } from '../../framework/managers/quest'
import { dayStart } from '../../sdk/http/calendar'

const UNTIL_NEXT_DAY = 1

/** Whether the time for claiming it is over: so many seconds after the midnight that follows its beginning. */
export function isExpired(
  { updateTime, timeLimitType, timeLimitValue }: Pick<Quest, 'updateTime' | 'timeLimitType' | 'timeLimitValue'>,
  now: number,
): boolean {
  if (!updateTime || timeLimitType !== UNTIL_NEXT_DAY || !timeLimitValue) return false
  return dayStart(updateTime * 1000, 1) + timeLimitValue * 1000 <= now
}

/** A list's own order, with what has been claimed at its end. */
export const openFirst = ({ sort, rewarded }: Pick<Quest, 'sort' | 'rewarded'>): number => sort + (rewarded ? 1000 : 0)
