import { ServerConfig } from '../../net/core/client-session'
import { PlazaSession as Session } from '../../net/lobby/plaza-session'
import { clock, type TimerId } from '../../platform/base/clock'
import { stage } from '../../platform/engine/stage'
import { CMD, type Command, type Commands } from '../core/cmd'
import { normalizeServerList, SIG, server } from '../core/define'
import type { PSessionState } from './plaza-state'
import { PConnectState, PLoginState, PReconnectState } from './plaza-states'
import { PWorkState } from './plaza-work-state'

/** A working connection that has been gone for so long without a word has ended itself. */
const SILENT_LOSS = 1000
/** Who hasn't been here for so long may have gone on with another device, which a login from here would throw out. */
const ABSENCE = 60000
/** After a sleep a dead line looks open until its heartbeat has tried it. */
const HEARTBEAT = 13000

/** The connection to the lobby, with the step of its way that it is at. */
export class PlazaSession {
  /** The server that the next one begins with: the player may have given up a silent one. */
  private static firstServer = 0
  readonly session = new Session()
  state: PSessionState | null = null
  /** Attempts to reconnect, in a row. */
  numReconnect = 0
  /** The player has been told of a lost line, and no login has succeeded since. */
  hasToldLoss = false
  private lostAt = 0
  /** When the player was last known to be here: by a touch, or by a line that worked. */
  private presentAt = clock.now()
  private polledAt = clock.now()
  private trustedFrom = 0
  private nextPacket: TimerId = 0

  constructor() {
    const servers = normalizeServerList(server.connect)
    if (servers.length === 0) throw new Error('大厅连接服务器未配置！')
    for (const { host, port } of servers) this.session.addServerConfig(new ServerConfig('plaza', host, port))
    this.session.beginAt(PlazaSession.firstServer)
    this.session.bindLast(SIG.sigConnectClosed, this.reconnect, this)
    stage.root.on('touchEnd', this.touched, this)
  }

  get connected(): boolean {
    return this.session.isConnected()
  }

  get working(): boolean {
    return this.state?.working ?? false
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
    this.hasToldLoss = false
    this.setState(new PWorkState(this))
  }

  toReconnect(): void {
    this.setState(new PReconnectState(this))
  }

  setState(state: PSessionState | null): void {
    this.state?.exit()
    this.state = state
    state?.enter()
  }

  handle<C extends Command>(command: C, ...data: Commands[C]): void {
    this.state?.handle(command, ...data)
  }

  reconnect(): void {
    this.handle(CMD.Reconnect)
  }

  update(): void {
    this.workOff()
    this.notePresence()
    if (!this.working || this.connected || this.session.hasWaitingPackets()) this.lostAt = 0
    else if (!this.lostAt) this.lostAt = clock.now()
    else if (clock.now() - this.lostAt >= SILENT_LOSS) {
      this.lostAt = 0
      this.reconnect()
    }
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
