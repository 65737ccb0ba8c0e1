import type { CardGroup } from './card-def'
import type { Area, Stack } from './cards-model-layout'
import type { HandCardVO, OutCardType } from './out-card-type'

export interface HandLook {
  /** Left, loose and right stacks. */
  stacks: Stack[]
  /** Their cards in the same order. */
  row: HandCardVO[]
}

/** Arranged groups of one kind as the server keeps them. */
export interface SavedGroups {
  cardType: OutCardType
  cards: number[][]
}

export interface PlayInfo {
  cardType: OutCardType
  keyCard: number
  /** The number of cards of a bomb. */
  bombLine: number
  cardGroup: CardGroup | null
}

export type ClearUpResult = HandLook & ({ success: true; area: Area } | { success: false; msg: string })
export type UndoResult = HandLook & { count: number; movedCount: number }
export type QuickSortOutcome = HandLook & { changed: boolean }
