import type { TableRules } from '../room/game-table'
import type { Round } from './round'
import { turnsAfter } from './seating'
import { settle } from './settlement'

/**
 * How many percent of the coins that a player had at the deal his app doesn't let him spend on items to throw. 0 where
 * nothing raises the stake, because there the room's minimum covers any loss.
 */
export const lockedPercent = ({ doubling, bombsCount }: TableRules): number => (doubling || bombsCount ? 50 : 0)

/**
 * The coins that a player must keep when he buys something during a hand: what he loses if his rivals finish first and
 * second, with the bombs and doublings so far. `isAtTable`: he buys something to throw at the table. The app can't show
 * that such a purchase was refused. So he must keep no more than `lockedPercent`, which the app itself doesn't let him
 * spend.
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
