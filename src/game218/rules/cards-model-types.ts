import type { CardGroup } from './card-def'
import type { Area, Stack } from './cards-model-layout'
import type { HandCardVO, OutCardType } from './out-card-type'

export interface HandLook {
  /** All stacks of the hand, from left to right. */
  stacks: Stack[]
  /** All cards of the hand, from left to right. */
  row: HandCardVO[]
}

/** Arranged groups of the same type, in the form in which the server stores them. */
export interface SavedGroups {
  cardType: OutCardType
  cards: number[][]
}

export interface PlayInfo {
  cardType: OutCardType
  keyCard: number
  /** How many cards a bomb has, 10 for the four jokers, 0 for other plays. */
  bombLine: number
  cardGroup: CardGroup | null
}

export type ClearUpResult = HandLook & ({ success: true; area: Area } | { success: false; msg: string })
export type UndoResult = HandLook & { count: number; movedCount: number }
export type QuickSortOutcome = HandLook & { changed: boolean }
