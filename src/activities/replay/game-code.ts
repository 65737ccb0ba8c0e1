import type { ReplayContext } from '../../framework/services/replay-service'

export interface GameCode extends ReplayContext {
  gameId: number
}

const isNumber = (text: string) => /^-?\d+$/.test(text)

/**
 * Reads the code of a recording, which the player has typed: its key, the id of the player from whose seat it is seen
 * and, if it isn't `usualGame`, the game's id, separated by "_". Null if the text isn't such a code.
 */
export function readGameCode(text: string, usualGame: number): GameCode | null {
  const [uuid, user = '', game] = text.split('_')
  if (!uuid || !isNumber(user) || (game && !isNumber(game))) return null
  return { uuid, mainUid: Number(user), gameId: game ? Number(game) : usualGame }
}
