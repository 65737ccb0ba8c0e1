import type { TableRules } from '../room/game-table'
import type { Round } from './round'
import { turnsAfter } from './seating'
import { settle } from './settlement'

/**
 * During a hand, this percentage of the coins that a player had at the deal is locked. The app doesn't let the player
 * spend locked coins on items to throw. Nothing is locked in rooms where nothing raises the stake, because there the
 * room's minimum covers any loss.
 */
export const lockedPercent = ({ doubling, bombsCount }: TableRules): number => (doubling || bombsCount ? 50 : 0)

/**
 * The coins that a player must keep when he buys something during a hand. These coins cover his loss if his rivals
 * finish first and second, with the bombs and doublings so far. If he buys an item to throw at his table (`isAtTable`),
 * he never has to keep more than `lockedPercent` of the coins that he had at the deal. The app checks only this limit,
 * and couldn't show a refusal by the server.
 */
export function heldCoins(rules: TableRules, round: Round, chair: number, isAtTable: boolean): number {
  const { order } = round.hand
  const ranks = order.map((_, each) => [4, 1, 3, 2][turnsAfter(order, chair, each)]!)
  const { scores } = settle(ranks, order, {
    base: rules.baseScore * (1 + round.bombs),
    doublings: round.doubling.factors,
    purses: order.map(() => Number.POSITIVE_INFINITY),
  })
  const worstLoss = -scores[chair]!
  return isAtTable ? Math.min(worstLoss, (round.startBeans[chair]! * lockedPercent(rules)) / 100) : worstLoss
}
