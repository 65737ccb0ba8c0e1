import { late } from '../../framework/core/late'
import type { GameClient } from './game-client'

/** The protocol client, as long as the player sits at a table. */
export const currentClient = (): GameClient | null => late.roomCtrl.client as GameClient | null
