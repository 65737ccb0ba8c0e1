import { ServerConfig } from '../../net/core/client-session'
import { PlazaSession as Session } from '../../net/lobby/plaza-session'
import { clock, type TimerId } from '../../platform/base/clock'
import { stage } from '../../platform/engine/stage'
import { normalizeServerList, SIG, server } from '../core/define'
import { Line } from './line'
import { PConnectState, PLoginState, PReconnectState } from './plaza-steps'
import { PWorkState } from './plaza-work-state'

/** Who hasn't been here for so long may have gone on with another device, which a login from here would throw out. */
const ABSENCE = 60000
/** After a sleep a dead line looks open until its heartbeat has tried it. */
const HEARTBEAT = 13000

/** The connection to the lobby. */
export class PlazaSession extends Line {
  /** The server that the next one begins with: the player may have given up a silent one. */
  private static firstServer = 0
  readonly session = new Session()
  /** When the player was last known to be here: by a touch, or by a line that worked. */
  private presentAt = clock.now()
  private polledAt = clock.now()
  private trustedFrom = 0
  private nextPacket: TimerId = 0

  constructor() {
    super()
    const servers = normalizeServerList(server.connect)
    if (servers.length === 0) throw new Error('大厅连接服务器未配置！')
    for (const { host, port } of servers) this.session.addServerConfig(new ServerConfig('plaza', host, port))
    this.session.beginAt(PlazaSession.firstServer)
    this.session.bindLast(SIG.sigConnectClosed, this.reconnect, this)
    stage.root.on('touchEnd', this.touched, this)
  }

  get isLeftAlone(): boolean {
    return clock.now() - this.presentAt >= ABSENCE
  }

  start(): void {
    this.toConnect()
  }

  toConnect(isReconnect = false): void {
    this.setState(new PConnectState(this, isReconnect))
  }

  toLogin(isReconnect: boolean): void {
    this.setState(new PLoginState(this, isReconnect))
  }

  toWork(): void {
    this.loggedIn()
    this.setState(new PWorkState(this))
  }

  toReconnect(): void {
    this.setState(new PReconnectState(this))
  }

  update(): void {
    this.workOff()
    this.notePresence()
    this.noticeLoss()
  }

  private touched(): void {
    this.presentAt = clock.now()
  }

  private notePresence(): void {
    const now = clock.now()
    if (now - this.polledAt >= ABSENCE) this.trustedFrom = now + HEARTBEAT
    this.polledAt = now
    if (this.working && this.connected && now >= this.trustedFrom) this.presentAt = now
  }

  /** A login is answered with some twenty packets: the next one gets its own turn, but doesn't wait for a tick. */
  private workOff(): void {
    clock.clearTimeout(this.nextPacket)
    this.session.update()
    if (this.session.hasWaitingPackets()) this.nextPacket = clock.setTimeout(() => this.workOff(), 0)
  }

  /** Closes the connection; what it has still reported is dropped. */
  shutdown(): void {
    this.session.close()
    this.session.clearSocketEvents()
  }

  destroy(): void {
    PlazaSession.firstServer = this.session.getLastOkIndex()
    this.session.off(SIG.sigConnectClosed, this.reconnect, this)
    stage.root.off('touchEnd', this.touched, this)
    this.setState(null)
    this.shutdown()
  }
}
