import { opcodes as op } from '../../src/game218/client/global-def'
import { u16 } from '../../src/net/core/byte-archive'
import { PASS_MODES, TOP_UP } from '../content/offers'
import type { TableHost } from '../room/game-table'
import type { User } from '../users'

/** A loss of at least this many percent of the room's minimum makes the app offer a rebate. */
const HEAVY_LOSS = 5

/**
 * Gives coins to losers who have a pass and would have too few coins for the room, and tells each loser's app what it
 * needs to offer a rebate. Call this before the result is sent, because the result shows the coins.
 */
export function consoleLosers(host: TableHost, scores: readonly number[]): void {
  const { minBeans, roomMode } = host.rules
  for (const [chair, score] of scores.entries()) {
    const user = host.seat(chair)?.user
    if (!user || score >= 0) continue
    const isCovered = PASS_MODES.includes(roomMode) && user.profile.beans + score < minBeans
    const topUp = isCovered ? topUpOf(user, host.now()) : 0
    user.add('beans', topUp)
    // Sent even when it is 0, because the app would otherwise show the last top-up again.
    host.send(chair, op.SUB_S_UNLIMITED_HAPPY_BEAN, user.id, topUp)
    host.send(chair, op.SUB_S_MIN_GAME_STAGE_COMEBACK, minBeans, score, u16(HEAVY_LOSS))
  }
}

/** The top-up of the better pass that the user holds; 0 when he has none. */
function topUpOf({ items }: User, now: number): number {
  const held = Object.entries(TOP_UP).filter(([pass]) => (items.get(Number(pass))?.expiry ?? 0) > now)
  return Math.max(0, ...held.map(([, coins]) => coins))
}
