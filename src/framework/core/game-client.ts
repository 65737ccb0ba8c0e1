import { GameFrame } from '../../net/room/game-frame'
import type { RoomSession } from '../session/room-session'

/**
 * Base of every game's protocol client. It has a file of its own because `GameFrame` is loaded only with the first
 * game's script.
 */
export class AGameClient extends GameFrame {
  constructor(holder: RoomSession) {
    super(holder.session)
  }
}
