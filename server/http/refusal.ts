/**
 * The codes of replies. To each code with more than three digits the app has a reaction of its own, such as a renewal
 * of the login.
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

/** Thrown for a request that isn't carried out. The app shows the player the text. */
export class Refusal extends Error {
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message)
  }
}
