/** The luck of the day, which one lot wears. */
export enum LuckSignSubscript {
  None = 0,
  Small = 1,
  Medium = 2,
  Big = 3,
}

/** Coins are great luck; anything else is small or middling by `chance`, which lies between 0 and 1. */
export function drawLuck<Lot>(
  lots: readonly Lot[],
  paysCoins: (lot: Lot) => boolean,
  chance: number,
): [LuckSignSubscript, Lot | undefined] {
  const rich = lots.findLast(paysCoins)
  if (rich !== undefined) return [LuckSignSubscript.Big, rich]
  return [chance < 0.5 ? LuckSignSubscript.Small : LuckSignSubscript.Medium, lots[0]]
}

/** The page of "signState": 0 and 4 before the first lot, 1 and 2 after it, with video and card; 3 when none is left. */
export function signStateOf(left: number, all: number, byVideo: boolean): number {
  if (left === 0) return 3
  if (left === all) return byVideo ? 0 : 4
  return byVideo ? 1 : 2
}
