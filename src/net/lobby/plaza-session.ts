import { ByteArchive } from '../core/byte-archive'
import type { ClientPacket } from '../core/client-packet'
import { handlers } from './opcode-table'
import { PlazaRequests } from './requests'

/** The client of the lobby. What it is told goes into the own user and the object store, then out as signals. */
export class PlazaSession extends PlazaRequests {
  serverVersion = ''
  protoVersion = 0

  /** One packet, then one event of the socket. */
  override update(elapsed?: number): void {
    const { result } = this.recvQueue.try_pop()
    if (result) this.handleOpcode(result)
    super.update(elapsed)
  }

  handleOpcode(packet: ClientPacket): void {
    const handler = handlers[packet.getMainOpcode()]?.[packet.getSubOpcode()]
    if (handler) handler(this, new ByteArchive(packet), packet)
    else this.handleUnknownOpcode(packet)
  }

  /** For a derived session. */
  handleUnknownOpcode(_packet: ClientPacket): void {}
}
