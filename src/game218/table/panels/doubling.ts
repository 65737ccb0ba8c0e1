/** A player's choice, as his chair keeps it and the server wants it. */
export enum DoubleType {
  None = 0,
  Double = 1,
  SuperDouble = 2,
}

export interface DoublingMeans {
  coins: number
  /** Cards for the super double. */
  held: number
  minDoubleMoney: number
  minBuyMoney: number
}

/** What the player can afford beside leaving the stake as it is. */
export function doublingChoices({ coins, held, minDoubleMoney, minBuyMoney }: DoublingMeans) {
  const canDouble = coins >= minDoubleMoney
  return { canDouble, canSuperDouble: held > 0 || (canDouble && coins >= minBuyMoney) }
}
