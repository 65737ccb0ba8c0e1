import { getActivity } from '../../framework/services/activity-service'
import type { GameTreeNode } from '../../net/lobby/model/game-tree'
import { hasPlayMethod, PlayMethod } from './node-props'

/** False if the player wants to play "eight hearts", and is first offered a wild card. */
export function passesWildCardGate(fromScene: string, node: GameTreeNode | null): boolean {
  if (!node || !hasPlayMethod(node, PlayMethod.BHTTamblo)) return true
  return getActivity('EightWilds')?.checkWildCardBeforeStart(fromScene, node) ?? true
}
