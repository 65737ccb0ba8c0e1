/** A player's choice of doubling, with the numbers that the server uses. */
export enum DoubleType {
  None = 0,
  Double = 1,
  SuperDouble = 2,
}

export interface DoublingMeans {
  coins: number
  /** How many "super double cards" the player has. These are items, not playing cards. */
  held: number
  minDoubleMoney: number
  minBuyMoney: number
}

/** Which kinds of doubling the player can afford. */
export function doublingChoices({ coins, held, minDoubleMoney, minBuyMoney }: DoublingMeans) {
  const canDouble = coins >= minDoubleMoney
  return { canDouble, canSuperDouble: held > 0 || (canDouble && coins >= minBuyMoney) }
}
