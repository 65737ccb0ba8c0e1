import { AppConstant } from '../../framework/core/define'
import { GameDefine } from '../../net/defs/game-define'
import type { RoomInfo } from '../../net/lobby/model/room-info'

/** What a player carries. */
export interface Purse {
  readonly happybean: number
  readonly wealth: number
}

const { WEALTH_HPBEAN_RATIO, MAX_ROOM_SCORE } = AppConstant

export const countsCoins = (room: RoomInfo): boolean => room.getScoreType() === GameDefine.ST_HAPPYBEAN

export const currencyOfType = (purse: Purse, scoreType: number): number =>
  scoreType === GameDefine.ST_HAPPYBEAN ? purse.happybean : purse.wealth

/** What the room itself counts. */
export const roomCurrency = (purse: Purse, room: RoomInfo): number => currencyOfType(purse, room.getScoreType())

/** In coins, with all gold eggs exchanged. */
export const combinedCurrency = ({ happybean, wealth }: Purse): number => wealth * WEALTH_HPBEAN_RATIO + happybean

/** The most that he could bring to the room. */
export const reachableCurrency = (purse: Purse, room: RoomInfo): number =>
  countsCoins(room) ? combinedCurrency(purse) : purse.wealth

/** A room that names no maximum has only that of all rooms. */
export const ceilingOf = (room: RoomInfo): number => room.getMaxScore() || MAX_ROOM_SCORE

export const isInRange = (amount: number, room: RoomInfo): boolean =>
  amount >= room.getMinScore() && amount <= ceilingOf(room)

/** The gold eggs to offer for coins: enough for the target, if he has them. 0 when they don't get him in. */
export function eggsToSpend({ happybean, wealth }: Purse, minimum: number, target: number): number {
  const shortfall = minimum - happybean
  if (shortfall <= 0 || shortfall > wealth * WEALTH_HPBEAN_RATIO) return 0
  return Math.min(Math.ceil(Math.max(target - happybean, shortfall) / WEALTH_HPBEAN_RATIO), wealth)
}
