import { getActivity } from '../../framework/services/activity-service'
import type { GameTreeNode } from '../../net/lobby/model/game-tree'
import { hasPlayMethod, PlayMethod } from './node-props'

/**
 * Whether the player can enter the room at once. False if he is first offered an item that gives him one more wild
 * card, which happens only in the game's variant "eight hearts".
 */
export function passesWildCardGate(fromScene: string, node: GameTreeNode | null): boolean {
  if (!node || !hasPlayMethod(node, PlayMethod.BHTTamblo)) return true
  return getActivity('EightWilds')?.checkWildCardBeforeStart(fromScene, node) ?? true
}
