import { ByteArchive } from '../src/net/core/byte-archive'
import { ClientPacket } from '../src/net/core/client-packet'
import { protocol } from '../src/net/core/client-socket'
import { composeMessage, readMessage } from '../src/net/core/packet'
import { SocketDataCrypt } from '../src/net/core/socket-data-crypt'
import { packetOf } from '../src/net/core/wire'
import type { ClockSource, TimerId } from '../src/platform/base/clock'
import type { Socket } from '../src/platform/io/socket'

const { MDM_KN_COMMAND, SUB_KN_DETECT_SOCKET, SUB_KN_DETECT_SOCKET_OK } = protocol.proto_kernel

/**
 * After this many milliseconds without a message, the server asks the client whether it is still there. Without this
 * question, the server would close the connections of players who only watch a table, because their clients send
 * nothing by themselves as long as messages come.
 */
const ASK_AFTER = 15000
/** After this many milliseconds without a message the connection is closed. */
const SILENCE = 25000

/**
 * How many messages a client may send in one go, and how many a second in the long run. The server closes the
 * connection of a client that sends more. The limit protects other players: many messages are passed on to them, and
 * their apps handle only about 30 messages a second. Even the quickest player sends only 5 a second.
 */
export const ALLOWANCE = { atOnce: 100, aSecond: 15 }

/**
 * The clock, random numbers and log of all servers. The servers use no other clock or random numbers, so a test that
 * runs twice with the same seed gives the same result.
 */
export interface Surroundings {
  clock: Pick<ClockSource, 'now' | 'setTimeout' | 'clearTimeout'>
  random: () => number
  log: (text: string) => void
}

/** The Unix time in seconds. */
export const unixTime = (clock: Pick<ClockSource, 'now'>): number => Math.floor(clock.now() / 1000)

/** A client's request: its main and sub opcode, the id under which it is answered, and its body. */
export interface Request {
  main: number
  sub: number
  id: number
  body: ByteArchive
}

/** Handles the requests and the end of one connection. */
export interface LineOwner {
  receive(request: Request): void
  /** Called once, whether the client or the server has closed the connection. */
  closed(): void
}

/**
 * The server's end of a client's connection. An error in a request is logged, and the requests after it are still
 * handled.
 */
export class ClientLine {
  /** Handles the requests on this connection. Set as soon as the connection is accepted. */
  owner: LineOwner | null = null
  private readonly crypt = new SocketDataCrypt()
  private lastHeard: number
  private allowance = ALLOWANCE.atOnce
  private watch: TimerId = 0
  private isOpen = true

  constructor(
    private readonly socket: Socket,
    private readonly around: Surroundings,
    private readonly name: string,
  ) {
    this.lastHeard = around.clock.now()
    socket.onmessage = (message) => this.received(message)
    socket.onclose = () => this.end()
    socket.onerror = () => this.end()
    this.watchSilence(ASK_AFTER)
  }

  /**
   * Sends a message, whose `body` holds values as `ByteArchive.push` takes them. `requestId` is the id of the request
   * that this message answers; 0 if it isn't an answer.
   */
  send(main: number, sub: number, body: readonly unknown[] = [], requestId = 0): void {
    this.sendPacket(packetOf(requestId, main, sub, body))
  }

  close(): void {
    if (!this.isOpen) return
    this.socket.close()
    this.end()
  }

  /** Sends a last message, which tells the client why the connection ends, and closes the connection. */
  retire(main: number, sub: number): void {
    this.send(main, sub)
    this.close()
  }

  private sendPacket(packet: ClientPacket): void {
    if (!this.isOpen || this.socket.readyState !== 1) return
    const message = composeMessage(packet, this.crypt)
    if (message) this.socket.send(message)
    else this.report(packet, `an answer of ${packet.str().length} bytes`)
  }

  private received(message: Uint8Array): void {
    if (!this.isOpen) return
    const now = this.around.clock.now()
    const regained = (Math.max(0, now - this.lastHeard) / 1000) * ALLOWANCE.aSecond
    this.allowance = Math.min(ALLOWANCE.atOnce, this.allowance + regained) - 1
    this.lastHeard = now
    const packet = this.allowance < 0 ? 'one too many' : readMessage(message, this.crypt)
    if (packet instanceof ClientPacket) this.handle(packet)
    else {
      // Closes the connection, because a damaged message makes all later messages unreadable: the key for each message
      // depends on the messages before it.
      this.around.log(`${this.name}: a message that is ${packet}`)
      this.close()
    }
  }

  private handle(packet: ClientPacket): void {
    if (packet.getMainOpcode() === MDM_KN_COMMAND) {
      if (packet.getSubOpcode() !== SUB_KN_DETECT_SOCKET) return
      packet.setOpcode(MDM_KN_COMMAND, SUB_KN_DETECT_SOCKET_OK)
      this.sendPacket(packet)
      return
    }
    try {
      this.owner?.receive({
        main: packet.getMainOpcode(),
        sub: packet.getSubOpcode(),
        id: packet.getRequestId(),
        body: new ByteArchive(packet),
      })
    } catch (error) {
      this.report(packet, error)
    }
  }

  private end(): void {
    if (!this.isOpen) return
    this.isOpen = false
    this.around.clock.clearTimeout(this.watch)
    try {
      this.owner?.closed()
    } catch (error) {
      this.around.log(`${this.name}: ${describe(error)}`)
    }
  }

  private watchSilence(ms: number): void {
    this.watch = this.around.clock.setTimeout(() => {
      const silent = this.around.clock.now() - this.lastHeard
      if (silent >= SILENCE) return this.close()
      if (silent < ASK_AFTER) return this.watchSilence(ASK_AFTER - silent)
      this.send(MDM_KN_COMMAND, SUB_KN_DETECT_SOCKET)
      this.watchSilence(SILENCE - silent)
    }, ms)
  }

  private report(packet: ClientPacket, error: unknown): void {
    this.around.log(`${this.name} ${packet.getMainOpcode()}/${packet.getSubOpcode()}: ${describe(error)}`)
  }
}

export const describe = (error: unknown): string =>
  error instanceof Error ? (error.stack ?? error.message) : String(error)
