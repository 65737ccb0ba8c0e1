import { GameFrame } from '../../net/room/game-frame'
import type { RoomSession } from '../session/room-session'

/** The base of every game's protocol client. In a file of its own: what it needs comes with the first game's script. */
export class AGameClient extends GameFrame {
  constructor(holder: RoomSession) {
    super(holder.session)
  }
}
