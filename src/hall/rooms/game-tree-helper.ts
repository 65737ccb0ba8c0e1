import { define } from '../../framework/core/define'
import { configMgr } from '../../framework/managers/config-mgr'
import type { GameTreeNode } from '../../net/lobby/model/game-tree'
import { theObjectMgr } from '../../net/lobby/model/object-mgr'
import {
  childrenOf,
  descendantsOf,
  getRawRoomInfo,
  hasPlayMethod,
  isCategory,
  isRoom,
  isStation,
  PlayMethod,
  playMethodOf,
  roomTypeOf,
} from './node-props'
import { ceilingOf } from './purse'

export interface RoomRecommend {
  name: string
  minRequest: number
  maxRequest: number
  /** How many coins the player should have after he has exchanged eggs (`wealth`) for coins to enter this room. */
  targetConvertNum?: number
}

const UIIMG_MASK = 100000
const RELIEF_BROKEN_LINE_FALLBACK = 60000

/**
 * Reads the game tree, in which the lobby lists its games and rooms. Without a `gameId`, the app's own game is used.
 */
export const GameTreeHelper = {
  getGameTreeNode: (gameId?: number): GameTreeNode | null =>
    theObjectMgr.getGameTreeNodeByGameId(gameId || define.GameId),

  /** The root of the tree that holds the game. */
  getMainTreeNode(gameId?: number): GameTreeNode | null {
    let top = GameTreeHelper.getGameTreeNode(gameId)
    for (let above = top; above; above = above.getParent()) top = above
    return top
  },

  /**
   * The first room of a play method, which is a variant of the game. If the game doesn't have this variant, the game's
   * own node.
   */
  findNodeByPlayMethod(gameId: number, playMethod: string): GameTreeNode | null {
    const game = GameTreeHelper.getGameTreeNode(gameId)
    const node = game && childrenOf(game).find((child) => hasPlayMethod(child, playMethod))
    if (!node) return game
    return isStation(node) || isCategory(node) ? (node.getChild(0) ?? node) : node
  },

  getPlayMethodByNode: playMethodOf,

  getGameIconId: (id: number): number => id % 100000000,

  /** Returns the number in the names of the pictures on a station's tab. A station is a group of rooms. */
  getStationTabIconId(node: GameTreeNode, gameId?: number): number {
    const method = playMethodOf(node)
    if (method >= 1 && method <= 99) return 100 * (gameId || define.GameId) + method
    return GameTreeHelper.getGameIconId(node.getUiBehaveId())
  },

  /**
   * Splits the number that the lobby gives a room for its look (`behave`) into four numbers of two digits. `roomId` is
   * the style of the room's card.
   */
  parseRoomBehave(behave: number) {
    const pairAt = (place: number) => Math.floor(behave / place) % 100
    return { roomId: pairAt(1), roomBgId: pairAt(100), flagId: pairAt(UIIMG_MASK), cornorId: pairAt(UIIMG_MASK * 100) }
  },

  getRoomRecommend(node: GameTreeNode, gameId?: number): RoomRecommend | null {
    const games = configMgr.getConfig<Record<number, Record<string, RoomRecommend>>>('roomRecommend_hb20')
    return games?.[gameId || define.GameId]?.[`${playMethodOf(node)}+${roomTypeOf(node)}`] ?? null
  },

  getRoomHpBeanTargetConvertNum(node: GameTreeNode, gameId?: number): number {
    const room = getRawRoomInfo(node)
    const recommended = GameTreeHelper.getRoomRecommend(node, gameId)?.targetConvertNum
    return recommended || (room ? Math.min(2 * room.getMinScore(), ceilingOf(room)) : 0)
  },

  /**
   * The lowest number of coins with which a player can enter a classic room. A player with fewer coins gets free coins
   * (relief).
   */
  getReliefBrokenLine(): number {
    const game = GameTreeHelper.getGameTreeNode()
    const minimums = (game ? descendantsOf(game) : [])
      .filter((node) => isRoom(node) && hasPlayMethod(node, PlayMethod.ClassicTamblo))
      .map((node) => getRawRoomInfo(node)?.getMinScore() ?? 0)
      .filter((minimum) => minimum > 0)
    return minimums.length > 0 ? Math.min(...minimums) : RELIEF_BROKEN_LINE_FALLBACK
  },
}
