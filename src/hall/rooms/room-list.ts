import { GameDefine } from '../../net/defs/game-define'
import type { GameTreeNode } from '../../net/lobby/model/game-tree'
import type { RoomInfo } from '../../net/lobby/model/room-info'
import {
  childrenOf,
  getRawRoomInfo,
  hasPlayMethod,
  isCategory,
  isFastStart,
  isHidden,
  isRoom,
  isStation,
} from './node-props'

/** What the room list is asked to show. */
export interface RoomListRequest {
  gameId: number
  /** The game's node; none while the tree is on its way. */
  roomNode?: GameTreeNode | null
  /** The tab to begin with. */
  playMethod?: string
  /** Only these, in this order. */
  playMethods?: string[]
  fromScene?: string
}

export interface RoomCard {
  node: GameTreeNode
  room: RoomInfo
}

function isEnteredDirectly(node: GameTreeNode): boolean {
  if (isStation(node)) return isFastStart(node)
  const room = isRoom(node) && getRawRoomInfo(node)
  return !!room && room.getScoreType() !== GameDefine.ST_MATCH
}

/** A tab for each station. Rooms that hang on the game itself have the game as their tab, before all others. */
export function tabsOf(game: GameTreeNode, channel: string, methods: readonly string[] = []): GameTreeNode[] {
  const children = childrenOf(game).filter(
    (child) =>
      !isHidden(child, channel) && (methods.length === 0 || methods.some((each) => hasPlayMethod(child, each))),
  )
  const stations = children.filter((child) => isStation(child) && !isFastStart(child))
  const listed = methods.flatMap((method) => stations.findLast((station) => hasPlayMethod(station, method)) ?? [])
  const own = children.some(isEnteredDirectly) && !isCategory(game) ? [game] : []
  return [...own, ...(methods.length > 0 ? listed : stations)]
}

export function cardsOf(tab: GameTreeNode, channel: string): RoomCard[] {
  return childrenOf(tab).flatMap((node) => {
    const room = getRawRoomInfo(node)
    return room && !isHidden(node, channel) ? [{ node, room }] : []
  })
}

/** The highest room that the coins reach, else the first. */
export function bestCard(cards: readonly RoomCard[], coins: number): RoomCard | undefined {
  const reached = cards.filter(({ room }) => room.getMinScore() <= coins)
  return reached.sort((a, b) => b.room.getMinScore() - a.room.getMinScore())[0] ?? cards[0]
}
