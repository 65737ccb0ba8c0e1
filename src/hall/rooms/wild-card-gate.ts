import { getActivity } from '../../framework/services/activity-service'
import type { GameTreeNode } from '../../net/lobby/model/game-tree'
import { hasPlayMethod, PlayMethod } from './node-props'

/**
 * False if the room's play method is "eight hearts" and the player is first offered an item that gives him one more
 * wild card.
 */
export function passesWildCardGate(fromScene: string, node: GameTreeNode | null): boolean {
  if (!node || !hasPlayMethod(node, PlayMethod.BHTTamblo)) return true
  return getActivity('EightWilds')?.checkWildCardBeforeStart(fromScene, node) ?? true
}
