import { roomModeFor } from '../../framework/core/room-mode'
import { GameDefine } from '../../net/defs/game-define'
import type { GameTreeNode } from '../../net/lobby/model/game-tree'
import { RoomInfo } from '../../net/lobby/model/room-info'

export enum ExtendPropertiesKey {
  RoomType = 'RoomType',
  PlayMethod = 'PlayMethod',
  RoomTag = 'RoomTag',
}

export enum RoomType {
  Beginner = '1',
  Intermediate = '2',
  Advanced = '3',
  Expert = '4',
  Master = '5',
}

export enum PlayMethod {
  ClassicTamblo = '1',
  RotatingBuck = '2',
  NoShuffleTamblo = '3',
  Team = '4',
  /** The game's variant "eight hearts", which has eight wild cards. */
  BHTTamblo = '6',
  PLAY_MORE_GAMES = '99',
}

export enum RoomTag {
  DARK_ROOM = 1,
  EXCLUDE_FAST = 2,
  USER_CALLBACK = 4,
  /** The stake can rise during the game, so the room list shows the lowest stake as "100起" ("from 100"). */
  FLOAT_BASE_SCORE = 8,
}

export const MAIN_GAME_ID = 218

/**
 * The names of the play methods, which are the variants of a game. The first key is the game's id, the second is the
 * number of the play method.
 */
export const PLAY_METHOD_NAMES: Readonly<Record<number, readonly string[]>> = {
  202: ['', '经典'],
  218: ['', '经典翻簇', '团团转', '不洗牌', '', '', '八红桃'],
  232: ['', '经典'],
  233: ['', '经典'],
}

export const ROOM_TYPE_NAMES: readonly string[] = ['', '新手场', '初级场', '中级场', '高级场', '大师场']

export type NodeProps = Record<string, string | undefined>

function decoded(link: string): string {
  try {
    return decodeURIComponent(link)
  } catch {
    return link
  }
}

/**
 * Reads a text such as "PlayMethod=1&RoomType=2" into a record. The record has no prototype, so that a key such as
 * "__proto__" from the operator does no harm.
 */
export function parseExtendProperties(text?: string | null): NodeProps {
  const props: NodeProps = Object.create(null)
  for (const pair of (text ?? '').split('&')) {
    const [key, value] = pair.split('=')
    if (key && value) props[key] = key === 'url' ? decoded(value) : value
  }
  return props
}

/**
 * Whether the black list hides a game or a room in this app store (`channel`). Operators separate the names of the
 * stores in different ways, so the text is searched and not split.
 */
export const isNodeChannelHide = (blackList: string | undefined, channel: string): boolean =>
  !!blackList && (blackList.includes('all') || blackList.includes(channel))

const propsOf = (node: GameTreeNode): NodeProps => parseExtendProperties(node.getExtendProperties())

/** Reads the whole number at the beginning of a text; 0 if there is none. */
export const wholeNumber = (text?: string | number): number => Number.parseInt(String(text), 10) || 0

export const playMethodOf = (node: GameTreeNode): number => wholeNumber(propsOf(node).PlayMethod)
export const roomTypeOf = (node: GameTreeNode): number => wholeNumber(propsOf(node).RoomType)

export const roomModeOf = (node: GameTreeNode): number => roomModeFor(playMethodOf(node), roomTypeOf(node))

export const hasPlayMethod = (node: GameTreeNode, method?: string): boolean =>
  !!method && propsOf(node).PlayMethod === method

export const hasTag = (node: GameTreeNode, tag: RoomTag): boolean => (wholeNumber(propsOf(node).RoomTag) & tag) !== 0

export const isHidden = (node: GameTreeNode, channel: string): boolean =>
  isNodeChannelHide(propsOf(node).BlackList, channel)

export const isRoom = (node: GameTreeNode): boolean => node.getType() === GameDefine.GTI_ROOM
export const isStation = (node: GameTreeNode): boolean => node.getType() === GameDefine.GTI_STATION
export const isCategory = (node: GameTreeNode): boolean => node.getType() === GameDefine.GTI_CATEGORY
export const isNoviceRoom = (node: GameTreeNode): boolean => node.hasOption(GameDefine.GT_NODE_OPT_FLAG_NEW)
export const opensBoxes = (node: GameTreeNode): boolean => node.hasOption(GameDefine.GT_NODE_OPT_SHOW_GAMEBOX)

/**
 * Whether the rooms below this node are shown as a single room. When the player enters this room, the app chooses one
 * of the rooms below the node.
 */
export const isFastStart = (node: GameTreeNode): boolean => node.hasOption(GameDefine.GT_NODE_OPT_FLAG_FAST_START)

export const childrenOf = (node: GameTreeNode): GameTreeNode[] => node.map((child) => child)

/** All nodes below this one, depth first. */
export const descendantsOf = (node: GameTreeNode): GameTreeNode[] =>
  childrenOf(node).flatMap((child) => [child, ...descendantsOf(child)])

/** The room of a node. For a station (a group of rooms), the first of its rooms. Null if the node has no room. */
export function getRawRoomInfo(node?: GameTreeNode | null): RoomInfo | null {
  const holder = node && isStation(node) ? node.getChild(0) : node
  const item = holder?.getItemPtr()
  return item instanceof RoomInfo ? item : null
}
