import { roomCtrl } from '../../framework/session/room-ctrl'
import type { GameClient } from './game-client'

/** The game's client; null if the player isn't at a table. */
export const currentClient = (): GameClient | null => roomCtrl.client as GameClient | null
