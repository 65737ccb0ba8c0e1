/*
 * Base for lobby states that hands the owner's protocol session on, so subclasses pass only the
 * owner.
 */
import type { PlazaSession as Session } from '../../net/lobby/plaza-session'
import type { PlazaSession } from './plaza-session'
import { SessionState } from './session-state'

export abstract class PSessionState extends SessionState<PlazaSession, Session> {
  constructor(owner: PlazaSession) {
    super(owner, owner.session)
  }
}
