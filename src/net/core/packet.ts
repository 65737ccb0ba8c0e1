import { inflateZlib } from '../../platform/io/inflate'
import { ClientPacket } from './client-packet'
import type { SocketDataCrypt } from './socket-data-crypt'

const HEAD = 16
const COMMAND = 16
const TAIL = 8

/** The largest unpacked payload, in bytes. Without a limit, a small packed message could fill the memory. */
const MAX_INFLATED = 4 * 1024 * 1024

export const packet = {
  PACKET_VERSION: 0xfd0afd0a,
  /** The largest message in bytes, headers included. */
  MAX_PACKET_SIZE: 0xf000,
  /** The largest payload in bytes. */
  MAX_COMMAND_DATA_SIZE: 0xf000 - HEAD - TAIL - COMMAND,
  /** Option bit: the payload is compressed. */
  PACKET_OPT_ZIP: 0x100,
} as const

/** Base of a message's header records. Reads and writes a header's fields directly in the bytes of the message. */
export class APacket {
  readonly kind = 'struct'
  protected readonly view: DataView

  constructor(
    readonly length: number,
    bytes: Uint8Array,
    at: number,
  ) {
    if (at + length > bytes.length) throw new RangeError('PacketHead out of range')
    this.view = new DataView(bytes.buffer, bytes.byteOffset + at, length)
  }
}

type Accessors<Field extends string> = { [F in Field as `get_${F}`]: () => number } & {
  [F in Field as `set_${F}`]: (value: number) => void
}

/** Makes the class of a header record from its fields, which are listed in order, with their widths in bytes. */
function record<Field extends string>(length: number, fields: Record<Field, 2 | 4>) {
  class Fields extends APacket {
    constructor(bytes: Uint8Array, at = 0) {
      super(length, bytes, at)
    }
  }
  let next = 0
  for (const [name, width] of Object.entries<2 | 4>(fields)) {
    const at = next
    next += width
    Object.assign(Fields.prototype, {
      [`get_${name}`](this: { view: DataView }) {
        return width === 2 ? this.view.getUint16(at, true) : this.view.getUint32(at, true)
      },
      [`set_${name}`](this: { view: DataView }, value: number) {
        if (width === 2) this.view.setUint16(at, value, true)
        else this.view.setUint32(at, value, true)
      },
    })
  }
  return Fields as unknown as new (
    bytes: Uint8Array,
    at?: number,
  ) => APacket & Accessors<Field>
}

export const PacketHead = record(HEAD, {
  cbSize: 2,
  ignore: 2,
  dwVersion: 4,
  dwOption: 4,
  wPacketSize: 2,
  wDataSize: 2,
})

export const PacketCommand = record(COMMAND, {
  cbSize: 2,
  ignore: 2,
  dwRequestID: 4,
  wMainCmdID: 2,
  wSubCmdID: 2,
  wDataSize: 2,
  dummy2: 2,
})

export const PacketTail = record(TAIL, { cbSize: 2, ignore: 2, dwCheckCode: 4 })

/**
 * The message that carries the packet `from`, scrambled by the connection's `crypt`; null when the payload is too long.
 */
export function composeMessage(from: ClientPacket, crypt: SocketDataCrypt): Uint8Array | null {
  const payload = from.str()
  if (payload.length > packet.MAX_COMMAND_DATA_SIZE) return null
  const area = COMMAND + payload.length
  const message = new Uint8Array(HEAD + area + TAIL)

  const head = new PacketHead(message)
  head.set_cbSize(HEAD)
  head.set_dwVersion(packet.PACKET_VERSION)
  head.set_dwOption(from.getOption())
  head.set_wPacketSize(message.length)
  head.set_wDataSize(area)

  const command = new PacketCommand(message, HEAD)
  command.set_cbSize(COMMAND)
  command.set_dwRequestID(from.getRequestId())
  command.set_wMainCmdID(from.getMainOpcode())
  command.set_wSubCmdID(from.getSubOpcode())
  command.set_wDataSize(payload.length)
  message.set(payload, HEAD + COMMAND)

  const tail = new PacketTail(message, HEAD + area)
  tail.set_cbSize(TAIL)
  tail.set_dwCheckCode(crypt.encryptSend(message.subarray(HEAD), area))
  return message
}

/**
 * `short`: the message ends too early. `invalid`: the headers or the check code are wrong, so the sender uses another
 * protocol or other keys.
 */
export type Unreadable = 'short' | 'invalid' | 'damaged payload'

/**
 * Reads the packet out of a message. The sender's headers may be longer than ours, so the payload is found by the sizes
 * that the headers state.
 */
export function readMessage(message: Uint8Array, crypt: SocketDataCrypt): ClientPacket | Unreadable {
  if (message.length < 2) return 'short'
  if ((message[0]! | (message[1]! << 8)) < HEAD) return 'invalid'
  if (message.length < HEAD) return 'short'
  const head = new PacketHead(message)
  const begin = head.get_cbSize()
  const end = begin + head.get_wDataSize()
  if (head.get_dwVersion() !== packet.PACKET_VERSION || head.get_wPacketSize() < end) return 'invalid'
  if (message.length < end + TAIL) return 'short'
  const tail = new PacketTail(message, end)
  if (tail.get_cbSize() < TAIL) return 'invalid'

  const area = message.slice(begin, end)
  if (crypt.decrpytRecv(area) !== tail.get_dwCheckCode()) return 'invalid'
  if (area.length < COMMAND) return 'short'
  const command = new PacketCommand(area)
  if (command.get_cbSize() < COMMAND) return 'invalid'

  const result = new ClientPacket(command.get_dwRequestID(), command.get_wMainCmdID(), command.get_wSubCmdID())
  const payload = area.subarray(command.get_cbSize())
  const size = command.get_wDataSize()
  if (size === 0 || !(head.get_dwOption() & packet.PACKET_OPT_ZIP)) {
    result.inflateData = payload.subarray(0, size)
    return result
  }
  if (payload.length < 4) return 'short'
  if (payload.subarray(0, 4).some((byte) => byte !== 0)) {
    try {
      result.inflateData = inflateZlib(payload.subarray(4), MAX_INFLATED)
    } catch (error) {
      console.warn('a packed payload cannot be read:', error)
      return 'damaged payload'
    }
  }
  return result
}
