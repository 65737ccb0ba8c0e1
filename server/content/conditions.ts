import { activeStarContent } from '../../assets/config/activeStar.json'
import { liveSetAt, type SetName } from '../../src/activities/active-star/star-rules'
import type { User } from '../users'
import { ITEM } from './items'
import { BROKEN_LINE, highestMinimumUpTo } from './rooms'

/**
 * Whether a user may have an offer, or the reward of a quest. The app checks the same before it offers them, and no
 * condition here may be stricter. `now` is in milliseconds. When the user buys several of an item at once, the
 * condition must hold for the last one too: `gained` is the coins that the others have given him by then.
 */
export type Condition = (user: User, now: number, gained?: number) => boolean

/**
 * The user has too few coins for any room. Coins in his bank also count, because the app would first send him there.
 */
export const isBroke: Condition = ({ profile, bank }, _, gained = 0) =>
  profile.beans + gained < BROKEN_LINE && bank.beans === 0

/** There is a room that a player with `coins` coins could enter, but this user has too few for it. */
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

/** Whether today is a day of this set of star quests. The sets "odd" and "even" take turns by days. */
export const isDayOf =
  (set: SetName): Condition =>
  (_, now) =>
    liveSetAt(activeStarContent.beginTime * 1000, now) === set
