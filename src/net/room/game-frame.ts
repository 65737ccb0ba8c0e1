import { guarded } from '../../platform/base/errors'
import { ClientPacket } from '../core/client-packet'
import { LockedQueue } from '../core/client-session'
import { GameDefine } from '../defs/game-define'
import { gs_opcodes as op } from '../defs/gs-opcodes'
import { SIG_NAME as sig } from '../defs/sig-tag'
import { FrameMessages } from './frame-messages'
import type { GameTable } from './model/game-table'
import { GameUser } from './model/game-user'
import { RoomSession } from './room-session'

const { INVALID_CHAIR_ID, INVALID_TABLE_ID } = GameDefine

/** A task for the players of a table in the current round, and its reward. */
export class GameRoundChallenge {
  objective = ''
  rewardText = ''
}

const signalOfStatus = new Map<number, number>([
  [GameDefine.ROOM_US_GAME_SIT, sig.sigUserSit],
  [GameDefine.ROOM_US_GAME_READY, sig.sigUserReady],
  [GameDefine.ROOM_US_GAME_LOOKON, sig.sigUserLookon],
  [GameDefine.ROOM_US_GAME_PLAY, sig.sigUserPlay],
])

/** The signal that reports a user's change from his last status to the present one; undefined if no signal fits. */
function signalOf(user: GameUser): number | undefined {
  if (user.getLastGameStatus() === GameDefine.ROOM_US_GAME_FREE) return sig.sigUserCome
  const wasOffline = (user.getLastStatus() & GameDefine.ROOM_US_OFFLINE) !== 0
  if (wasOffline !== user.isOffLine()) return wasOffline ? sig.sigUserReconnected : sig.sigUserOffline
  return signalOfStatus.get(user.getStatus() & GameDefine.ROOM_US_GAME_MASK)
}

/**
 * Follows the player and his table in a room, and passes the game's packets on to `handleGameOpcode`. Each game derives
 * its client from this class.
 */
export class GameFrame extends FrameMessages {
  /**
   * The player's last chair. `getMyselfChairId` returns this chair while the player changes chairs and sits on none.
   */
  private m_cachedMyselfChairId = INVALID_CHAIR_ID
  private m_processGamePkt = true
  private readonly m_recvPkts = new LockedQueue<ClientPacket>()
  private readonly m_recvGamePkts = new LockedQueue<ClientPacket>()

  /** `source`: a room's session; or only a user, to replay a recorded game. */
  constructor(source: RoomSession | GameUser) {
    super()
    if (source instanceof RoomSession) {
      this.m_pSession = source
      this.m_pMyself = source.getMyself()
      source.bindLast(sig.sigUserCome, this.handleUserCome, this)
      source.bindLast(sig.sigUserUpdated, this.handleUserUpdated, this)
      source.bindLast(sig.sigUserStatusUpdated, this.handleUserStatusUpdated, this)
      source.bindLast(sig.sigMainFrameOpcode, this.handleFrameOpcode, this)
      source.bindLast(sig.sigMainGameOpcode, this._handleGameOpcode, this)
      source.bindLast(sig.sigReset, this._handleFrameReset, this)
    } else if (source instanceof GameUser) this.m_pMyself = source
    else throw new Error()
    this.syncCachedMyselfChairId()
  }

  /** Handles every packet of the game's own channel. Each game overrides this method. */
  handleGameOpcode(_packet: ClientPacket): void {
    throw new Error('handle game must be override by sub class.')
  }

  /**
   * Handles the state of the game, which the room sends to a player who has come or come back. Each game overrides this
   * method.
   */
  handleFrameGameSceneOpcode(_packet: ClientPacket): void {
    throw new Error('handle frame game scene must be override by sub class.')
  }

  handleAllowedLookonChanged(): void {}
  handleUnknownOpcode(_packet: ClientPacket): void {}
  setGameServer(_server: unknown): void {}
  registerScriptHandler(_id: number, _handler: unknown): void {}
  getIpcSession(): void {}
  getCurrentRoundChallenge(): GameRoundChallenge | undefined {
    return undefined
  }
  /** Does nothing. This frame's listeners stay on the session until the next frame replaces them. */
  destroy(): void {}

  getMyself(): GameUser | null {
    return this.m_pMyself
  }

  getRoomSession(): RoomSession | null {
    return this.m_pSession
  }

  getCurrentRound(): number {
    return this.m_currentRound
  }

  getGameScene(): number {
    return this.m_GameScene
  }

  setGameScene(scene: number): void {
    this.m_GameScene = scene
  }

  getOwnerUserId(): number {
    return this.m_ownerUserId
  }

  isAllowedLookon(): boolean {
    return this.m_allowedLookon
  }

  getTable(): GameTable | null {
    this.m_pTable ??= this.m_pMyself?.getTable() ?? null
    return this.m_pTable
  }

  getTableId(): number {
    return this.m_pTable?.getId() ?? INVALID_TABLE_ID
  }

  inFree(): boolean {
    return this.m_pMyself?.inFree() ?? false
  }

  inSit(): boolean {
    return this.m_pMyself?.inSit() ?? false
  }

  inReady(): boolean {
    return this.m_pMyself?.inReady() ?? false
  }

  inLookon(): boolean {
    return this.m_pMyself?.inLookon() ?? false
  }

  inPlay(): boolean {
    return this.m_pMyself?.inPlay() ?? false
  }

