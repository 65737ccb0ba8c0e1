import { opcodes as op } from '../../src/game218/client/global-def'
import { u16 } from '../../src/net/core/byte-archive'
import { PASS_MODES, TOP_UP } from '../content/offers'
import type { TableHost } from '../room/game-table'
import type { User } from '../users'

/** If a player loses at least this many percent of the room's minimum, the app offers him a rebate. */
const HEAVY_LOSS = 5

/**
 * Tops up the coins of each loser whose loss leaves him too few coins for the room, if he holds a pass. A pass is an
 * item that works only in the rooms of `PASS_MODES`. Also tells each loser's app what the app needs to offer a rebate.
 * Call this before the result is sent, because the result shows the coins.
 */
export function consoleLosers(host: TableHost, scores: readonly number[]): void {
  const { minBeans, roomMode } = host.rules
  for (const [chair, score] of scores.entries()) {
    const user = host.seat(chair)?.user
    if (!user || score >= 0) continue
    const isCovered = PASS_MODES.includes(roomMode) && user.profile.beans + score < minBeans
    const topUp = isCovered ? topUpOf(user, host.now()) : 0
    user.add('beans', topUp)
    // Sends the amount even if it is 0. Without this message, the app would show the amount of an earlier hand again.
    host.send(chair, op.SUB_S_UNLIMITED_HAPPY_BEAN, user.id, topUp)
    host.send(chair, op.SUB_S_MIN_GAME_STAGE_COMEBACK, minBeans, score, u16(HEAVY_LOSS))
  }
}

/** The coins that the user's pass gives him; 0 without a pass. If he holds two passes, only the better one counts. */
function topUpOf({ items }: User, now: number): number {
  const held = Object.entries(TOP_UP).filter(([pass]) => (items.get(Number(pass))?.expiry ?? 0) > now)
  return Math.max(0, ...held.map(([, coins]) => coins))
}
