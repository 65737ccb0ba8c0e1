import { mvc } from '../../net/core/mvc'
import { GameDefine } from '../../net/defs/game-define'
import type { GameTreeNode } from '../../net/lobby/model/game-tree'
import { theObjectMgr } from '../../net/lobby/model/object-mgr'
import type { RoomInfo } from '../../net/lobby/model/room-info'
import type { GameUser } from '../../net/room/model/game-user'
import { clock, type TimerId } from '../../platform/base/clock'
import { CMD, type Command, type Commands } from '../core/cmd'
import { BoxOptType, define, EUserTeamState, STGKEY } from '../core/define'
import { EVT } from '../core/evt'
import type { AGameClient } from '../core/game-client'
import { type GameEntry, gameMgr } from '../core/game-mgr'
import { GAME_NAMES } from '../core/game-names'
import { laterSingletons } from '../core/later-singletons'
import { logger } from '../core/logger'
import { storage } from '../core/storage'
import { traceEnterRoom } from '../core/trace'
import { mySelf } from '../managers/my-self'
import type { PlazaParam } from '../states/plaza-state'
import { toast } from '../ui/tell'
import { gameTreeManager } from './game-tree-manager'
import { lookForServers } from './moved-servers'
import { reconnectWaiting } from './reconnect-waiting'
import type { RoomSession } from './room-session'

export interface BoxOpt {
  type: BoxOptType
  round?: number
  optEx?: string
  playerCntRestrict?: boolean
  additionalOptions?: string
  enableIpReport?: boolean
}

const TYPE_NAMES: Record<number, string> = {
  [GameDefine.ST_NORMAL]: '普通积分场',
  [GameDefine.ST_PRACTICE]: '练习积分场',
  [GameDefine.ST_WEALTH]: '金蛋场',
  [GameDefine.ST_HAPPYBEAN]: '银蛋场',
  [GameDefine.ST_MATCH]: '比赛场',
  [GameDefine.ST_AUDITION]: '海选场',
}

/** Milliseconds from closing one room to opening the next. */
const REOPEN_AFTER = 100

/** The room that the player enters or plays in: keeps its data, opens and closes it, and sends requests to it. */
class RoomCtrl {
  roomId = 0
  boxId = 0
  /** Whether the room is a private one. */
  box = false
  boxOpt: BoxOpt = { type: BoxOptType.Invalid }
  /** The game mode for which the private room was created. */
  mode = 0
  /** The name that the analytics use for the screen on which the player chose the room. */
  enterScene = ''
  /** When the player began to enter the room. */
  startEnterTime = 0
  /** Whether the player returns to a game that he had already joined. */
  reconnectEntry = false
  hasShownRetryToast = false
  /** The room, or the station (group of rooms), that the player chose in the hall. */
  hallNode: GameTreeNode | null = null
  /** The ids of rooms that couldn't be reached since the player began to enter a room. */
  invalidIds: number[] = []
  private _gameId = 0
  private _roomNode: GameTreeNode | null = null
  private session: RoomSession | null = null
  private reopening: TimerId = 0

  get gameId(): number {
    return this._gameId || define.GameId || 0
  }
  set gameId(gameId: number) {
    this._gameId = gameId
  }

  get roomNode(): GameTreeNode | null {
    return this._roomNode
  }
  set roomNode(node: GameTreeNode | null) {
    this._roomNode = node
    this.hallNode = node
  }

  /**
   * The id of the room to which the lobby has sent the player with his team; 0 if none. The id stays set if the player
   * loses his team while he is in the room. It is kept on the device, because he may reload the page there.
   */
  get teamRoomId(): number {
    return storage.getItem<number>(STGKEY.TeamRoom) || 0
  }
  set teamRoomId(roomId: number) {
    storage.setItem(STGKEY.TeamRoom, roomId)
  }

  get game(): GameEntry {
    const game = gameMgr.getGame(this.gameId)
    if (!game) throw new Error(`[ROOM] 游戏实例未注册: ${this.gameId}`)
    return game
  }

  get client(): AGameClient | null {
    return this.session?.client ?? null
  }
  get info(): RoomInfo | null {
    return this.session?.info ?? null
  }
  get name(): string {
    return this.info?.getName() ?? ''
  }
  get scoreMin(): number {
    return this.info?.getMinScore() ?? 0
  }
  get scoreMax(): number {
    return this.info?.getMaxScore() ?? 0
  }
  get self(): GameUser | null {
    return this.session?.self ?? null
  }
  get netLag(): number {
    return this.session?.netLag ?? 0
  }
  get autoMatch(): boolean {
    return this.session?.autoMatch ?? false
  }
  get matchRefusal(): number {
    return this.session?.matchRefusal ?? 0
  }
  get connect(): boolean {
    return this.session?.connected ?? false
  }
  get isBetweenHands(): boolean {
    return this.session?.isBetweenHands ?? false
  }
  get gameName(): string | undefined {
    return GAME_NAMES[this.gameId]
  }

