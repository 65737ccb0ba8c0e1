import { GameDefine } from '../../src/net/defs/game-define'
import type { World } from './world'

const { GTI_ROOM, GTI_STATION, GT_NODE_OPT_FLAG_FAST_START: GROUP } = GameDefine
/** Added to the id of a room's node for that of its group. */
const GROUP_IDS = 10_000_000

/** Until it restarts, the lobby lists each room inside a group that is entered as one, as a large operator does. */
export function groupRooms({ server }: World): void {
  const { content } = server.backend.lobby
  if (content.nodes.some(({ option }) => option === GROUP)) return
  content.nodes = content.nodes.flatMap((node) => {
    if (node.type !== GTI_ROOM) return node
    const group = { ...node, id: GROUP_IDS + node.id, type: GTI_STATION, data: 0, option: GROUP }
    return [group, { ...node, parent: group.id }]
  })
}
