import { GameDefine } from '../../net/defs/game-define'
import { GameTreeNode } from '../../net/lobby/model/game-tree'
import { RoomInfo } from '../../net/lobby/model/room-info'

// Builds game trees for tests. Nested calls make nested nodes.

interface Marks {
  props?: string
  option?: number
}

let lastId = 0

export function node(type: number, name: string, { props = '', option = 0 }: Marks, children: GameTreeNode[] = []) {
  const made = new GameTreeNode(++lastId)
  made.setType(type)
  made.setName(name)
  made.setOption(option)
  made.setExtendProperties(props)
  for (const child of children) made.addChild(child)
  return made
}

export const game = (...children: GameTreeNode[]) => node(GameDefine.GTI_GAME, 'game', {}, children)

export const station = (name: string, marks: Marks, ...children: GameTreeNode[]) =>
  node(GameDefine.GTI_STATION, name, marks, children)

export type RoomMarks = Marks & Partial<RoomInfo>

/**
 * An open room of game 218, played for coins. Its id, `mode`, is the play method followed by one digit for the room
 * type.
 */
export function room(mode: number, { props = '', option, ...values }: RoomMarks = {}): GameTreeNode {
  const marks = { option, props: `PlayMethod=${Math.floor(mode / 10)}&RoomType=${mode % 10}&${props}` }
  const made = node(GameDefine.GTI_ROOM, String(mode), marks)
  const usual = { gameId: 218, scoreType: GameDefine.ST_HAPPYBEAN, maxCapacity: 100, maxScore: 2100000000 }
  made.setItemPtr(Object.assign(new RoomInfo(mode), usual, values))
  return made
}
