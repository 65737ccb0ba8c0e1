import { dayStart } from '../../src/sdk/http/calendar'
import type { Account } from '../accounts'
import { cardOf } from '../content/month-cards'
import { levelOf } from '../content/vip'

/**
 * The highest VIP level that the player has today from a month card; 0 for none. A month card gives the player its
 * level only on a day on which he has claimed the card's reward.
 */
const lentLevel = ({ goods }: Account, now: number): number =>
  Math.max(0, ...[...goods.cards].map(([id, card]) => (card.lastReturn >= dayStart(now) && cardOf(id)?.vip) || 0))

/**
 * Sets a player's VIP level: the level that he has reached by his points, or one that a month card lends him until
 * midnight.
 */
export function updateVipLevel(account: Account, now: number): void {
  const { user } = account
  const lent = lentLevel(account, now)
  const frozen = user.vip.frozen || user.vip.expiry * 1000 <= now
  const level = frozen && lent ? lent : Math.max(levelOf(user.vip.point), lent)
  const expiry = Math.max(user.vip.expiry, lent && dayStart(now, 1) / 1000)
  user.vip.frozen = frozen
  if (level === user.vip.level && expiry === user.vip.expiry) return
  user.changeVip({ level, expiry })
  user.change({ vipGrade: level })
}
