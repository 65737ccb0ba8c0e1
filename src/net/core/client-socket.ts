import { clock, type TimerId } from '../../platform/base/clock'
import { openSocket, type Socket } from '../../platform/io/socket'
import { ClientPacket } from './client-packet'
import { areNewLinesDelayed, lineFailed, restartFailureCount } from './failed-lines'
import { composeMessage, PacketTail, readMessage } from './packet'
import { SocketDataCrypt } from './socket-data-crypt'

export const protocol = {
  /** Messages about the connection itself, such as probes. Their main opcode is 0. */
  proto_kernel: {
    MDM_KN_COMMAND: 0,
    SUB_KN_DETECT_SOCKET: 1,
    SUB_KN_DATA_SEND_COMPLETE: 2,
    SUB_KN_RECONNECT: 3,
    SUB_KN_DATA_SEND_COMPLETE_OK: 4,
    SUB_KN_DETECT_SOCKET_OK: 5,
    SUB_KN_MESSAGE: 200,
  },
} as const

export const SOCKET_EVENTS = {
  SOCKET_EVENT_NONE: 0,
  SOCKET_EVENT_CONNECTFAILED: 1,
  SOCKET_EVENT_CONNECTSUCCESS: 2,
  SOCKET_EVENT_CONNECTCLOSED: 3,
  SOCKET_EVENT_NETWORKLAG_CHANGED: 4,
  SOCKET_EVENT_HEARTTIMEOUT: 5,
  SOCKET_EVENT_DATAERROR: 6,
} as const

export interface SocketEvent {
  socketEvent: number
  errorCode: number
  errorMsg: string
}

/** The session that owns the socket. It queues events and packets, and handles them one by one in `update`. */
export interface SocketOwner {
  queueSocketEvent(event: SocketEvent): void
  queuePacket(packet: ClientPacket): void
}

const { MDM_KN_COMMAND, SUB_KN_DETECT_SOCKET, SUB_KN_DETECT_SOCKET_OK } = protocol.proto_kernel
const { SOCKET_EVENT_CONNECTFAILED, SOCKET_EVENT_CONNECTSUCCESS, SOCKET_EVENT_CONNECTCLOSED } = SOCKET_EVENTS
const OPEN = 1
const CLOSING = 2
const CLOSED = 3

/** A connection that hasn't opened after this many milliseconds is given up. */
const CONNECT_TIMEOUT = 3000
/** Replaces `CONNECT_TIMEOUT` while the browser may be delaying new connections. Milliseconds. */
const PATIENT_TIMEOUT = 8000

/**
 * One connection to one server. Sends a probe when the connection has opened, and whenever no message has come for a
 * while. Closes the connection if nothing comes after a probe.
 */
export class ClientSocket {
  /**
   * After this many milliseconds without a message, the socket sends a probe. If no message at all comes within the
   * same time after the probe, the socket closes the connection.
   */
  readonly timeout = 6000

  private readonly _crypt = new SocketDataCrypt()
  /**
   * Unscrambles each packet that `_crypt` has scrambled, to test whether the check codes agree. `_crypt` and `_crypt2`
   * must process the same packets, because their keys change with each packet.
   */
  private readonly _crypt2 = new SocketDataCrypt()
  // The ids of the timers. `connectTimeoutId` is 0 while the connect timer isn't running.
  private connectTimeoutId: TimerId = 0
  private timeoutId: TimerId = 0
  private headrtTimeoutId: TimerId = 0
  private headrtSTime = 0
  private headrtDTime = 0
  private _tag = ''
  private ws: Socket | undefined

  constructor(private readonly _session: SocketOwner) {}

  connect(address: string, port: number, tag = ''): number {
    this._tag = tag
    this.init()
    try {
      this.ws = openSocket(`${address}:${port}/`)
    } catch (error) {
      console.warn('exception connect faild', error)
      // Report the failure, so that the session tries its next server. Without this event the session would wait for
      // ever.
      this.report(SOCKET_EVENT_CONNECTFAILED, -1, '连接失败')
      return 0
    }
    this.connectTimeoutId = clock.setTimeout(
      () => {
        this.closeSocket()
        this.destroy()
        this.report(SOCKET_EVENT_CONNECTFAILED, -4, '连接超时')
      },
      areNewLinesDelayed() ? PATIENT_TIMEOUT : CONNECT_TIMEOUT,
    )
    this.ws.onopen = () => this.opened()
    this.ws.onmessage = (data) => this.received(data)
    this.ws.onclose = () => {
      this.destroy()
      this.report(SOCKET_EVENT_CONNECTCLOSED, 0, '连接关闭')
    }
    this.ws.onerror = () => this.failed()
    return 0
  }

