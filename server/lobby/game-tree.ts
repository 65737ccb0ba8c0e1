import { i16, i32, u8, u16 } from '../../src/net/core/byte-archive'
import { mfc } from '../../src/net/core/wire'
import { GameDefine } from '../../src/net/defs/game-define'
import { UpdateDefine } from '../../src/net/defs/update-define'
import { roomInfoFields } from '../../src/net/lobby/model/room-info'
import type { User } from '../users'
import { bytes, count, update } from './wire'

export interface GameSeed {
  id: number
  name: string
  key: string
  sort: number
}

export interface RoomSeed {
  id: number
  name: string
  port: number
  gameId: number
  /** 3 in rooms that are played for coins. */
  scoreType: number
  sort: number
  capacity: number
  /** How many invented players the hall adds to the real ones. */
  population: number
  baseScore: number
  minBeans: number
  /** 2100000000 for no upper limit. */
  maxBeans: number
  /** 0 if a player gets a chair at once, 0x5000 if the room first looks for a table for him. */
  options: number
  /**
   * The number of the game's variant, followed by the room's grade as the last digit: 11 is the classic game for
   * beginners, 61 the game with eight wild cards for beginners.
   */
  roomMode: number
  /** The coins that a hand costs each player. */
  fee?: number
  doubling?: boolean
  /** Each straight flush, and each bomb that beats a straight flush, raises the stake by the base score. */
  bombsCount?: boolean
  /** After a hand, a player with at least `score` coins is invited to the room with the mode `mode`. */
  promotion?: { score: number; mode: number }
  /** Whether this room holds the private tables, which players set up for their friends. */
  hasBoxes?: boolean
}

/** A node of the tree of games and rooms that the hall shows. The root has the id 0 and isn't listed. */
export interface NodeSeed {
  id: number
  parent: number
  /** 2 for a game, 3 for a station (a tab of the room list), 4 for a room. */
  type: number
  name: string
  /** The id of the game or room that the node stands for. */
  data: number
  sort: number
  option?: number
  url?: string
  /** Selects the pictures with which the hall draws the node. */
  behave?: number
  /** The node's properties as one text, such as "PlayMethod=1&RoomType=1". */
  properties: string
}

export interface SystemMessage {
  content: string
  timeRange: string
  priority: number
  repeatTimes: number
}

/** What the lobby shows, as the operator set it up. */
export interface LobbyContent {
  games: GameSeed[]
  rooms: RoomSeed[]
  nodes: NodeSeed[]
  messages?: SystemMessage[]
  /**
   * What happens when a user uses up an item in the lobby, by the item's id. Items without an entry can't be used in
   * the lobby.
   */
  itemEffects?: { readonly [itemId: number]: (user: User) => void }
}

export const gameRecord = (game: GameSeed) => bytes(game.id, mfc(game.name), mfc(game.key), i32(game.sort))

export const roomRecord = (room: RoomSeed) =>
  bytes(
    room.id,
    mfc(room.name),
    // The room's address, left empty because the client has it in its own configuration.
    mfc(),
    u16(room.port),
    room.gameId,
    u8(room.scoreType),
    u16(room.capacity),
    ...[0, 0, 0],
    i32(room.sort),
    String(room.baseScore),
    '',
    i32(room.minBeans),
    i32(room.maxBeans),
  )

export const nodeRecord = (node: NodeSeed) =>
  bytes(
    node.id,
    node.parent,
    u8(node.type),
    mfc(node.name),
    node.data,
    i32(node.sort),
    node.option ?? 0,
    node.url ?? '',
    ...[0, '', node.behave ?? 0, ''],
    u16(0),
    ...['', '', false, ''],
    node.properties,
  )

export const messageRecord = (message: SystemMessage) =>
  bytes(message.content, message.timeRange, i16(message.priority), u16(message.repeatTimes))

/** The options of a room, which both the lobby and the room send. */
export const optionsOf = (room: RoomSeed) => room.options | (room.hasBoxes ? GameDefine.ROOM_OPT_GAMEBOX_TABLE : 0)

/**
 * What a client is sent after the record of a room: the number of players, which changes all the time, and the room's
 * options, which the record doesn't hold.
 */
export const roomState = (room: RoomSeed, population: number) =>
  update(roomInfoFields, {
    [UpdateDefine.GAMEROOM_FIELD_POPULATION]: population,
    [UpdateDefine.GAMEROOM_FIELD_ROOM_OPTION]: optionsOf(room),
    [UpdateDefine.GAMEROOM_FIELD_OPENED]: true,
  })

/** The most bytes of records that one message carries. */
const PAGE = 48 * 1024

/** Splits a list of records into the bodies of as many messages as it needs. Even an empty list gives one body. */
export function pagesOf(records: readonly Uint8Array[]): unknown[][] {
  const pages: Uint8Array[][] = [[]]
  let size = 0
  for (const record of records) {
    if (size > 0 && size + record.length > PAGE) {
      pages.push([])
      size = 0
    }
    pages.at(-1)!.push(record)
    size += record.length
  }
  let offset = 0
  return pages.map((page) => {
    const head = [records.length, offset, count(page.length)]
    offset += page.length
    return [...head, ...page.flatMap((record) => [count(record.length), record])]
  })
}
