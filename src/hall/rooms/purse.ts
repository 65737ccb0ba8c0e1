import { AppConstant } from '../../framework/core/define'
import { GameDefine } from '../../net/defs/game-define'
import type { RoomInfo } from '../../net/lobby/model/room-info'

/** The player's balances in the two currencies that rooms are played for: coins (`happybean`) and eggs (`wealth`). */
export interface Purse {
  readonly happybean: number
  readonly wealth: number
}

const { WEALTH_HPBEAN_RATIO, MAX_ROOM_SCORE } = AppConstant

export const countsCoins = (room: RoomInfo): boolean => room.getScoreType() === GameDefine.ST_HAPPYBEAN

export const currencyOfType = (purse: Purse, scoreType: number): number =>
  scoreType === GameDefine.ST_HAPPYBEAN ? purse.happybean : purse.wealth

/** The player's balance in the currency that the room is played for. */
export const roomCurrency = (purse: Purse, room: RoomInfo): number => currencyOfType(purse, room.getScoreType())

/** How many coins the player would have after exchanging all his eggs (`wealth`) for coins. */
export const combinedCurrency = ({ happybean, wealth }: Purse): number => wealth * WEALTH_HPBEAN_RATIO + happybean

/**
 * The highest balance that the player could have when he enters the room. If the room is played for coins, this
 * includes the coins that he could get for all his eggs (`wealth`).
 */
export const reachableCurrency = (purse: Purse, room: RoomInfo): number =>
  countsCoins(room) ? combinedCurrency(purse) : purse.wealth

/** The highest balance with which a player may enter the room. */
export const ceilingOf = (room: RoomInfo): number => room.getMaxScore() || MAX_ROOM_SCORE

export const isInRange = (amount: number, room: RoomInfo): boolean =>
  amount >= room.getMinScore() && amount <= ceilingOf(room)

/**
 * How many eggs (`wealth`) the player is asked to exchange: enough for `target` coins, or else all his eggs. 0 if he
 * already has `minimum` coins, or if even all his eggs don't bring his balance up to `minimum`.
 */
export function eggsToSpend({ happybean, wealth }: Purse, minimum: number, target: number): number {
  const shortfall = minimum - happybean
  if (shortfall <= 0 || shortfall > wealth * WEALTH_HPBEAN_RATIO) return 0
  return Math.min(Math.ceil(Math.max(target - happybean, shortfall) / WEALTH_HPBEAN_RATIO), wealth)
}
