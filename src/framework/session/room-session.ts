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
import { late } from '../core/late'
import { logger } from '../core/logger'
import { mySelf } from '../managers/my-self'
import { Line } from './line'
import { reconnectWaiting } from './reconnect-waiting'
import { RConnectState, RIdleState, RLoginState, RReconncetState } from './room-steps'
import { RWorkState } from './room-work-state'

const { ROOM_OPT_MATCH_TABLE_FOR_USER, ROOM_OPT_SERVER_CTRL_SIT } = GameDefine

/** The connection to a game's room. Each game derives its own. */
export class RoomSession extends Line {
  /** The host that the next entry begins with: the last one may not have answered. */
  private static firstHost = 0
  info: RoomInfo | null = null
  client: AGameClient | null = null
  /** The lobby was logged in anew for a fresh token, and no login to the room has succeeded since. */
  lobbyRenewed = false
  /** Why the room has refused the last request for a table, else 0. It may answer before the table's screen listens. */
  matchRefusal = 0
  /** Hosts that have taken this entry's line and not answered its login. */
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

  /** Milliseconds. */
  get netLag(): number {
    return this.net?.getNetworkLag() ?? 0
  }

  /** The room has said that the player is between two hands. */
  get isBetweenHands(): boolean {
    const me = this.working ? this.self : null
    return !!me && (me.inFree() || me.inSit() || me.inReady())
  }

  /** The room finds a table for who wants to play. */
  get autoMatch(): boolean {
    const bits = ROOM_OPT_MATCH_TABLE_FOR_USER | ROOM_OPT_SERVER_CTRL_SIT
    return this.net?.getGameRoom().hasRoomOption(bits) ?? false
  }

  /** The game's own listeners, for as long as the session is open. */
  protected bindEvent(): void {
    throw new Error('[RS] bindEvent must be override')
  }

  /** Takes them off again. */
  protected onDestroy(): void {
    throw new Error('[RS] onDestroy must be override to remove bindEvent')
  }

  /** Whether it can start. If not, it tells so on the host's next turn. */
  init(roomId: number): boolean {
    const hosts = normalizeServerList(server.gaming)
    this.info = theObjectMgr.getRoom(roomId)
    const reason = this.info ? (hosts.length > 0 ? '' : '未配置游戏服务器') : '在其他游戏树房间'
    if (!this.info || reason) {
      clock.setTimeout(() => {
        if (late.roomCtrl.roomId !== roomId) return
        late.roomCtrl.traceFailure(reason)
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
        /** The lobby may name another port while the player is at his table. */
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

  /** Who was sent away gets no further before he is back. */
  start(): void {
    if (late.logic.sentAway) this.toIdle()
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
    this.setState(new RWorkState(this))
  }

  toIdle(): void {
    this.setState(new RIdleState(this))
  }

  toReconnect(): void {
    this.setState(new RReconncetState(this))
  }

  update(): void {
    // Its own clock stands still: the framework has no use for what hangs on it.
    this.net?.update(0)
    this.noticeLoss()
  }

  /** Brings the player to a table, as far as he isn't there. */
  active(): void {
    // After an error of the line the last table's client is still there, with a hand that may be long over.
    this.dropClient()
    const me = this.self
    if (!me) {
      reconnectWaiting.reclaimAlert()
      late.logic.life.ask('玩家状态异常, 请重启游戏', {}, () => late.roomCtrl.exit())
    } else if (me.inPlay() || me.inSit() || me.inReady()) this.initFrame()
    else if (me.inFree()) this.takeSeat()
  }

  /** Creates the game's client, which asks for the state of the table. */
  initFrame(): void {
    this.dropClient()
    this.client = late.roomCtrl.game.getClient(this)
    this.client.sendFrameInit()
  }

  /** Leaves the table and the room. Another `init` opens it again. */
  close(): void {
    if (!this.net) {
      logger.warn('[RS] 房间会话不存在，忽略关闭')
      return
    }
    this.standUp()
    this.client?.reset()
    this.end()
  }

  /** Ends it without a word to the room. */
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

  private takeSeat(): void {
    const { box, boxOpt, reconnectEntry, isTeamRoom } = late.roomCtrl
    if (mySelf.inTeam) this.handle(CMD.CheckPlazaStatus, EUserTeamState.Ready)
    else if (box) {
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
    // An error that it still has to report would make it try its next server.
    net?.clearSocketEvents()
  }

  private unbind(): void {
    if (!this.bound) return
    this.bound = false
    this.onDestroy()
  }
}
