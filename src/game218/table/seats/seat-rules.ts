import { GameShare } from '../../client/global-def'
import type { TributeSwap } from '../../client/table-state'

/** Outside private rooms, a seat shows the number of its player's cards once he has this many or fewer. */
export const FEW_CARDS = 9

/**
 * In a private room, a seat shows the number of its player's cards if he has at most this many. If this limit is
 * `HAND_COUNT`, the number is always shown. Null outside private rooms, where the limit is `FEW_CARDS`.
 */
export type CountReport = number | null

const isAlways = (report: CountReport) => report === GameShare.HAND_COUNT

export function showsCount(cards: number, scene: number, report: CountReport): boolean {
  const isTime =
    scene === GameShare.GAME_SCENE_OUT_CARD || (scene === GameShare.GAME_SCENE_DIS_CARD && isAlways(report))
  return isTime && cards > 0 && cards <= (report ?? FEW_CARDS)
}

/**
 * Whether a seat warns that its player has few cards left. There is no warning if the number of cards is always shown.
 */
export const isRunningLow = (cards: number, report: CountReport): boolean =>
  !isAlways(report) && showsCount(cards, GameShare.GAME_SCENE_OUT_CARD, report)

/** The card that a chair got in the tribute; 0 for none. */
export function receivedCard(swaps: readonly TributeSwap[], chair: number): number {
  const swap = swaps.find(({ chair1, chair2 }) => chair1 === chair || chair2 === chair)
  return swap ? (swap.chair1 === chair ? swap.card2 : swap.card1) : 0
}
