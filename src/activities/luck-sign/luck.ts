/** The luck of the day. It is shown on one of the day's lucky cards. */
export enum LuckSignSubscript {
  None = 0,
  Small = 1,
  Medium = 2,
  Big = 3,
}

/**
 * The day's luck, and the card (`lot`) on which it is shown. A card that pays coins is big luck. For other rewards,
 * `chance` (from 0 to 1) decides between small and medium luck.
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
 * The state of the controller "signState", which sets the look of the window's buttons:
 * - 0 and 4: the player has taken no lucky card today. He can take all of them for a video (0) or for an item (4).
 * - 1 and 2: he has taken some of the cards. He can take the others for a video (1) or for an item (2).
 * - 3: he has taken all cards.
 */
export function signStateOf(left: number, all: number, byVideo: boolean): number {
  if (left === 0) return 3
  if (left === all) return byVideo ? 0 : 4
  return byVideo ? 1 : 2
}