  reset(): void {
    this.m_pTable = null
    this.clearCachedMyselfChairId()
  }

  getMyselfChairId(): number {
    const chairId = this.syncCachedMyselfChairId()
    return chairId === INVALID_CHAIR_ID ? this.m_cachedMyselfChairId : chairId
  }

  syncCachedMyselfChairId(): number {
    const chairId = this.m_pMyself?.getChairId() ?? INVALID_CHAIR_ID
    if (chairId !== INVALID_CHAIR_ID) this.m_cachedMyselfChairId = chairId
    return chairId
  }

  clearCachedMyselfChairId(): void {
    this.m_cachedMyselfChairId = INVALID_CHAIR_ID
  }

  handleUserCome(user: GameUser): void {
    if (!this.m_pTable) {
      if (user !== this.m_pMyself || user.inFree()) return
      this.m_pTable = user.getTable()
    }
    if (!user.inFree() && user.getTable() === this.m_pTable) this.doTrigger(sig.sigUserCome, user)
  }

  handleUserUpdated(user: GameUser): void {
    const isMyself = user === this.m_pMyself
    if (isMyself) this.syncCachedMyselfChairId()
    if (isMyself || user.getTable() === this.m_pTable) this.doTrigger(sig.sigUserUpdated, user)
  }

  handleUserStatusUpdated(user: GameUser): void {
    const isMyself = user === this.m_pMyself
    if (isMyself && user.inFree()) this.clearCachedMyselfChairId()
    else if (isMyself) this.syncCachedMyselfChairId()

    if (!this.m_pTable) {
      if (!isMyself || user.inFree()) return
      this.m_pTable = user.getTable()
    }
    if (!user.inFree() && user.getTable() === this.m_pTable) {
      const signal = signalOf(user)
      if (signal !== undefined) this.doTrigger(signal, user)
    } else if (isMyself ? user.inFree() : this.hasLeft(user)) this.doTrigger(sig.sigUserLeft, user)
    if (isMyself && user.inFree()) this.reset()
  }

  /**
   * Whether another user's last table was this one. This stays true, so `sigUserLeft` can come again with each later
   * status of his. But once the player himself has moved to another table, nobody is reported: his own chair there
   * would give the seats of this table wrong places on the screen, and his game is about to get a new client.
   */
  private hasLeft(user: GameUser): boolean {
    const ownTable = this.m_pMyself?.getTable() ?? this.m_pTable
    return user.getLastTableId() === this.getTableId() && ownTable === this.m_pTable
  }

  /** Called when the session connects again. Forgets the player and his table until the room has sent both again. */
  _handleFrameReset(): void {
    this.m_pMyself = null
    this.m_pTable = null
    this.purge()
    this.m_pSession?.bindLast(sig.sigInfoInitReFinished, this._handleFrameReinit, this)
  }

  _handleFrameReinit(): void {
    if (!this.m_pSession) return
    this.m_pMyself = this.m_pSession.getMyself()
    this.m_pTable = this.m_pMyself?.getTable() ?? null
    this.syncCachedMyselfChairId()
  }

  /** Sends a packet on the game's channel. The packet keeps its sub opcode. */
  sendGamePacket(packet: ClientPacket): void {
    packet.setOpcode(op.GR_MDM_GAME, packet.getSubOpcode())
    this.sendPacket(packet)
  }

  /**
   * `false` holds back the packets of the game's channel, for example during an animation. After `true`, the next
   * `update` handles these packets.
   */
  enableProcessGamePkt(flag: boolean): void {
    this.m_processGamePkt = flag
  }

  _handleGameOpcode(packet: ClientPacket): void {
    // If other packets are waiting, this packet must wait too, because the game relies on the order of the packets.
    const mayPass = this.m_processGamePkt && this.m_recvPkts.empty() && this.m_recvGamePkts.empty()
    if (mayPass) this.handleGameOpcode(packet)
    else this.queuePakcet(packet)
  }

  queuePakcet(packet: ClientPacket): void {
    const queue = packet.getMainOpcode() === op.GR_MDM_GAME ? this.m_recvGamePkts : this.m_recvPkts
    queue.push(new ClientPacket(packet))
  }

  purge(): void {
    this.m_recvPkts.clean()
    this.m_recvGamePkts.clean()
  }

  update(_dt: number): void {
    this.drain(this.m_recvPkts, (packet) => this.handleOpcode(packet))
    this.drain(
      this.m_recvGamePkts,
      (packet) => this.handleGameOpcode(packet),
      () => this.m_processGamePkt,
    )
  }

  handleOpcode(packet: ClientPacket): void {
    const main = packet.getMainOpcode()
    if (main === op.GR_MDM_FRAME) this.handleFrameOpcode(packet)
    else if (main === op.GR_MDM_GAME) this.handleGameOpcode(packet)
    else this.handleUnknownOpcode(packet)
  }

  /**
   * Handles the packets that are waiting in `queue`. If handling a packet throws, the next packets are still handled.
   */
  private drain(
    queue: LockedQueue<ClientPacket>,
    handle: (packet: ClientPacket) => void,
    mayGoOn: () => boolean = () => true,
  ): void {
    for (let left = queue.size(); left > 0 && mayGoOn(); left--) {
      const packet = queue.try_pop().result
      if (packet) guarded('game frame', () => handle(packet))
    }
  }
}
