import { AppConstant, define } from '../../framework/core/define'
import { logger } from '../../framework/core/logger'
import { CLASSIC_BEGINNERS } from '../../framework/core/room-mode'
import { mySelf } from '../../framework/managers/my-self'
import { plazaCtrl } from '../../framework/session/plaza-ctrl'
import { roomCtrl } from '../../framework/session/room-ctrl'
import { logic } from '../../framework/states/logic'
import { toast } from '../../framework/ui/tell'
import type { GameTreeNode } from '../../net/lobby/model/game-tree'
import { theObjectMgr } from '../../net/lobby/model/object-mgr'
import type { RoomInfo } from '../../net/lobby/model/room-info'
import { TOVI } from '../../sdk/core/service'
import { AppConfigMgr } from '../../shell/common/app-config-mgr'
import { ClientString } from './client-string'
import { GameClientLibUtils } from './game-client-lib-utils'
import { GameTreeHelper } from './game-tree-helper'
import {
  childrenOf,
  getRawRoomInfo,
  isNodeChannelHide,
  isNoviceRoom,
  isStation,
  parseExtendProperties,
  playMethodOf,
  roomModeOf,
  roomTypeOf,
  wholeNumber,
} from './node-props'
import { ceilingOf, reachableCurrency, roomCurrency } from './purse'
import { type Chooser, canAfford, chooseByPopulation, openRoomsOf, type QueryOptions, rankRooms } from './room-choice'
import { offerBank, offerHigherRoom, offerSupplement, tellNoRoom } from './ways-on'

export enum QueryRoomErrorCode {
  /** A room was found. This doesn't mean that the player gets in, because his coins are checked afterwards. */
  QUERY_PASS_GAME_SUCCESS = 0,
  QUERY_PASS_GAME_NOROOM = 1,
}

export interface EntryOptions {
  fromScene?: string
}

interface NoviceConfig {
  noviceGameCount?: number
  /** Whether players with an odd id (`odd`) or an even id (`even`) can be novices at all. */
  noviceOpen?: { odd?: boolean; even?: boolean }
}

const { QUERY_PASS_GAME_SUCCESS: SUCCESS, QUERY_PASS_GAME_NOROOM: NOROOM } = QueryRoomErrorCode
const CLASSIC = 1
const ROUNDS_WITHOUT_RECORD = 99
const LAST_KEYS = ['Room.LastGameId', 'Room.LastPlayMethod', 'Room.LastRoomType', 'Room.LastUserId']

/** Chooses a room for the player and takes him there: for the fast start, the room list and links. */
export class RoomMgr {
  static getInstance(): RoomMgr {
    return roomMgr
  }

  readonly getRawRoomInfo = getRawRoomInfo
  readonly parseExtendProperties = parseExtendProperties
  readonly isNodeChannelHide = isNodeChannelHide

  private last = { gameId: 0, playMethod: 0, roomType: 0, userId: 0 }

  getRoomNameById(roomId?: number): string {
    return theObjectMgr.getRoom(roomId ?? 0)?.getName() ?? ''
  }

  /** Whether the player is a novice in a game. Without a `gameId`, the game of his present room is meant. */
  isInNewerState(gameId?: number): boolean {
    const { noviceGameCount, noviceOpen } = AppConfigMgr.instance.getNoviceConfig<NoviceConfig>() ?? {}
    if (noviceGameCount === undefined) {
      logger.warn('[RoomMgr] 新手局数配置无效，默认不处于新手状态')
      return false
    }
    const rounds = mySelf.findUserGameInfo(gameId || logic.GameId)?.getPlayRounds() ?? ROUNDS_WITHOUT_RECORD
    return rounds <= noviceGameCount && !!(mySelf.UID % 2 === 1 ? noviceOpen?.odd : noviceOpen?.even)
  }

