/** The luck of the day. It is shown on one of the lots. */
export enum LuckSignSubscript {
  None = 0,
  Small = 1,
  Medium = 2,
  Big = 3,
}

/**
 * The day's luck, and the lot that shows it. Coins are big luck. For other rewards, `chance` (from 0 to 1) decides
 * between small and medium luck.
 */
export function drawLuck<Lot>(
  lots: readonly Lot[],
  paysCoins: (lot: Lot) => boolean,
  chance: number,
): [LuckSignSubscript, Lot | undefined] {
  const rich = lots.findLast(paysCoins)
  if (rich !== undefined) return [LuckSignSubscript.Big, rich]
  return [chance < 0.5 ? LuckSignSubscript.Small : LuckSignSubscript.Medium, lots[0]]
}

/**
 * The page of the controller "signState": 0 or 4 before the first lot, 1 or 2 after it, 3 when no lot is left. Pages 0
 * and 1 offer all the lots that are left for a video, pages 4 and 2 for a card.
 */
export function signStateOf(left: number, all: number, byVideo: boolean): number {
  if (left === 0) return 3
  if (left === all) return byVideo ? 0 : 4
  return byVideo ? 1 : 2
}
