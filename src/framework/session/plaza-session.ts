import { ServerConfig } from '../../net/core/client-session'
import { PlazaSession as Session } from '../../net/lobby/plaza-session'
import { clock, type TimerId } from '../../platform/base/clock'
import { stage } from '../../platform/engine/stage'
import { normalizeServerList, SIG, server } from '../core/define'
import { Line } from './line'
import { PConnectState, PLoginState, PReconnectState } from './plaza-steps'
import { PWorkState } from './plaza-work-state'

/**
 * If the connection to the lobby is lost and the player hasn't touched the screen for this many milliseconds, he counts
 * as away. The app then doesn't log in to the lobby by itself, because he may be playing on another device, and the
 * login would log him out there.
 */
const ABSENCE = 60000
/**
 * After the device has slept, a connection may seem open although it is dead. The heartbeat needs this many
 * milliseconds to notice that.
 */
const HEARTBEAT = 13000

/**
 * The app's connection to the lobby: connects, logs in and reconnects. The `PlazaSession` of `src/net` speaks the
 * protocol.
 */
export class PlazaSession extends Line {
  /**
   * The index of the server that the next `PlazaSession` tries first: the last one that answered, or the next one in
   * the list after a server that didn't answer.
   */
  private static firstServer = 0
  readonly session = new Session()
  /**
   * When the player was last known to use this device: when he touched the screen, or while the app was logged in to
   * the lobby.
   */
  private presentAt = clock.now()
  /** When `notePresence` was last called. If the next call comes much later than usual, the device has slept. */
  private polledAt = clock.now()
  /**
   * Until this time, an open connection to the lobby doesn't prove that the player uses this device. Set when the
   * device has slept, because the connection may be dead without the app knowing it yet.
   */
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

  /** Whether the player may be playing on another device by now. */
  get isPlayerAway(): boolean {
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

  /**
   * Handles one waiting packet, and then starts a time-out of 0 milliseconds for the next packet. If each packet waited
   * for the app's next tick, the twenty or so packets that answer a login would take too long.
   */
  private workOff(): void {
    clock.clearTimeout(this.nextPacket)
    this.session.update()
    if (this.session.hasWaitingPackets()) this.nextPacket = clock.setTimeout(() => this.workOff(), 0)
  }

  /** Closes the connection, and drops the connection's events that are still waiting to be handled. */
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
