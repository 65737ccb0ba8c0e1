import type { ReplayContext } from '../../framework/services/replay-service'

export interface GameCode extends ReplayContext {
  gameId: number
}

const isNumber = (text: string) => /^-?\d+$/.test(text)

/**
 * Reads the code of a recording, such as "key_12345" or "key_12345_232". Its parts are the key of the recording, the id
 * of the player from whose seat the hand is shown, and the id of the game. If the last part is missing, the game is
 * `usualGame`. Null if the text isn't such a code.
 */
export function readGameCode(text: string, usualGame: number): GameCode | null {
  const [uuid, user = '', game] = text.split('_')
  if (!uuid || !isNumber(user) || (game && !isNumber(game))) return null
  return { uuid, mainUid: Number(user), gameId: game ? Number(game) : usualGame }
}
