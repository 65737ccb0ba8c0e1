import { activeStarContent } from '../../assets/config/activeStar.json'
import { liveSetAt, type SetName } from '../../src/activities/active-star/star-rules'
import type { User } from '../users'
import { ITEM } from './items'
import { BROKEN_LINE, highestMinimumUpTo } from './rooms'

/**
 * Whether a user may have an offer, or the reward of a quest. A condition must not be stricter than the app's own
 * check, or the app would show offers that the server refuses.
 * - `now`: in milliseconds.
 * - `gained`: the coins that the user gets from all but the last item, if he buys several of an item at once. The
 *   condition must hold even for the last one.
 */
export type Condition = (user: User, now: number, gained?: number) => boolean

/**
 * The user has too few coins for any room, and no coins in his bank. With coins in the bank he isn't broke, because the
 * app sends him to the bank first.
 */
export const isBroke: Condition = ({ profile, bank }, _, gained = 0) =>
  profile.beans + gained < BROKEN_LINE && bank.beans === 0

/**
 * Whether the user has too few coins for a certain room. This room is the highest one that a player with `coins` coins
 * may enter.
 */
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

/**
 * Whether the star quests of this set are open today. There are two sets, "odd" and "even", which take turns day by
 * day.
 */
export const isDayOf =
  (set: SetName): Condition =>
  (_, now) =>
    liveSetAt(activeStarContent.beginTime * 1000, now) === set
