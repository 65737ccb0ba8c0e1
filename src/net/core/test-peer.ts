/*
 * Plays the server's side of a connection without a network. The constructor hands `accept` to
 * `useSockets`, so each connection the client opens gets a line whose `send` leads straight into
 * `receive`, while `send` here goes through `composeMessage` to the line's `onmessage`. Every
 * connection has a cipher of its own, because keys run on from packet to packet.
 */
import { clock } from '../../platform/base/clock'
import { type Socket, useSockets } from '../../platform/io/socket'
import { ByteArchive } from './byte-archive'
import { ClientPacket } from './client-packet'
import { protocol } from './client-socket'
import { composeMessage, readMessage } from './packet'
import { SocketDataCrypt } from './socket-data-crypt'

const { MDM_KN_COMMAND, SUB_KN_DETECT_SOCKET, SUB_KN_DETECT_SOCKET_OK } = protocol.proto_kernel

/** A server in memory. Accepts every connection, and uses the latest one to send and receive. */
export class TestPeer {
  private received: ClientPacket[] = []
  private line: (Socket & { readyState: number }) | undefined
  private crypt = new SocketDataCrypt()

  constructor() {
    useSockets(() => this.accept())
  }

  /** The packets that the client has sent since the last call, without its probes. */
  take(): ClientPacket[] {
    return this.received.splice(0)
  }

  /** Sends a packet to the client. `body` lists the packet's fields in the form that `ByteArchive.push` takes. */
  send(main: number, sub: number, body: readonly unknown[] = [], requestId = 0): void {
    const packet = new ClientPacket(requestId, main, sub)
    new ByteArchive(packet).push(body)
    this.sendPacket(packet)
  }

  sendPacket(packet: ClientPacket): void {
    const message = composeMessage(packet, this.crypt)
    if (!message) throw new Error(`a payload of ${packet.str().length} bytes`)
    this.sendBytes(message)
  }

  sendBytes(message: Uint8Array): void {
    // Before the first connection there is no line, and the bytes are dropped silently.
    this.line?.onmessage?.(message)
  }

  close(): void {
    const { line } = this
    // State 3 means closed. The check keeps `onclose` from firing twice, or after the client has
    // closed the line itself.
    if (!line || line.readyState === 3) return
    line.readyState = 3
    line.onclose?.(1000, '')
  }

  private accept(): Socket {
    const crypt = new SocketDataCrypt()
    this.crypt = crypt
    const line: Socket & { readyState: number } = {
      readyState: 0,
      onopen: null,
      onmessage: null,
      onclose: null,
      onerror: null,
      // The line holds on to its own cipher, because `this.crypt` already belongs to the newer
      // connection once the client reconnects.
      send: (message) => this.receive(message, crypt),
      close: () => {
        line.readyState = 3
      },
    }
    this.line = line
    // Opening waits for a timer, so that the client can set its handlers on the returned line
    // first. A line closed in the meantime is in state 3 and never opens.
    clock.setTimeout(() => {
      if (line.readyState !== 0) return
      line.readyState = 1
      line.onopen?.()
    }, 0)
    return line
  }

  private receive(message: Uint8Array, crypt: SocketDataCrypt): void {
    const packet = readMessage(message, crypt)
    if (typeof packet === 'string') throw new Error(`the client sent a message that is ${packet}`)
    if (packet.getMainOpcode() === MDM_KN_COMMAND) {
      if (packet.getSubOpcode() === SUB_KN_DETECT_SOCKET) this.send(MDM_KN_COMMAND, SUB_KN_DETECT_SOCKET_OK)
    } else this.received.push(packet)
  }
}
