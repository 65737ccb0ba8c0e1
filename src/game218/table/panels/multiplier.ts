import type { HandEnd, HandEndPlayer } from '../../client/settlement'

export type Multipliers = Pick<HandEnd, 'bombTimes' | 'rate' | 'rivalDoubles'> & {
  playerData: Pick<HandEndPlayer, 'type' | 'doubleTimes'>[]
}

/**
 * The factor by which a player's base score was multiplied: the product of the bombs, the player's own doubling, the
 * mean of his rivals' doublings, and the factor for the places in which the players finished.
 */
export function totalMultiplier(end: Multipliers, { type, doubleTimes }: Multipliers['playerData'][number]): number {
  const ours = end.playerData.filter((player) => player.type !== 0).map((player) => player.doubleTimes)
  const [first = 1, second = 1] = type === 0 ? ours : end.rivalDoubles
  return ((end.bombTimes * doubleTimes * (first + second)) / 2) * (end.rate ?? 1)
}
