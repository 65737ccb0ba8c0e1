import { GameDefine } from '../../src/net/defs/game-define'
import type { World } from './world'

const { GTI_ROOM, GTI_STATION, GT_NODE_OPT_FLAG_FAST_START: GROUP } = GameDefine
/** The id of a group's node is that of its room's node plus this. */
const GROUP_IDS = 10_000_000

/**
 * Puts each room in the lobby's list into a group, as a large operator does. The player enters the group in place of
 * the room. When the lobby restarts, the groups are gone.
 */
export function groupRooms({ server }: World): void {
  const { content } = server.backend.lobby
  if (content.nodes.some(({ option }) => option === GROUP)) return
  content.nodes = content.nodes.flatMap((node) => {
    if (node.type !== GTI_ROOM) return node
    const group = { ...node, id: GROUP_IDS + node.id, type: GTI_STATION, data: 0, option: GROUP }
    return [group, { ...node, parent: group.id }]
  })
}
