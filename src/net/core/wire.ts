import { ByteArchive, type FieldTypes } from './byte-archive'
import { ClientPacket } from './client-packet'
import { CustomSerializer } from './custom-serializer'

/** A packet with its body, value by value as `ByteArchive.push` takes them. */
export function packetOf(requestId: number, main: number, sub: number, body: readonly unknown[] = []): ClientPacket {
  const packet = new ClientPacket(requestId, main, sub)
  new ByteArchive(packet).push(body)
  return packet
}

/** What a serializer writes, as bytes for `ByteArchive.push`. */
export function written(write: (a: ByteArchive) => void): Uint8Array {
  const packet = new ClientPacket()
  write(new ByteArchive(packet))
  return packet.str()
}

/** A text in the short form. */
export const mfc = (text = ''): Uint8Array => written((a) => CustomSerializer.MfcSaveString(a, text))

/** What a session does with one kind of packet; the archive stands at the start of the body. */
export type HandlerOf<Session> = (session: Session, a: ByteArchive, packet: ClientPacket) => void

interface Triggers {
  doTrigger(signal: number, ...values: unknown[]): unknown
}

/** Fires a signal with the fields of the body as they are. What a cut-off body lacks is undefined, never a result of 0. */
export const notice =
  (signal: number, ...fields: (keyof FieldTypes)[]): HandlerOf<Triggers> =>
  (session, a) =>
    session.doTrigger(signal, ...a.pop(fields))

/**
 * Reads one entry after the other. The end of the body ends the list, whatever count it names, and so does an
 * entry that takes no byte or answers false.
 */
export function eachEntry(a: ByteArchive, count: number, read: () => unknown): void {
  for (let i = 0; i < count && a.peek() > 0; i++) {
    const start = a.offset
    if (read() === false || a.offset === start) return
  }
}

/**
 * Reads records that each bring their length: the next one begins behind it, whatever was read of the last.
 * One that is empty or cut off names no object and is left out.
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
