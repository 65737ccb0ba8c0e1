import { SIG_NAME } from '../defs/sig-tag'
import type { ClientPacket } from './client-packet'
import { ClientSocket, SOCKET_EVENTS, type SocketEvent } from './client-socket'
import { Event } from './events'

const MAX_WAITING_PACKETS = 1000

/** One server that a session may connect to. */
export class ServerConfig {
  constructor(
    /** What the server is: "plaza" for the lobby, or "room". */
    public szName = '',
    /** The scheme and the host, without the port. */
    public szAddress = '',
    public wPort = 0,
  ) {}
}

/** A queue: `try_pop` returns the oldest element. */
export class LockedQueue<T> {
  m_queue: T[] = []

  push(element: T): void {
    this.m_queue.push(element)
  }

  try_pop(): { bl: boolean; result: T | null } {
    const bl = this.m_queue.length > 0
    return { bl, result: this.m_queue.shift() ?? null }
  }

  empty(): boolean {
    return this.m_queue.length === 0
  }

  size(): number {
    return this.m_queue.length
  }

  clean(): void {
    this.m_queue = []
  }
}

const eventHandlers: Record<number, (session: ClientSession, code: number, text: string) => void> = {
  [SOCKET_EVENTS.SOCKET_EVENT_CONNECTFAILED]: (session, code, text) => session.handleConnectFailed(code, text),
  [SOCKET_EVENTS.SOCKET_EVENT_CONNECTSUCCESS]: (session) => session.handleConnectSuccess(),
  [SOCKET_EVENTS.SOCKET_EVENT_CONNECTCLOSED]: (session, code, text) => session.handleConnectClosed(code, text),
  [SOCKET_EVENTS.SOCKET_EVENT_NETWORKLAG_CHANGED]: (session) => session.handleNetworkLagChanged(),
  [SOCKET_EVENTS.SOCKET_EVENT_HEARTTIMEOUT]: (session) => session.handleHeartTimeOut(),
  [SOCKET_EVENTS.SOCKET_EVENT_DATAERROR]: (session) => session.handleDataError(),
}

const endsLine = (event?: SocketEvent): boolean =>
  event?.socketEvent === SOCKET_EVENTS.SOCKET_EVENT_CONNECTCLOSED ||
  event?.socketEvent === SOCKET_EVENTS.SOCKET_EVENT_CONNECTFAILED

/**
 * Base of the lobby's and the room's session. Has one socket and tries several servers in turn. Packets and events that
 * arrive wait until `update` handles them.
 */
export class ClientSession extends Event {
  protected socket = new ClientSocket(this)
  protected serverConfigs: ServerConfig[] = []
  protected nStartIndex = 0
  protected nCurIndex = 0
  protected _lastOkIndex = 0
  protected _triedCount = 0
  protected socketEvents: SocketEvent[] = []
  protected recvQueue = new LockedQueue<ClientPacket>()

  /** Does nothing. A derived session can override this method to set itself up. */
  init(): void {}

  /** Does nothing. A derived session can override this method to clean up. */
  destroy(): void {}

  addServerConfig(config: ServerConfig): void {
    this.serverConfigs.push(config)
  }

  clearServerConfigs(): void {
    this.serverConfigs = []
  }

  getServerConfigCount(): number {
    return this.serverConfigs.length
  }

  getServerConfig(index: number): ServerConfig | undefined {
    return this.serverConfigs[index]
  }

  getCurServerIndex(): number {
    return this.nCurIndex
  }

  getLastOkIndex(): number {
    return this._lastOkIndex
  }

  /**
   * Makes the next connection begin with this server. Callers get the index from `getLastOkIndex` and pass it to
   * `connect`.
   */
  beginAt(index: number): void {
    this._lastOkIndex = index % this.serverConfigs.length
  }

  /**
   * Tries each server once, beginning with `startIndex`. False when that server doesn't exist or the last connection
   * isn't closed.
   */
  connect(startIndex: number): boolean {
    if (!this.isClosed()) return false
    this.nStartIndex = startIndex
    this._triedCount = 0
    return this.attempt(startIndex)
  }

