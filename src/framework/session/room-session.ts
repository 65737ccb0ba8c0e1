import { mvc } from '../../net/core/mvc'
import { GameDefine } from '../../net/defs/game-define'
import { theObjectMgr } from '../../net/lobby/model/object-mgr'
import type { RoomInfo } from '../../net/lobby/model/room-info'
import type { GameUser } from '../../net/room/model/game-user'
import { RoomSession as Session } from '../../net/room/room-session'
import { clock } from '../../platform/base/clock'
import { CMD } from '../core/cmd'
import { BoxOptType, EUserTeamState, normalizeServerList, SIG, server } from '../core/define'
import { EVT } from '../core/evt'
import type { AGameClient } from '../core/game-client'
import { laterSingletons } from '../core/later-singletons'
import { logger } from '../core/logger'
import { mySelf } from '../managers/my-self'
import { Line } from './line'
import { reconnectWaiting } from './reconnect-waiting'
import { RConnectState, RIdleState, RLoginState, RReconncetState } from './room-steps'
import { RWorkState } from './room-work-state'

const { ROOM_OPT_MATCH_TABLE_FOR_USER, ROOM_OPT_SERVER_CTRL_SIT } = GameDefine

/**
 * The app's connection to a game's room: connects, logs in and reconnects. Each game derives its own class. The
 * `RoomSession` of `src/net` speaks the protocol.
 */
export class RoomSession extends Line {
  /**
   * The index of the host that the app tries first when the player next enters a room: the last one that answered, or
   * the next one in the list after a host that didn't answer.
   */
  private static firstHost = 0
  info: RoomInfo | null = null
  client: AGameClient | null = null
  /**
   * Whether the app has logged in to the lobby again to get a new token, since the last successful login to the room.
   */
  lobbyRenewed = false
  /**
   * The code with which the room refused the last request for a table; 0 without a refusal. The code is kept here,
   * because the answer may come before the table's screen listens.
   */
  matchRefusal = 0
  /**
   * Whether, since the last login, the room has sent the list of who sits at which table. Without this list, the player
   * seems to have no seat, even if he is playing a hand.
   */
  hasToldPlaces = false
  /**
   * How many hosts have accepted a connection but not answered the app's login while the player was entering the room.
   * Reconnecting doesn't count.
   */
  silentHosts = 0
  private net: Session | null = null
  private bound = false

  get session(): Session {
    if (!this.net) throw new Error('[RS] 房间会话不存在')
    return this.net
  }

  override get connected(): boolean {
    return this.net?.isConnected() ?? false
  }

  get self(): GameUser | null {
    return this.net?.getMyself() ?? null
  }

  /** The delay of the network in milliseconds. */
  get netLag(): number {
    return this.net?.getNetworkLag() ?? 0
  }

  /** Whether the room has said that the player is between two hands. */
  get isBetweenHands(): boolean {
    const me = this.working && this.hasToldPlaces ? this.self : null
    return !!me && (me.inFree() || me.inSit() || me.inReady())
  }

  /** Whether the room itself finds a table for a player who wants to play. */
  get autoMatch(): boolean {
    const bits = ROOM_OPT_MATCH_TABLE_FOR_USER | ROOM_OPT_SERVER_CTRL_SIT
    return this.net?.getGameRoom().hasRoomOption(bits) ?? false
  }

  /** Called when the session opens. Each game must override this method, and add its own listeners here. */
  protected bindEvent(): void {
    throw new Error('[RS] bindEvent must be override')
  }

  /**
   * Called when the session ends. Each game must override this method, and remove the listeners that `bindEvent` has
   * added.
   */
  protected onDestroy(): void {
    throw new Error('[RS] onDestroy must be override to remove bindEvent')
  }

  /**
   * Prepares the connection to a room. If that isn't possible, returns false, and sends `RoomInited` with false right
   * after this call.
   */
  init(roomId: number): boolean {
    const hosts = normalizeServerList(server.gaming)
    this.info = theObjectMgr.getRoom(roomId)
    const reason = this.info ? (hosts.length > 0 ? '' : '未配置游戏服务器') : '在其他游戏树房间'
    if (!this.info || reason) {
      clock.setTimeout(() => {
        if (laterSingletons.roomCtrl.roomId !== roomId) return
        laterSingletons.roomCtrl.traceFailure(reason)
        mvc.send(EVT.RoomInited, false)
      }, 0)
      return false
    }
    const net = new Session(roomId)
    const room = this.info
    for (const { host } of hosts)
      net.addServerConfig({
        szName: 'room',
        szAddress: host,
        /**
         * The port is read before each connection, because the lobby may name another port while the player is at his
         * table.
         */
        get wPort() {
          return room.getServerPort()
        },
      })
    net.beginAt(RoomSession.firstHost)
    net.bindLast(SIG.sigConnectClosed, this.reconnect, this)
    this.net = net
    if (!this.bound) this.bindEvent()
    this.bound = true
    return true
  }