  /**
   * The best room for novices, of any variant of the game if no `playMethod` is given. Null if there is none, or if the
   * player is no novice.
   */
  getNewerRoomNode(game?: number, playMethod?: number | string): GameTreeNode | null {
    const gameId = game || logic.GameId
    const top = GameTreeHelper.getMainTreeNode(gameId)
    if (!top || !this.isInNewerState(gameId)) return null
    const limitPlayMethod = wholeNumber(playMethod) > 0
    const options = { gameId, sameRoomFirst: true, lastPlayMethod: playMethod, limitPlayMethod }
    return rankRooms(top, this.chooser(), options).find(isNoviceRoom) ?? null
  }

  /** Finds the room to which the fast-start button leads. The player doesn't enter the room yet. */
  async calculateFastStartRoom(
    node: GameTreeNode | null,
    gameId: number,
    options: QueryOptions = {},
  ): Promise<GameTreeNode | null> {
    if (!node) return null
    const asksClassic = !options.ignoreNewer && wholeNumber(options.lastPlayMethod) === CLASSIC
    const forNovice = asksClassic && this.getNewerRoomNode(gameId || define.GameId, CLASSIC)
    if (forNovice) return forNovice

    await this.loadLastRoomInfo()
    const best = this.bestRoom(node, { gameId, ignoreNewer: true, ...options })
    if (!best || !isStation(best) || options.ignorePopulation) return best
    const room = chooseByPopulation(openRoomsOf(best))
    return childrenOf(best).find((child) => child.getItemPtr() === room) ?? null
  }

  async queryFastStartGame(
    node: GameTreeNode | null,
    lastRoomId: number | null,
    gameId: number,
    given: QueryOptions = {},
    entry?: EntryOptions,
  ): Promise<QueryRoomErrorCode> {
    const options = { lastRoomId, gameId, ignoreCurrency: true, ...given }
    // Enters the room of `node` without choosing another one. When the player starts from the room list, `node` is
    // already a room, or a group of rooms that are shown as one.
    if (node && options.ignoreCurrency && getRawRoomInfo(node)) return this.queryEnterRoom(node, entry)
    await this.loadLastRoomInfo()

    for (const top of [node, node?.getChild(0)]) {
      if (!top?.hasChildren()) break
      const isNovice = playMethodOf(top) === CLASSIC && !options.ignoreNewer && this.isInNewerState()
      const best = (isNovice && this.getNewerRoomNode(gameId, CLASSIC)) || this.bestRoom(top, options)
      if (best) return this.queryEnterRoom(best, entry)
    }
    return NOROOM
  }

  /**
   * Called when a fast start has found no room. A player with too many coins for any room is sent to his bank. All
   * others are offered more coins.
   */
  async fastStartFallback(fromScene: string, gameId = define.GameId): Promise<void> {
    const options = { ignoreCurrency: true, ignoreNewer: false, ignorePopulation: true }
    const node = await this.calculateFastStartRoom(theObjectMgr.getGameTreeRoot(), gameId, options)
    const room = getRawRoomInfo(node)
    if (mySelf.happybean > AppConstant.MAX_ROOM_SCORE) offerBank(2)
    else
      offerSupplement({
        roomMode: node ? roomModeOf(node) : 0,
        minScore: room?.getMinScore() ?? 0,
        roomId: room?.getId() ?? 0,
        fromScene,
      })
  }

  /** Enters the node's room if the player's balance fits it. */
  queryEnterRoom(node: GameTreeNode, entry?: EntryOptions): QueryRoomErrorCode {
    const room = getRawRoomInfo(node)
    if (!room) return NOROOM
    GameClientLibUtils.autoWealthToHpbeanIfNessary((goOn) => {
      if (goOn) this.checkAndEnter(node, room, entry)
      else this.popUpSupplement(room, entry?.fromScene)
    }, node)
    return SUCCESS
  }

  /**
   * Enters the room that a link names. Unlike the other ways into a room, this one doesn't store the room's play method
   * (variant of the game) as the player's last one.
   */
  enterRoom(roomId: number): void {
    const room = theObjectMgr.getRoom(roomId)
    if (!room) return
    const gameId = room.getGameId()
    const enter = (goOn: boolean) =>
      goOn ? plazaCtrl.enterRoom(roomId, gameId, '房间列表') : this.popUpSupplement(room)
    if (reachableCurrency(mySelf, room) > ceilingOf(room))
      offerHigherRoom(1, () => this.startHigher(GameTreeHelper.getMainTreeNode(gameId), gameId))
    else GameClientLibUtils.autoWealthToHpbeanIfNessary(enter, null, room.getScoreType(), room.getMinScore())
  }

