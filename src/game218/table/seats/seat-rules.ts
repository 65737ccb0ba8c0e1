import { GameShare } from '../../client/global-def'
import type { TributeSwap } from '../../client/table-state'

/** Outside private rooms a hand is counted aloud from here down. */
export const FEW_CARDS = 9

/** How a private room tells the others' cards: from this count down, always with a full hand. Null elsewhere. */
export type CountReport = number | null

const isAlways = (report: CountReport) => report === GameShare.HAND_COUNT

export function showsCount(cards: number, scene: number, report: CountReport): boolean {
  const isTime =
    scene === GameShare.GAME_SCENE_OUT_CARD || (scene === GameShare.GAME_SCENE_DIS_CARD && isAlways(report))
  return isTime && cards > 0 && cards <= (report ?? FEW_CARDS)
}

/** Where everybody can count along there is nothing to warn of. */
export const isRunningLow = (cards: number, report: CountReport): boolean =>
  !isAlways(report) && showsCount(cards, GameShare.GAME_SCENE_OUT_CARD, report)

/** The card that a chair got in the tribute; 0 for none. */
export function receivedCard(swaps: readonly TributeSwap[], chair: number): number {
  const swap = swaps.find(({ chair1, chair2 }) => chair1 === chair || chair2 === chair)
  return swap ? (swap.chair1 === chair ? swap.card2 : swap.card1) : 0
}
