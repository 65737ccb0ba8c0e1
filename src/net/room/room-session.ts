import { ByteArchive } from '../core/byte-archive'
import type { ClientPacket } from '../core/client-packet'
import { notice } from '../core/wire'
import { gDef } from '../defs/g-def'
import { gs_opcodes as op } from '../defs/gs-opcodes'
import { ROOM_MAX_REQUEST_ID } from '../defs/gs-opdata'
import { SIG_NAME as sig } from '../defs/sig-tag'
import { infoHandlers } from './info-handlers'
import { equipSlotHandlers, questHandlers } from './match-handlers'
import type { GameRoom } from './model/game-room'
import type { GameUser } from './model/game-user'
import { RoomRequests } from './requests'
import { userHandlers } from './user-handlers'
import { type Handlers, ignore } from './wire'

const systemHandlers: Handlers = {
  [op.GR_SUB_R_SYS_SERVER]: (session, a) => session.setServerTime(a.i64()),
  [op.GR_SUB_R_SYS_SYNC]: notice(sig.sigSystemSync, 'int64'),
}

const channels: { readonly [mainOpcode: number]: Handlers } = {
  [op.GR_MDM_SYSTEM]: systemHandlers,
  [op.GR_MDM_USER]: userHandlers,
  [op.GR_MDM_INFO]: infoHandlers,
  [op.GR_MDM_ACTIVITY]: { [op.GR_SUB_R_ACTIVITY_USER_GAINED_REWARD]: ignore },
  [op.GR_MDM_EQUIPSLOT]: equipSlotHandlers,
  [op.GR_MDM_QUEST]: questHandlers,
  [op.GR_MDM_ITEM]: { [op.GR_SUB_R_ITEM_USE]: notice(sig.sigSubItemUse, 'int32', 'uint32') },
}

/**
 * Unknown messages on these channels aren't logged, because rooms also use these channels for messages that are meant
 * for other clients.
 */
const quietChannels = new Set([op.GR_MDM_MASTER, op.GR_MDM_QUEST, op.GR_MDM_MALL])

/**
 * The protocol of a room. Sends requests, keeps the room's model current and fires signals. The `RoomSession` of
 * `framework/session` connects and logs in.
 */
export class RoomSession extends RoomRequests {
  /**
   * The type codes of users' and tables' fields, as this room has told them. `readTyped` needs them to read updates.
   */
  m_vecUserFiledType: Uint8Array = new Uint8Array()
  m_vecTableFiledType: Uint8Array = new Uint8Array()
  /** Whether the room has sent everything that it tells after a login. */
  m_bInitFinished = false
  m_recvRequestId = 0

  private m_strClientVer = ''
  private m_strClientId = ''
  private m_deviceName = ''
  private m_clientType: number = gDef.ClientType.CLIENT_TYPE_UNKNOWN
  private m_appId = 0
  /** The room's time in whole seconds; 0 until the room has told it. */
  private m_serverTime = 0
  /** Milliseconds since `m_serverTime` last advanced. */
  private m_serverTimeCount = 0
  private m_requestId = 0
  private readonly m_scriptHandler: unknown[] = []

  getId = (): number => this.m_dwId
  getGameRoom = (): GameRoom => this.m_pGameRoom
  getMyself = (): GameUser | null => this.m_pMyself
  isInitFinished = (): boolean => this.m_bInitFinished
  getServerTime = (): number => this.m_serverTime
  getServerProtoVer = (): number => this.m_serverProtoVer
  getRecvRequestId = (): number => this.m_recvRequestId
  getLeaveState = (): number => this.leaveState

  getClientVer = (): string => this.m_strClientVer
  getClientId = (): string => this.m_strClientId
  getClientType = (): number => this.m_clientType
  getDeviceName = (): string => this.m_deviceName
  getAppId = (): number => this.m_appId

  setClientVersion(version: string): void {
    this.m_strClientVer = version
  }

  setClientId(id: string): void {
    this.m_strClientId = id
  }

  setClientType(type: number): void {
    this.m_clientType = type & 0xff
  }

  setDeviceName(name: string): void {
    this.m_deviceName = name
  }