  /** Takes the player into the best open room below a node. If there is none, tells him so. */
  async startOrTell(
    node: GameTreeNode | null,
    gameId: number,
    options: QueryOptions = {},
    entry?: EntryOptions,
  ): Promise<void> {
    if ((await this.queryFastStartGame(node, null, gameId, options, entry)) === NOROOM) tellNoRoom()
  }

  /**
   * Called when the player has too many coins for the room that he wanted. Takes him into a room that fits his balance.
   */
  startHigher(node: GameTreeNode | null, gameId: number): Promise<void> {
    return this.startOrTell(node, gameId, { ignoreCurrency: false })
  }

  private checkAndEnter(node: GameTreeNode, room: RoomInfo, entry: EntryOptions = { fromScene: '快速开始' }): void {
    roomCtrl.roomNode = node
    const currency = roomCurrency(mySelf, room)
    if (currency < room.getMinScore()) this.popUpSupplement(room, entry.fromScene)
    else if (currency <= ceilingOf(room)) this.enterRoomByPopulation(node, entry)
    else if (currency >= AppConstant.MAX_ROOM_SCORE) offerBank(2)
    else offerHigherRoom(2, () => this.startHigher(node.getParent(), room.getGameId()))
  }

  private enterRoomByPopulation(node: GameTreeNode, entry: EntryOptions): void {
    const rooms = openRoomsOf(node)
    if (rooms.length === 0) toast(ClientString.STRING_ROOM_IS_INMAINTAINING)
    const room = chooseByPopulation(rooms.filter((each) => canAfford(mySelf, each)))
    if (!room) return
    plazaCtrl.enterRoom(room.getId(), room.getGameId(), entry.fromScene ?? '')
    this.saveLastRoomInfo(room.getGameId(), playMethodOf(node), roomTypeOf(node))
  }

  private popUpSupplement(room: RoomInfo, fromScene?: string): void {
    const roomId = room.getId()
    offerSupplement({
      roomMode: CLASSIC_BEGINNERS,
      minScore: room.getMinScore(),
      fromScene: fromScene || '房间列表',
      roomId,
    })
  }

  private chooser(): Chooser {
    const { happybean, wealth } = mySelf
    return { happybean, wealth, channel: TOVI.Service.instance().channel(), isNovice: this.isInNewerState() }
  }

  private bestRoom(top: GameTreeNode, options: QueryOptions): GameTreeNode | null {
    const { gameId, playMethod, roomType, userId } = this.last
    // The player's last variant of the game (play method) is stored on the device. If it is stored without a player's
    // id, it counts for everybody, as most devices have only one player.
    const isOwn = userId === 0 || userId === mySelf.UID
    const isRemembered = isOwn && gameId === options.gameId && playMethod > 0 && !options.lastPlayMethod
    const memory = isRemembered ? { lastPlayMethod: playMethod, lastRoomType: roomType } : {}
    return rankRooms(top, this.chooser(), { ...options, ...memory })[0] ?? null
  }

  private saveLastRoomInfo(gameId: number, playMethod: number, roomType: number): void {
    this.last = { gameId, playMethod, roomType, userId: mySelf.UID }
    const values = [gameId, playMethod, roomType, mySelf.UID]
    for (const [index, key] of LAST_KEYS.entries()) TOVI.Service.instance().setLocalStorage(key, values[index])
    TOVI.Service.instance().setLocalStorage('Room.LastIsNewer', this.isInNewerState(gameId))
  }

  private async loadLastRoomInfo(): Promise<void> {
    if (this.last.gameId !== 0) return
    const stored = await Promise.all(LAST_KEYS.map((key) => TOVI.Service.instance().getLocalStorage(key, '0')))
    const [gameId = 0, playMethod = 0, roomType = 0, userId = 0] = stored.map(wholeNumber)
    this.last = { gameId, playMethod, roomType, userId }
  }
}

export const roomMgr = new RoomMgr()
