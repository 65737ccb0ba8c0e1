import { GameFrame } from '../../net/room/game-frame'
import type { RoomSession } from '../session/room-session'

/**
 * Base of every game's protocol client. This class has a file of its own, so that `GameFrame` is loaded only with a
 * game's script and not with the framework.
 */
export class AGameClient extends GameFrame {
  constructor(holder: RoomSession) {
    super(holder.session)
  }
}