  /** Connects to the room. If a server has sent the player away, waits until the lobby has accepted him again. */
  start(): void {
    if (laterSingletons.logic.sentAway) this.toIdle()
    else this.toConnect()
  }

  toConnect(): void {
    this.setState(new RConnectState(this))
  }

  toLogin(isReconnect: boolean): void {
    this.setState(new RLoginState(this, isReconnect))
  }

  toWork(): void {
    this.loggedIn()
    this.lobbyRenewed = false
    this.silentHosts = 0
    this.hasToldPlaces = false
    this.forgetOthers()
    this.setState(new RWorkState(this))
  }

  toIdle(): void {
    this.setState(new RIdleState(this))
  }

  toReconnect(): void {
    this.setState(new RReconncetState(this))
  }

  update(): void {
    // Pass 0, so that no time passes for the protocol's own timers. The framework doesn't need these timers.
    this.net?.update(0)
    this.noticeLoss()
  }

  /** Shows the table at which the player sits, or asks for a seat if he has none. */
  active(): void {
    // After a lost connection, the game's old protocol client still exists. Drop this client, because its data may be
    // about a hand that is over.
    this.dropClient()
    const me = this.self
    if (!me) {
      reconnectWaiting.reclaimAlert()
      laterSingletons.logic.life.ask('玩家状态异常, 请重启游戏', {}, () => laterSingletons.roomCtrl.exit())
    } else if (me.inPlay() || me.inSit() || me.inReady()) this.initFrame()
    else if (me.inFree()) this.takeSeat()
  }

  /** Creates the game's client, which asks for the state of the table. */
  initFrame(): void {
    this.dropClient()
    this.client = laterSingletons.roomCtrl.game.getClient(this)
    this.client.sendFrameInit()
  }

  /** Leaves the table and closes the connection to the room. `init` prepares a new connection. */
  close(): void {
    if (!this.net) {
      logger.warn('[RS] 房间会话不存在，忽略关闭')
      return
    }
    this.standUp()
    this.client?.reset()
    this.end()
  }

  /** Closes the connection without telling the room. */
  shutdown(): void {
    this.end()
    this.unbind()
  }

  destroy(): void {
    this.standUp()
    this.net?.sendLogout()
    this.end()
    this.unbind()
  }

  /**
   * Called right before the room sends the list of its players. Without this call, players who have left the room while
   * the connection was lost would still seem to be there.
   */
  private forgetOthers(): void {
    const room = this.session.getGameRoom()
    for (const user of room.getGameUserMap().values()) if (user !== this.self) room.removeUser(user.getId())
  }

  private takeSeat(): void {
    const { box, boxOpt, reconnectEntry, isTeamRoom } = laterSingletons.roomCtrl
    if (mySelf.inTeam) {
      // A player who has reconnected may not have agreed to another hand. The table knows whether he has.
      if (!reconnectEntry) this.handle(CMD.CheckPlazaStatus, EUserTeamState.Ready)
    } else if (box) {
      if (boxOpt.type === BoxOptType.Create) this.handle(CMD.CreateBox)
      else if (boxOpt.type === BoxOptType.Join) this.handle(CMD.JoinBox)
    } else if (!reconnectEntry && !isTeamRoom) this.handle(this.autoMatch ? CMD.MatchTable : CMD.SitDown)
  }

  override reconnect(): void {
    const { net } = this
    this.dropClient()
    clock.setTimeout(() => {
      if (net === this.net) super.reconnect()
    }, 0)
  }

  private standUp(): void {
    if (this.self?.inSit()) this.client?.sendSafeStandUp()
  }

  private dropClient(): void {
    const { client } = this
    this.client = null
    client?.destroy()
  }

  private end(): void {
    const { net } = this
    if (net) RoomSession.firstHost = net.getLastOkIndex()
    net?.off(SIG.sigConnectClosed, this.reconnect, this)
    this.setState(null)
    this.dropClient()
    this.net = null
    net?.close()
    // Drop the events that `net` hasn't passed on yet. If one of them were an error, `net` would connect to its next
    // server.
    net?.clearSocketEvents()
  }

  private unbind(): void {
    if (!this.bound) return
    this.bound = false
    this.onDestroy()
  }
}
