import { getActivity } from '../../framework/services/activity-service'
import type { GameTreeNode } from '../../net/lobby/model/game-tree'
import { hasPlayMethod, PlayMethod } from './node-props'

/** False when the room is one of eight hearts and the player was shown the wild cards to buy instead. */
export function passesWildCardGate(fromScene: string, node: GameTreeNode | null): boolean {
  if (!node || !hasPlayMethod(node, PlayMethod.BHTTamblo)) return true
  return getActivity('EightWilds')?.checkWildCardBeforeStart(fromScene, node) ?? true
}
