import { twoDigits } from '../../framework/core/texts'
import { daysBetween } from '../../sdk/http/calendar'

export type SetName = 'odd' | 'even'

/**
 * The set of quests that is active at `now`. The two sets take turns every calendar day, and "even" is active on the
 * day of `begin`. Times are in milliseconds.
 */
export const liveSetAt = (begin: number, now: number): SetName => (daysBetween(begin, now) % 2 === 0 ? 'even' : 'odd')

/** Minutes and seconds, as in "90:00". */
export const minutesText = (seconds: number): string =>
  `${twoDigits(Math.floor(seconds / 60))}:${twoDigits(seconds % 60)}`