  isConnected(): boolean {
    return this.socket.isConnected()
  }

  isClosed(): boolean {
    return this.socket.isClosed()
  }

  isClosedByServer(): boolean {
    return this.socket.isClosedByServer()
  }

  /** Closes the connection and drops the waiting packets. The socket's waiting events are still handled. */
  close(): void {
    this.socket.closeSocket()
    this.socket.destroy()
    this.recvQueue.clean()
  }

  /** Sends a packet. If the connection isn't open, the packet is lost. */
  sendPacket(packet: ClientPacket): void {
    this.socket.sendPacket(packet)
  }

  queuePacket(packet: ClientPacket): void {
    this.recvQueue.push(packet)
    if (this.recvQueue.size() <= MAX_WAITING_PACKETS) return
    console.warn('包的大小大于1000关闭连接')
    this.close()
  }

  queueSocketEvent(event: SocketEvent): void {
    this.socketEvents.push(event)
  }

  /** Whether packets still wait to be handled. The connection that brought these packets may already be closed. */
  hasWaitingPackets(): boolean {
    return !this.recvQueue.empty()
  }

  /** Handles the oldest waiting event of the socket. Derived sessions handle one packet first. */
  update(_elapsed?: number): void {
    // If the next event is the end of the connection, first handle all waiting packets. These packets say why the
    // server has closed the connection, and whether the app should reconnect.
    if (this.hasWaitingPackets() && endsLine(this.socketEvents[0])) return
    const event = this.socketEvents.shift()
    if (event) eventHandlers[event.socketEvent]?.(this, event.errorCode, event.errorMsg)
  }

  clearSocketEvents(): void {
    this.socketEvents = []
  }

  /** Milliseconds that a message takes to the server, as measured by the last probe. */
  getNetworkLag(): number {
    return this.socket.getNetworkLag()
  }

  handleConnectFailed(code: number, text: string): void {
    if (this._triedCount >= this.serverConfigs.length) {
      this.m_sigConnectError(code, text)
      return
    }
    const next = (this.nCurIndex + 1) % this.serverConfigs.length
    console.warn('[ClientSession] 节点连接失败，尝试下一节点:', this.nCurIndex, '->', next, code, text)
    this.attempt(next)
  }

  handleConnectSuccess(): void {
    this._lastOkIndex = this.nCurIndex
    this._triedCount = 0
    this.m_sigConnectSuccess()
  }

  handleConnectClosed(code: number, text: string): void {
    this.m_sigConnectClosed(code, text)
  }

  handleNetworkLagChanged(): void {
    this.m_sigNetworkLagChanged()
  }

  handleHeartTimeOut(): void {
    this.m_sigHeartTimeOut()
  }

  handleDataError(): void {
    this.m_sigDataError()
  }

  m_sigConnectError(code: number, text: string): void {
    this.doTrigger(SIG_NAME.sigConnectError, code, text)
  }

  m_sigConnectSuccess(): void {
    this.doTrigger(SIG_NAME.sigConnectSuccess)
  }

  m_sigConnectClosed(code: number, text: string): void {
    this.doTrigger(SIG_NAME.sigConnectClosed, code, text)
  }

  m_sigNetworkLagChanged(): void {
    this.doTrigger(SIG_NAME.sigNetworkLagChanged)
  }

  m_sigHeartTimeOut(): void {
    this.doTrigger(SIG_NAME.sigHeartTimeout)
  }

  m_sigDataError(): void {
    this.doTrigger(SIG_NAME.sigCSDataError)
  }

  doTrigger(signal: number, ...args: unknown[]): void {
    this.trigger(String(signal), args)
  }

  private attempt(index: number): boolean {
    const config = this.serverConfigs[index]
    if (!config) return false
    this.nCurIndex = index
    this._triedCount++
    this.socket.connect(config.szAddress, config.wPort, config.szName)
    return true
  }
}
