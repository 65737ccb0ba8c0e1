import { roomCtrl } from '../../framework/session/room-ctrl'
import type { GameClient } from './game-client'

/** The protocol client, as long as the player sits at a table. */
export const currentClient = (): GameClient | null => roomCtrl.client as GameClient | null
