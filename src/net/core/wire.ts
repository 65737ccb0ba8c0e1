import { ByteArchive, type FieldTypes } from './byte-archive'
import { ClientPacket } from './client-packet'
import { CustomSerializer } from './custom-serializer'

/** A packet whose body consists of the values in `body`, as `ByteArchive.push` writes them. */
export function packetOf(requestId: number, main: number, sub: number, body: readonly unknown[] = []): ClientPacket {
  const packet = new ClientPacket(requestId, main, sub)
  new ByteArchive(packet).push(body)
  return packet
}

/** Calls `write` with an empty archive and returns the bytes that it has written, as a value for `ByteArchive.push`. */
export function written(write: (a: ByteArchive) => void): Uint8Array {
  const packet = new ClientPacket()
  write(new ByteArchive(packet))
  return packet.str()
}

/** Turns a text into bytes for `ByteArchive.push`, in the form in which `CustomSerializer.MfcSaveString` writes it. */
export const mfc = (text = ''): Uint8Array => written((a) => CustomSerializer.MfcSaveString(a, text))

/** Handles one kind of packet for a session. `a` stands at the start of the packet's body. */
export type HandlerOf<Session> = (session: Session, a: ByteArchive, packet: ClientPacket) => void

interface Triggers {
  doTrigger(signal: number, ...values: unknown[]): unknown
}

/**
 * Makes a handler that fires `signal` with the fields of the body. If the body is cut off, the missing fields are
 * undefined. They aren't 0, because a result of 0 would mean success.
 */
export const notice =
  (signal: number, ...fields: (keyof FieldTypes)[]): HandlerOf<Triggers> =>
  (session, a) =>
    session.doTrigger(signal, ...a.pop(fields))

/**
 * Calls `read` for each entry of a list, at most `count` times. Stops at the end of the body, and when `read` returns
 * false or reads nothing.
 */
export function eachEntry(a: ByteArchive, count: number, read: () => unknown): void {
  for (let i = 0; i < count && a.peek() > 0; i++) {
    const start = a.offset
    if (read() === false || a.offset === start) return
  }
}

/**
 * Calls `read` for each record of a list. Each record begins with its length, so the next record is found even when
 * `read` leaves some bytes. Records that are empty or cut off are skipped.
 */
export function eachRecord(
  a: ByteArchive,
  count: number,
  read: (record: ByteArchive) => void,
  lengthOf: (a: ByteArchive) => number = (a) => a.u16(),
): void {
  eachEntry(a, count, () => {
    const record = a.record(lengthOf(a))
    if (record.peek() > 0) read(record)
  })
}
