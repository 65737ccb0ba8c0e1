import { activeStarContent } from '../../assets/config/activeStar.json'
import { liveSetAt, type SetName } from '../../src/activities/active-star/star-rules'
import type { User } from '../users'
import { ITEM } from './items'
import { BROKEN_LINE, highestMinimumUpTo } from './rooms'

/**
 * Who may have an offer or a quest's reward. None asks more than the app does before it offers it. Milliseconds.
 * `gained` are the coins that he has from the first ones when he asks for several at once.
 */
export type Condition = (user: User, now: number, gained?: number) => boolean

/** The app sends who has coins in the bank there first. */
export const isBroke: Condition = ({ profile, bank }, _, gained = 0) =>
  profile.beans + gained < BROKEN_LINE && bank.beans === 0

/** There is a room that he can't afford, and that so many coins would open. */
export const lacksUpTo =
  (coins: number): Condition =>
  ({ profile }, _, gained = 0) =>
    profile.beans + gained < highestMinimumUpTo(coins)

export const holds =
  (itemId: number): Condition =>
  ({ items }, now) =>
    (items.get(itemId)?.expiry ?? 0) * 1000 > now

export const isLongAbsence = (days: number): boolean => days > 45

/** On the day of his return, and while the welfare that he has taken then lasts. */
export const hasReturned: Condition = (user, now) =>
  isLongAbsence(user.labels.PT_USER_LAST_LOGIN_TIME_1D_1D_D_O ?? 0) || holds(ITEM.returner)(user, now)

/** The two sets of star quests take turns by days. */
export const isDayOf =
  (set: SetName): Condition =>
  (_, now) =>
    liveSetAt(activeStarContent.beginTime * 1000, now) === set