  /**
   * Whether the player is playing a hand or is in a private room. Alerts and waits about the lobby are then hidden,
   * because they would cover the table. A hand also counts as being played while the connection to the room is lost,
   * unless the player must be logged in to the lobby again before he can return to the room.
   */
  get isInGame(): boolean {
    const { session } = this
    if (!session || !laterSingletons.logic.gameRunning || session.lobbyRenewed) return false
    if (laterSingletons.logic.sentAway && !session.connected) return false
    return this.box || !session.isBetweenHands
  }

  /** Whether the player came to this room with his team. Without the team he can't play here. */
  get isTeamRoom(): boolean {
    return mySelf.inTeam || (this.roomId > 0 && this.roomId === this.teamRoomId)
  }

  /** The name that the analytics use for this kind of room. */
  get type(): string {
    if (this.box) return '包厢'
    if (mySelf.inTeam) return '2v2'
    return TYPE_NAMES[this.info?.getScoreType() ?? GameDefine.ST_HAPPYBEAN] ?? '银蛋场'
  }

  /** Connects to the room. Throws if its game isn't registered. */
  init(): void {
    this.findNode()
    if (this.session) return
    const session = this.game.getSession()
    if (!session.init(this.roomId)) return
    this.session = session
    session.start()
  }

  active(): void {
    this.session?.active()
  }

  update(): void {
    this.session?.update()
  }

  exit(): void {
    this.exitWith()
  }

  /** `data` tells the hall where the player comes from. */
  exitWith(data?: PlazaParam): void {
    this.reset()
    laterSingletons.logic.handle(CMD.ExitRoom, data)
  }

  reset(): void {
    reconnectWaiting.forceHide()
    this.leave()
  }

  /**
   * Forgets the room that the player chose, unless he is entering it or playing in it. Otherwise a later screen could
   * still take him to that room.
   */
  forgetUnlessHeld(): void {
    if (!laterSingletons.logic.holdsRoom) this.leave()
  }

  interupt(): void {
    this.reset()
    mvc.send(EVT.RoomInited, false)
  }

  destroy(): void {
    this.reset()
    this.clearInvalidId()
    Object.assign(this, { mode: 0, enterScene: '', startEnterTime: 0 })
  }

  /** Reconnects to the room. Does nothing after the room has removed the player, because there is no session then. */
  reconnect(): void {
    this.handle(CMD.Reconnect)
  }

  /** Closes the connection to the room, so that `init` can open a new connection. */
  retryReconnect(): void {
    const { session } = this
    this.session = null
    if (!session) return
    session.close()
    session.shutdown()
  }

  /**
   * Called when a server has sent the player away, for example because he has logged in on another device. The app must
   * not log in to the room again, because that would log him out on the other device. If he is still entering the room,
   * the app leaves the room. At a table, an open connection stays open, so that he can finish the hand.
   */
  standDown(): void {
    const { gameRunning, holdsRoom } = laterSingletons.logic
    if (holdsRoom && !gameRunning) this.exit()
    else if (gameRunning && !this.session?.working) {
      // During a change of rooms the session has no state yet. The session's `start` will call `toIdle` later.
      if (this.session?.state) this.session.toIdle()
      reconnectWaiting.forceHide()
    }
  }

  changeRoom(roomId: number): void {
    const { session } = this
    if (!session) {
      logger.warn('[ROOM] 房间会话不存在，忽略换房')
      return
    }
    mvc.send(EVT.RoomChanging, roomId)
    session.close()
    this.roomId = roomId
    this.reconnectEntry = false
    this.findNode()
    clock.clearTimeout(this.reopening)
    this.reopening = clock.setTimeout(() => {
      if (this.session === session && session.init(roomId)) session.start()
    }, REOPEN_AFTER)
  }