  setAppId(id: number): void {
    this.m_appId = id
  }

  setServerTime(seconds: number): void {
    this.m_serverTime = seconds
    this.m_pGameRoom.setServerTime(seconds)
  }

  registerScriptHandler(index: number, handler: unknown): void {
    if (index === 0) this.m_scriptHandler[0] = handler
  }

  /** The next request id. After the highest id, counting begins again at 1. */
  getRequestId(): number {
    this.m_requestId = this.m_requestId >= ROOM_MAX_REQUEST_ID ? 1 : this.m_requestId + 1
    return this.m_requestId
  }

  override connect(startIndex: number): boolean {
    if (this.m_pMyself) {
      // Drop the messages that still wait from the last connection, because the room will send everything anew.
      this.recvQueue.clean()
      this.clearSocketEvents()
      this.m_pGameRoom.reset()
      this.m_pMyself = null
      this.m_vecUserFiledType = new Uint8Array()
      this.m_vecTableFiledType = new Uint8Array()
      this.doTrigger(sig.sigReset)
    }
    return super.connect(startIndex)
  }

  /**
   * Leaves the table and the match, and then closes the connection. The room's model stays readable until the next
   * `connect`.
   */
  override close(): void {
    const me = this.m_pMyself
    if (me && !this.isClosed()) {
      if (!me.inFree()) this.sendStandUp()
      if (me.getMatchInstance()) this.sendQuitMatch()
    }
    super.close()
    this.m_bInitFinished = false
    this.m_requestId = 0
    this.m_sendRequestId = 0
    this.m_recvRequestId = 0
    this.m_mapNetSpeedTest.clear()
    this.m_serverTime = 0
    this.m_serverTimeCount = 0
    for (const timer of this.m_requestTimer) timer.reset(0)
  }

  /** One step: `dt` milliseconds pass, then one packet and one event of the socket are handled. */
  override update(dt = 0): void {
    this.advanceServerTime(dt)
    this.ageNetSpeedTests(dt)
    const { result: packet } = this.recvQueue.try_pop()
    if (packet) {
      this.m_recvRequestId = packet.getRequestId()
      this.handleOpcode(packet)
    }
    super.update(dt)
    this.ageRequests(dt)
  }

  handleOpcode(packet: ClientPacket): void {
    const main = packet.getMainOpcode()
    const handle = channels[main]?.[packet.getSubOpcode()]
    if (main === op.GR_MDM_FRAME) this.doTrigger(sig.sigMainFrameOpcode, packet)
    else if (main === op.GR_MDM_GAME) this.doTrigger(sig.sigMainGameOpcode, packet)
    else if (handle) handle(this, new ByteArchive(packet), packet)
    else if (!quietChannels.has(main)) this.handleUnknownOpcode(packet)
  }

  handleUnknownOpcode(packet: ClientPacket): void {
    const what = `M:${packet.getMainOpcode()}; S:${packet.getSubOpcode()}; Len:${packet.str().length}`
    console.info(`[game->core] room session handle an unknown opcode: UnknowRoomOpcode, ${what}`)
  }

  private advanceServerTime(dt: number): void {
    if (this.m_serverTime === 0) return
    this.m_serverTimeCount += dt
    if (this.m_serverTimeCount <= 1000) return
    this.setServerTime(this.m_serverTime + Math.floor(this.m_serverTimeCount / 1000))
    this.m_serverTimeCount %= 1000
  }

  private ageNetSpeedTests(dt: number): void {
    for (const [requestId, test] of [...this.m_mapNetSpeedTest]) {
      if (test.dwTimeOut > dt) {
        test.dwTimeOut -= dt
        continue
      }
      this.m_mapNetSpeedTest.delete(requestId)
      const user = this.m_pGameRoom.findUser(test.dwUserId)
      if (user) this.doTrigger(sig.sigNetSpeedTestTimeout, user)
    }
  }

  private ageRequests(dt: number): void {
    this.m_requestTimer.forEach((timer, slot) => {
      if (timer.passed()) return
      timer.update(dt)
      if (timer.passed()) this.doTrigger(sig.sigRequsetTimeOut, slot)
    })
  }
}
