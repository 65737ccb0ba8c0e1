import type { RoomSession } from '../session/room-session'
import type { AGameClient } from './game-client'

/** What each game provides for the framework. */
export interface GameEntry {
  /** Makes the session that connects the player to a room of this game. */
  getSession(): RoomSession
  /** Makes the game's protocol client for the session `holder`. */
  getClient(holder: RoomSession): AGameClient
}

const games = new Map<string, GameEntry>()

/** The games, by id. Each game registers itself when its script loads. */
export const gameMgr = {
  register(gameId: number | string, game: GameEntry): void {
    games.set(String(gameId), game)
  },

  getGame(gameId: number | string): GameEntry | undefined {
    return games.get(String(gameId))
  },
}
