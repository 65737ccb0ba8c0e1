import { opcodes as op } from '../../src/game218/client/global-def'
import { u16 } from '../../src/net/core/byte-archive'
import { PASS_MODES, TOP_UP } from '../content/offers'
import type { TableHost } from '../room/game-table'
import type { User } from '../users'

/** A loss of so many percent of the room's minimum is worth the offer of a rebate. */
const HEAVY_LOSS = 5

/**
 * Before the result is told, which shows it: passes top up who would have to leave the room, and each loser hears
 * what his app needs to offer a rebate.
 */
export function consoleLosers(host: TableHost, scores: readonly number[]): void {
  const { minBeans, roomMode } = host.rules
  for (const [chair, score] of scores.entries()) {
    const user = host.seat(chair)?.user
    if (!user || score >= 0) continue
    const isCovered = PASS_MODES.includes(roomMode) && user.profile.beans + score < minBeans
    const topUp = isCovered ? topUpOf(user, host.now()) : 0
    user.add('beans', topUp)
    // Also when it is nothing: apps go on showing the last one that they have heard of.
    host.send(chair, op.SUB_S_UNLIMITED_HAPPY_BEAN, user.id, topUp)
    host.send(chair, op.SUB_S_MIN_GAME_STAGE_COMEBACK, minBeans, score, u16(HEAVY_LOSS))
  }
}

/** The better pass counts. */
function topUpOf({ items }: User, now: number): number {
  const held = Object.entries(TOP_UP).filter(([pass]) => (items.get(Number(pass))?.expiry ?? 0) > now)
  return Math.max(0, ...held.map(([, coins]) => coins))
}
