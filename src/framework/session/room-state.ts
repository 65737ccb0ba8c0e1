import { mvc } from '../../net/core/mvc'
import type { RoomSession as Session } from '../../net/room/room-session'
import { SIG } from '../core/define'
import { EVT } from '../core/evt'
import { late } from '../core/late'
import { toast } from '../ui/tell'
import type { Signals } from './lifetime'
import type { RoomSession } from './room-session'
import { SessionState } from './session-state'

export abstract class RSessionState extends SessionState<RoomSession, Session> {
  /** Who is sent out of the room reads why, and comes back only by his own press. */
  protected readonly dismissal: Signals = {
    [SIG.sigKickedOutRoom]: (reason: number, text: string) => {
      if (text) toast(text)
      const leave = this.life.guard(() => late.roomCtrl.exit())
      // A game that keeps him at its table closes this session.
      mvc.send(EVT.BeKickedoutOfRoom, reason)
      leave()
    },
  }

  constructor(owner: RoomSession) {
    super(owner, owner.session)
  }
}
