import { ByteArchive } from '../core/byte-archive'
import type { ClientPacket } from '../core/client-packet'
import { handlers } from './opcode-table'
import { PlazaRequests } from './requests'

/**
 * The protocol of the lobby. Sends requests, and stores what the lobby sends in `theMyself` and `theObjectMgr` before
 * it fires signals. The `PlazaSession` of `framework/session` connects and logs in.
 */
export class PlazaSession extends PlazaRequests {
  serverVersion = ''
  protoVersion = 0

  /** Handles one packet, then one event of the socket. */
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

  handleUnknownOpcode(_packet: ClientPacket): void {}
}