  /** Sends a packet. Returns 0 after sending, -1 without an open connection, and -2 if the payload is too long. */
  sendPacket(packet: ClientPacket): number {
    if (!this.ws || !this.isConnected()) return -1
    const message = composeMessage(packet, this._crypt)
    if (!message) return -2
    const tail = message.length - 8
    const checkCode = new PacketTail(message, tail).get_dwCheckCode()
    const checkCode2 = this._crypt2.decrpytRecv(message.slice(16, tail))
    if (checkCode !== checkCode2) console.warn('checkCode:', checkCode, ' checkCode2: ', checkCode2)
    this.ws.send(message)
    return 0
  }

  isConnected(): boolean {
    return this.ws?.readyState === OPEN
  }

  isClosed(): boolean {
    return !this.ws || this.ws.readyState === CLOSED
  }

  isClosedByServer(): boolean {
    return false
  }

  closeSocket(): void {
    if (!this.ws) return
    if (this.ws.readyState < CLOSING) this.ws.close()
    else this.report(SOCKET_EVENT_CONNECTCLOSED, -2, `连接处于已关闭或正在关闭状态-${this._tag}`)
  }

  init(): void {
    if (this.ws) this.destroy()
  }

  /** Closes the connection without reporting any event, and resets the socket for the next one. */
  destroy(): void {
    const { ws } = this
    this.ws = undefined
    if (ws) {
      ws.onopen = ws.onmessage = ws.onclose = ws.onerror = null
      if (ws.readyState < CLOSING) ws.close()
    }
    // If the connect timer still runs, the connection never opened, so count it as failed.
    if (this.connectTimeoutId) lineFailed()
    this.headrtDTime = 0
    this._crypt.initialize()
    this._crypt2.initialize()
    this.clearConnectTimer()
    this.clearHeart()
  }

  /** Half the round trip of the last probe, in milliseconds; 0 before the first answer. */
  getNetworkLag(): number {
    return this.headrtDTime
  }

  private opened(): void {
    this.clearConnectTimer()
    restartFailureCount()
    this.report(SOCKET_EVENT_CONNECTSUCCESS, 0, '')
    this.heartStart()
  }

  private failed(): void {
    // If the connect timer still runs, the connection never opened, so reset the socket. `readyState` can't tell this,
    // because the browser has already set it to closed.
    if (this.connectTimeoutId) this.destroy()
    this.report(SOCKET_EVENT_CONNECTFAILED, -1, '连接失败')
  }

  private received(data: Uint8Array): void {
    const result = readMessage(data, this._crypt)
    if (result === 'short') return
    if (result === 'invalid') this.dataError()
    else if (result instanceof ClientPacket && this.isConnected()) this.dispatch(result)
    // Restart the probe timer only if the socket is still open. `dataError` closes the socket, and a session closes the
    // socket when too many packets are waiting.
    if (this.ws) this.heartCheck()
  }

  private dataError(): void {
    if (this.isConnected()) this.report(SOCKET_EVENT_CONNECTCLOSED, -1, '数据错误')
    this.closeSocket()
    this.destroy()
  }

  private dispatch(packet: ClientPacket): void {
    const isKernel = packet.getMainOpcode() === MDM_KN_COMMAND
    if (!isKernel) this._session.queuePacket(packet)
    else if (packet.getSubOpcode() === SUB_KN_DETECT_SOCKET) {
      packet.setOpcode(MDM_KN_COMMAND, SUB_KN_DETECT_SOCKET_OK)
      this.sendPacket(packet)
    } else if (packet.getSubOpcode() === SUB_KN_DETECT_SOCKET_OK) {
      this.headrtDTime = Math.floor((clock.now() - this.headrtSTime) / 2)
    }
  }

  private heartStart(): void {
    this.headrtSTime = clock.now()
    const requestId = Number(String(this.headrtSTime).slice(5))
    this.sendPacket(new ClientPacket(requestId, MDM_KN_COMMAND, SUB_KN_DETECT_SOCKET))
    this.headrtTimeoutId = clock.setTimeout(() => {
      this.closeSocket()
      this.destroy()
      this.report(SOCKET_EVENT_CONNECTCLOSED, -3, '心跳超时')
    }, this.timeout)
  }

  private heartCheck(): void {
    this.clearHeart()
    this.timeoutId = clock.setTimeout(() => this.heartStart(), this.timeout)
  }

  private clearHeart(): void {
    clock.clearTimeout(this.timeoutId)
    clock.clearTimeout(this.headrtTimeoutId)
  }

  private clearConnectTimer(): void {
    clock.clearTimeout(this.connectTimeoutId)
    this.connectTimeoutId = 0
  }

  private report(socketEvent: number, errorCode: number, errorMsg: string): void {
    this._session.queueSocketEvent({ socketEvent, errorCode, errorMsg })
  }
}
