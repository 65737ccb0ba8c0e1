import { AppConstant, define } from '../../framework/core/define'
import type { GameTreeNode } from '../../net/lobby/model/game-tree'
import type { RoomInfo } from '../../net/lobby/model/room-info'
import {
  getRawRoomInfo,
  hasTag,
  PLAY_METHOD_NAMES,
  playMethodOf,
  ROOM_TYPE_NAMES,
  RoomTag,
  roomTypeOf,
} from './node-props'
import { ceilingOf } from './purse'

const WAN = 10000
const YI = 100000000

function amountText(amount: number): string {
  if (amount >= YI) return `${Math.floor(amount / YI)}亿`
  return amount >= WAN ? `${Math.floor(amount / WAN)}万` : String(amount)
}

/** The balance that a player needs for the room, such as "1万-10万". */
export function conditionText(room: RoomInfo): string {
  const from = amountText(room.getMinScore())
  return ceilingOf(room) === AppConstant.MAX_ROOM_SCORE ? `${from}以上` : `${from}-${amountText(room.getMaxScore())}`
}

export function baseScoreText(node: GameTreeNode, room: RoomInfo): string {
  const score = Number(/\d+/.exec(room.getDisplayField1())?.[0] ?? 0)
  const text = score >= WAN ? `${Math.floor(score / (WAN / 10)) / 10}万` : String(score)
  return hasTag(node, RoomTag.FLOAT_BASE_SCORE) ? `${text}起` : text
}

/** The game's variant (play method) and the level of the room to which the fast start leads. */
export function fastStartLabel(node: GameTreeNode | null): string {
  if (!node) return '随机房间'
  const methods = PLAY_METHOD_NAMES[getRawRoomInfo(node)?.getGameId() ?? define.GameId]
  return `${methods?.[playMethodOf(node)] ?? ''}.${ROOM_TYPE_NAMES[roomTypeOf(node)] ?? ''}`
}