  /** Called when no server of the room has answered. Enters a similar room instead, or gives up if there is none. */
  unreachable(code: number): void {
    const { roomId } = this
    this.session?.shutdown()
    this.traceFailure(`建立连接失败${code}`)
    this.invalidIds.push(roomId)
    // A private room, the team's room and the room of a running game can't be replaced by another.
    const isOnly = this.box || mySelf.inTeam || this.reconnectEntry
    const brotherId = isOnly ? -1 : gameTreeManager.getBrotherId(roomId, this.invalidIds)
    const brother = theObjectMgr.getRoom(brotherId)
    if (!brother) {
      this.clearInvalidId()
      this.interupt()
      void lookForServers()
      return
    }
    const { hallNode } = this
    // Don't call `reset`, because it also ends the waiting overlay, and the player could then tap another room in the
    // hall.
    this.leave()
    this.hallNode = hallNode
    if (!this.hasShownRetryToast) toast('连接游戏房间失败，正在尝试重连，请稍后...')
    this.hasShownRetryToast = true
    this.roomId = brotherId
    this.gameId = brother.getGameId()
    this.init()
  }

  traceFailure(reason: string): void {
    logger.warn('[ROOM] 进入房间失败: ', reason)
    const seconds = (clock.now() - this.startEnterTime) / 1000
    const { gameId, gameName = '', roomId, type, name, enterScene } = this
    traceEnterRoom(gameId, gameName, roomId, type, name, enterScene, seconds, false, reason)
  }

  setBoxOpts(
    type: BoxOptType,
    round: number,
    optEx: string,
    playerCntRestrict?: boolean,
    additionalOptions?: string,
    enableIpReport?: boolean,
  ): void {
    this.box = true
    this.boxOpt = { type, round, optEx, playerCntRestrict, additionalOptions, enableIpReport }
  }

  resetBoxOpt(): void {
    this.box = false
    this.boxOpt = { type: BoxOptType.Invalid }
  }

  /** Remembers for the analytics when the player began to enter a room, and on which screen. */
  beginEntry(scene = ''): void {
    this.enterScene = scene
    this.startEnterTime = clock.now()
  }

  markReconnectEntry(): void {
    this.reconnectEntry = true
  }

  clearReconnectEntry(): void {
    this.reconnectEntry = false
  }

  clearInvalidId(): void {
    this.invalidIds = []
    this.hasShownRetryToast = false
  }

  changeTable(): void {
    const { self } = this
    if (self && (self.inSit() || self.inFree() || self.inReady())) this.takeTable()
    else logger.warn('[ROOM] 当前状态不能换桌')
  }

  autoStart(): void {
    if (this.self?.inSit()) this.ready()
    else if (this.self?.inFree()) this.takeTable()
  }

  ready(): void {
    this.client?.sendGetReady()
  }

  answerContinue(target: number, agree: boolean): void {
    if (agree && !mySelf.isCaptain) this.checkTeamStatus(EUserTeamState.Ready)
    this.handle(CMD.AnswerContinue, { target, agree })
  }

  matchTable(): void {
    this.handle(CMD.MatchTable)
  }
  cancelMatch(): void {
    this.handle(CMD.MatchCancel)
  }
  checkTeamStatus(state: EUserTeamState): void {
    this.handle(CMD.CheckPlazaStatus, state)
  }
  sitdown(): void {
    this.handle(CMD.SitDown)
  }
  dismiss(): void {
    this.handle(CMD.Dismiss)
  }
  continue(): void {
    this.handle(CMD.ContinuePlay)
  }
  clearScore(): void {
    this.handle(CMD.ClearNegScore)
  }
  sendUseItem(itemId: number): void {
    this.handle(CMD.UseProp, { itemId })
  }
  sendFrameGameMetaData(data: ReadonlyMap<string, string | number>): void {
    this.handle(CMD.FrameGameMetaData, data)
  }

  private handle<C extends Command>(command: C, ...data: Commands[C]): void {
    if (this.session) this.session.handle(command, ...data)
    else logger.warn('[ROOM] 房间会话不存在，忽略命令', command)
  }

  private takeTable(): void {
    if (this.autoMatch) this.matchTable()
    else this.sitdown()
  }

  private findNode(): void {
    this._roomNode = gameTreeManager.findRoomNode(gameTreeManager.root, this.roomId) ?? this._roomNode
  }

  private leave(): void {
    const { session } = this
    this.session = null
    this.gameId = 0
    this.roomId = 0
    this.boxId = 0
    this.teamRoomId = 0
    this.roomNode = null
    this.reconnectEntry = false
    this.resetBoxOpt()
    session?.destroy()
  }
}

export const roomCtrl = new RoomCtrl()
laterSingletons.roomCtrl = roomCtrl
