import { activeStarContent } from '../../assets/config/activeStar.json'
import { liveSetAt, type SetName } from '../../src/activities/active-star/star-rules'
import type { User } from '../users'
import { ITEM } from './items'
import { BROKEN_LINE, highestMinimumUpTo } from './rooms'

/**
 * Whether a user may have an offer, or the reward of a quest. The app checks the same before it shows them, and no
 * condition here may be stricter than the app's. `now` is in milliseconds. If a user buys an item three times at once,
 * the condition must still hold for the third one: `gained` is the coins that the first two have given him.
 */
export type Condition = (user: User, now: number, gained?: number) => boolean

/** The user has too few coins for any room, and none in his bank, where the app would send him first. */
export const isBroke: Condition = ({ profile, bank }, _, gained = 0) =>
  profile.beans + gained < BROKEN_LINE && bank.beans === 0

/** The user has too few coins for the best room that a player with `coins` coins could enter. */
export const lacksUpTo =
  (coins: number): Condition =>
  ({ profile }, _, gained = 0) =>
    profile.beans + gained < highestMinimumUpTo(coins)

export const holds =
  (itemId: number): Condition =>
  ({ items }, now) =>
    (items.get(itemId)?.expiry ?? 0) * 1000 > now

export const isLongAbsence = (days: number): boolean => days > 45

/**
 * The user has come back after a long absence: true on the day of his return, and while he holds the item for
 * returners.
 */
export const hasReturned: Condition = (user, now) =>
  isLongAbsence(user.labels.PT_USER_LAST_LOGIN_TIME_1D_1D_D_O ?? 0) || holds(ITEM.returner)(user, now)

/** Whether it is the turn of this set of star quests today. The two sets, "odd" and "even", alternate day by day. */
export const isDayOf =
  (set: SetName): Condition =>
  (_, now) =>
    liveSetAt(activeStarContent.beginTime * 1000, now) === set
