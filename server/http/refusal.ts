/**
 * The codes of replies. The app reacts in a special way to each code with more than three digits, for example by
 * renewing its login.
 */
export const CODE = {
  done: 200,
  badRequest: 400,
  refused: 403,
  notFound: 404,
  tooOften: 429,
  failed: 500,
  /** On this code the app renews its login. */
  tokenExpired: 80510,
  inDeletion: 1307111,
  reliefBankEggs: 1419029,
  reliefBankCoins: 1419032,
  cantAfford: 1606071,
  questNotDone: 2006008,
} as const

/** Thrown when a request is refused. The app shows `message` to the player. */
export class Refusal extends Error {
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message)
  }
}
