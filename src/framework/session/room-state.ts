/*
 * Gives each state built on it the app's room session as owner, paired with that owner's network
 * session.
 */
import type { RoomSession as Session } from '../../net/room/room-session'
import type { RoomSession } from './room-session'
import { SessionState } from './session-state'

export abstract class RSessionState extends SessionState<RoomSession, Session> {
  constructor(owner: RoomSession) {
    super(owner, owner.session)
  }
}
