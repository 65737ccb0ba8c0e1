import { GameDefine } from '../../net/defs/game-define'
import type { GameTreeNode } from '../../net/lobby/model/game-tree'
import { theObjectMgr } from '../../net/lobby/model/object-mgr'
import type { RoomInfo } from '../../net/lobby/model/room-info'
import { TOVI } from '../../sdk/core/service'
import { define } from '../core/define'
import { laterSingletons } from '../core/later-singletons'
import { logger } from '../core/logger'

const { GTI_CATEGORY, GTI_STATION, GTI_ROOM, GT_NODE_OPT_SHOW_GAMEBOX } = GameDefine

/** A room counts as full when this share of its places is taken. */
const FULL = 0.8

const childrenOf = (node: GameTreeNode): GameTreeNode[] => node.map((child) => child)
const roomOf = (node: GameTreeNode) => (node.getType() === GTI_ROOM ? (node.getItemPtr() as RoomInfo | null) : null)

function decoded(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** Finds rooms in the game tree, in which the lobby lists its games, their stations (groups of rooms) and the rooms. */
class GameTreeManager {
  get root(): GameTreeNode | null {
    return theObjectMgr.getGameTreeRoot()
  }

  /**
   * Finds the room's node in the tree below `node`. Without `roomId`, finds the first room that isn't closed for
   * maintenance.
   */
  findRoomNode(node: GameTreeNode | null, roomId?: number): GameTreeNode | null {
    if (!node) return null
    if (node.getType() === GTI_ROOM) {
      const room = roomOf(node)
      const fits = room && (roomId ? room.getId() === roomId : !room.isMaintaining())
      return fits ? node : null
    }
    for (const child of childrenOf(node)) {
      const found = this.findRoomNode(child, roomId)
      if (found) return found
    }
    return null
  }

  findRoomInfo(node: GameTreeNode | null): RoomInfo | null {
    const found = this.findRoomNode(node)
    return found && roomOf(found)
  }

  /**
   * Whether a node with this `blackList` is hidden in this channel. The list is searched as plain text, so a longer
   * name on the list that contains the channel hides the node, too.
   */
  isNodeChannelHide(blackList: string | null, channel: string): boolean {
    return !!blackList && (blackList.includes('all') || blackList.includes(channel))
  }

  parseExtendProperties(text: string | null): Record<string, string> {
    const properties: Record<string, string> = Object.create(null)
    for (const piece of (text ?? '').split('&')) {
      const [key, value] = piece.split('=')
      if (key && value) properties[key] = key === 'url' ? decoded(value) : value
    }
    return properties
  }

  /** Gives the games of the hall's first page, and the node that holds all other games. */
  filterMajorGameTree(node: GameTreeNode | null, playMethod = '99') {
    const majorGames: GameTreeNode[] = []
    let moreNode: GameTreeNode | null = null
    const channel = TOVI.Service.instance().channel()
    for (const child of node ? childrenOf(node) : []) {
      if (this.isNodeChannelHide(child.getBlackChannel(), channel)) continue
      const isGroup = child.getType() === GTI_CATEGORY || child.getType() === GTI_STATION
      if (isGroup && this.parseExtendProperties(child.getExtendProperties()).PlayMethod === playMethod) moreNode = child
      else majorGames.push(child)
    }
    return { majorGames, moreNode }
  }

  /**
   * Finds a substitute for a room that can't be reached: another room of the station (group of rooms) that the player
   * chose, or else a room with the same minimum score. Gives the substitute's id, or -1 if there is none.
   */
  getBrotherId(roomId: number, invalidIds: readonly number[]): number {
    const isNew = (room: RoomInfo | null): room is RoomInfo =>
      !!room && room.getId() !== roomId && !invalidIds.includes(room.getId())
    const { hallNode } = laterSingletons.roomCtrl
    // First look in `hallNode`, the station (group of rooms) that the player chose in the hall. Skip `hallNode` if the
    // room `roomId` isn't in that station.
    const isThere = this.findRoomNode(hallNode, roomId) !== null
    const near = hallNode && isThere && childrenOf(hallNode).map(roomOf).find(isNew)
    if (near) return near.getId()

    const { majorGames } = this.filterMajorGameTree(this.root)
    const failed = majorGames.map((game) => this.findRoomNode(game, roomId)).find((node) => node !== null) ?? null
    const parent = failed?.getParent()
    const minScore = this.findRoomInfo(failed)?.getMinScore()
    if (!parent || minScore === undefined) return -1
    const rooms = childrenOf(parent).map((child) => this.findRoomInfo(child))
    return rooms.find((room): room is RoomInfo => isNew(room) && room.getMinScore() === minScore)?.getId() ?? -1
  }

  /**
   * Recommends a room to a player with this `score`. Of the stations (groups of rooms) that admit him, takes the one
   * with the highest minimum score, and in it a room that isn't full.
   */
  getRecommendRoomNode(roomType: number | string, score: number, gameId = 0): GameTreeNode | null {
    const id = gameId || define.GameId
    const { majorGames } = this.filterMajorGameTree(this.root)
    const game = majorGames.find((node) => !node.hasOption(GT_NODE_OPT_SHOW_GAMEBOX) && node.getData() === id)
    if (!game) {
      logger.warn('[GameTree] 未找到推荐房间, roomType=', roomType)
      return null
    }
    const minimumOf = (node: GameTreeNode) => this.findRoomInfo(node)?.getMinScore() ?? 0
    const [best] = childrenOf(game)
      .filter((node) => {
        const room = this.findRoomInfo(node)
        return room && room.getMinScore() <= score && score <= room.getMaxScore()
      })
      .sort((a, b) => minimumOf(b) - minimumOf(a))
    return best ? this.populationFilter(best, FULL) : null
  }

  getRecommendRoomId(roomType: number | string, score: number, gameId = 0): number {
    return this.findRoomInfo(this.getRecommendRoomNode(roomType, score, gameId))?.getId() ?? 0
  }

  /**
   * Gives the fullest of the rooms below `node` in which less than the share `threshold` (0 to 1) of the places is
   * taken. If there is no such room, gives the emptiest room.
   */
  populationFilter(node: GameTreeNode, threshold: number): GameTreeNode | null {
    if (node.getType() === GTI_ROOM) return node
    let taken: { child: GameTreeNode; ratio: number } | null = null
    for (const child of childrenOf(node)) {
      const room = this.findRoomInfo(child)
      if (!room) continue
      const ratio = room.getPopulation() / room.getMaxCapacity()
      const isBetter =
        !taken || (taken.ratio >= threshold ? ratio < taken.ratio : ratio > taken.ratio && ratio < threshold)
      if (isBetter) taken = { child, ratio }
    }
    return taken?.child ?? null
  }
}

export const gameTreeManager = new GameTreeManager()
