import { getActivity } from '../../framework/services/activity-service'
import type { GameTreeNode } from '../../net/lobby/model/game-tree'
import { hasPlayMethod, PlayMethod } from './node-props'

/** False if the room is for eight hearts, and the player has been offered a wild card before he enters it. */
export function passesWildCardGate(fromScene: string, node: GameTreeNode | null): boolean {
  if (!node || !hasPlayMethod(node, PlayMethod.BHTTamblo)) return true
  return getActivity('EightWilds')?.checkWildCardBeforeStart(fromScene, node) ?? true
}
