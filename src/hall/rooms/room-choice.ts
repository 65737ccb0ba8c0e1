import { GameDefine } from '../../net/defs/game-define'
import type { GameTreeNode } from '../../net/lobby/model/game-tree'
import type { RoomInfo } from '../../net/lobby/model/room-info'
import {
  childrenOf,
  getRawRoomInfo,
  hasTag,
  isFastStart,
  isHidden,
  isNoviceRoom,
  isRoom,
  isStation,
  opensBoxes,
  playMethodOf,
  RoomTag,
  roomTypeOf,
  wholeNumber,
} from './node-props'
import { ceilingOf, combinedCurrency, isInRange, type Purse, reachableCurrency, roomCurrency } from './purse'

/** The player for whom a room is chosen. */
export interface Chooser extends Purse {
  readonly channel: string
  readonly isNovice: boolean
}

export interface QueryOptions {
  /** Only rooms of this game are chosen. If `gameId` is left out, no room is chosen. */
  gameId?: number
  /**
   * The room that the player comes from. Rooms of its play method and room type are preferred if `lastPlayMethod` and
   * `lastRoomType` are left out.
   */
  lastRoomId?: number | null
  lastPlayMethod?: number | string
  lastRoomType?: number | string
  ignoreCurrency?: boolean
  /** Hidden rooms for novices stay hidden, even if the player is a novice. */
  ignoreNewer?: boolean
  /** Only the node's own children are searched, not the nodes below them. */
  ignoreStation?: boolean
  /**
   * With this option, a station (a group of rooms) can be the result. Without it, one room of the station is chosen by
   * the number of players there.
   */
  ignorePopulation?: boolean
  /** Only rooms of `lastPlayMethod` are chosen. */
  limitPlayMethod?: boolean
  scoreType?: number
  favPlayMethod?: number | string
  favRoomType?: number | string
  /** Rooms of `lastPlayMethod` are preferred only if they are also of `lastRoomType`. */
  sameRoomFirst?: boolean
}

/**
 * A room, or a station: a group of rooms that are shown as one. For a station, `room` is its first open room. If none is
 * open, `room` is its first room.
 */
interface Candidate {
  node: GameTreeNode
  room: RoomInfo
}

const FULL_RATIO = 0.8
const SCORE_TYPES: number[] = [GameDefine.ST_WEALTH, GameDefine.ST_HAPPYBEAN]

const isOpen = (room: RoomInfo) => room.isOpened() && !room.isMaintaining()

function candidatesUnder(parent: GameTreeNode, player: Chooser, options: QueryOptions): Candidate[] {
  return childrenOf(parent).flatMap((node) => {
    const isForNovice = isNoviceRoom(node) && player.isNovice && !options.ignoreNewer
    if (isHidden(node, player.channel) && !isForNovice) return []
    if (!isRoom(node) && !(isStation(node) && isFastStart(node)))
      return options.ignoreStation ? [] : candidatesUnder(node, player, options)
    const room = (isStation(node) && openRoomsOf(node)[0]) || getRawRoomInfo(node)
    return room ? [{ node, room }] : []
  })
}

function accepts({ node, room }: Candidate, player: Chooser, options: QueryOptions): boolean {
  const { gameId, scoreType = room.getScoreType(), ignoreCurrency, limitPlayMethod, lastPlayMethod } = options
  return (
    isOpen(room) &&
    !opensBoxes(node) &&
    room.getGameId() === gameId &&
    room.getScoreType() === scoreType &&
    SCORE_TYPES.includes(scoreType) &&
    (!limitPlayMethod || playMethodOf(node) === wholeNumber(lastPlayMethod)) &&
    (!!ignoreCurrency || isInRange(roomCurrency(player, room), room))
  )
}

/** The candidate with the lowest weight is the best. Each of the `reasons` counts more than any later one. */
function weightOf({ node, room }: Candidate, player: Chooser, options: QueryOptions): number {
  const [method, type] = [playMethodOf(node), roomTypeOf(node)]
  const isMethod = (wanted?: number | string) => method > 0 && method === wholeNumber(wanted)
  const isType = (wanted?: number | string) => type > 0 && type === wholeNumber(wanted)
  const { lastPlayMethod = 1, lastRoomType, sameRoomFirst } = options
  const currency = combinedCurrency(player)
  const fits = currency > room.getMinScore() && currency < ceilingOf(room)
  const reasons: [holds: boolean, worth: number][] = [
    [hasTag(node, RoomTag.DARK_ROOM), 3000000],
    [isNoviceRoom(node), 2000000],
    [hasTag(node, RoomTag.USER_CALLBACK), 1500000],
    [isMethod(options.favPlayMethod), 400000],
    [isType(options.favRoomType), 200000],
    [!!sameRoomFirst && isMethod(lastPlayMethod) && isType(lastRoomType), 40000],
    [!sameRoomFirst && isMethod(lastPlayMethod), 20000],
    // Prefers the highest room that the player can afford. If he can't afford any, prefers the lowest.
    [fits, 10000 + type],
    [!fits, 10 - type],
  ]
  return reasons.reduce((weight, [holds, worth]) => (holds ? weight - worth : weight), 0)
}

/** The nodes below `top` that the player can enter, the best first. */
export function rankRooms(top: GameTreeNode, player: Chooser, options: QueryOptions): GameTreeNode[] {
  const candidates = candidatesUnder(top, player, options)
  const last = candidates.find(({ room }) => room.getId() === options.lastRoomId)?.node
  const ranking = {
    ...options,
    lastPlayMethod: options.lastPlayMethod ?? ((last && playMethodOf(last)) || undefined),
    lastRoomType: options.lastRoomType ?? (last && roomTypeOf(last)),
  }
  return candidates
    .filter((candidate) => accepts(candidate, player, options))
    .map((candidate) => ({ node: candidate.node, weight: weightOf(candidate, player, ranking) }))
    .sort((a, b) => a.weight - b.weight)
    .map(({ node }) => node)
}

/** The open rooms of a node. When the player chooses a node with several rooms, the app picks one of them. */
export function openRoomsOf(node: GameTreeNode): RoomInfo[] {
  const hasRooms = isStation(node) || (isRoom(node) && isFastStart(node))
  return [node, ...(hasRooms ? childrenOf(node) : [])]
    .filter(isRoom)
    .flatMap((each) => getRawRoomInfo(each) ?? [])
    .filter(isOpen)
}

/**
 * Whether the player's balance fits the room. If he has too few coins, the coins that he could get for his eggs (金蛋,
 * another currency) are added to his balance.
 */
export function canAfford(purse: Purse, room: RoomInfo): boolean {
  const own = roomCurrency(purse, room)
  return isInRange(own < room.getMinScore() ? reachableCurrency(purse, room) : own, room)
}

const isFull = (room: RoomInfo) =>
  room.getMaxCapacity() > 0 && room.getPopulation() / room.getMaxCapacity() >= FULL_RATIO

/**
 * Chooses the room with the most players among those that aren't full, so that tables fill fast. If all rooms are full,
 * chooses the one with the fewest players.
 */
export function chooseByPopulation(rooms: readonly RoomInfo[]): RoomInfo | undefined {
  const free = rooms.filter((room) => !isFull(room))
  if (free.length > 0) return free.sort((a, b) => b.getPopulation() - a.getPopulation())[0]
  return [...rooms].sort((a, b) => a.getPopulation() - b.getPopulation())[0]
}
