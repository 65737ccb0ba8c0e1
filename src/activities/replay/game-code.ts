import type { ReplayContext } from '../../framework/services/replay-service'

export interface GameCode extends ReplayContext {
  gameId: number
}

const isNumber = (text: string) => /^-?\d+$/.test(text)

/** A recording's key, from whose seat it is seen, and the game if that is another, with "_" between them. */
export function readGameCode(text: string, usualGame: number): GameCode | null {
  const [uuid, user = '', game] = text.split('_')
  if (!uuid || !isNumber(user) || (game && !isNumber(game))) return null
  return { uuid, mainUid: Number(user), gameId: game ? Number(game) : usualGame }
}
