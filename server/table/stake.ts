import type { TableRules } from '../room/game-table'
import type { Round } from './round'
import { turnsAfter } from './seating'
import { settle } from './settlement'

/**
 * The share of his coins at the deal that a player's app keeps him from spending on props. The room's minimum is enough
 * where nothing raises the stake.
 */
export const lockedPercent = ({ doubling, bombsCount }: TableRules): number => (doubling || bombsCount ? 50 : 0)

/**
 * What he loses if his rivals finish first and second, with the bombs and doublings so far. What is bought at the table
 * gets no answer that an app could show, so for that no more is held than the app keeps by itself.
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
