/** The codes on which the app does something of its own, and ours for all else. */
export const CODE = {
  done: 200,
  badRequest: 400,
  refused: 403,
  notFound: 404,
  tooOften: 429,
  failed: 500,
  /** The app renews its login. */
  tokenExpired: 80510,
  inDeletion: 1307111,
  reliefBankEggs: 1419029,
  reliefBankCoins: 1419032,
  cantAfford: 1606071,
  questNotDone: 2006008,
} as const

/** A request that isn't done, and why; the player reads the text. */
export class Refusal extends Error {
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message)
  }
}
