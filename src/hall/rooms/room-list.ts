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
  /** The game's node. Missing if the game tree hasn't arrived yet. */
  roomNode?: GameTreeNode | null
  /** The play method (variant of the game) whose tab is open at first. */
  playMethod?: string
  /** The play methods (variants of the game) that get a tab. If the list is left out, every play method gets a tab. */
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

/**
 * The nodes that get a tab: the stations, which are groups of rooms, and before them the game itself if it has rooms
 * outside the stations.
 */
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

/**
 * The room list's card for the highest room that the player has enough coins for. If he has too few for every room, the
 * first card.
 */
export function bestCard(cards: readonly RoomCard[], coins: number): RoomCard | undefined {
  const reached = cards.filter(({ room }) => room.getMinScore() <= coins)
  return reached.sort((a, b) => b.room.getMinScore() - a.room.getMinScore())[0] ?? cards[0]
}
