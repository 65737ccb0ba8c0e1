import { ServiceCenter } from '../../framework/core/service-center'
import type { GameTreeNode } from '../../net/lobby/model/game-tree'
import { hasPlayMethod, PlayMethod } from './node-props'

/** False when the room is one of eight hearts and the player was shown the wild cards to buy instead. */
export function passesWildCardGate(fromScene: string, node: GameTreeNode | null): boolean {
  if (!node || !hasPlayMethod(node, PlayMethod.BHTTamblo)) return true
  const activity = ServiceCenter.instance.getService('ActivityService')?.getActivity('EightWilds')
  return activity?.checkWildCardBeforeStart(fromScene, node) ?? true
}
