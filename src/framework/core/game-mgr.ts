import type { RoomSession } from '../session/room-session'
import type { AGameClient } from './game-client'

/** What a game offers the framework, which doesn't know it otherwise. */
export interface GameEntry {
  /** A new holder of the game's connection to a room. */
  getSession(): RoomSession
  /** The game's protocol client on that connection, made when the player is seated. */
  getClient(holder: RoomSession): AGameClient
}

const games = new Map<string, GameEntry>()

/** The games, by id. Each registers itself when its script loads. */
export const gameMgr = {
  register(gameId: number | string, game: GameEntry): void {
    games.set(String(gameId), game)
  },

  getGame(gameId: number | string): GameEntry | undefined {
    return games.get(String(gameId))
  },
}
