import type { CardVO, GROUP_TYPE } from './card-def'
import type { Stack } from './cards-model-layout'
import type { HandCardVO } from './out-card-type'
import type { ViewId } from './seats'

/** `row` shows the hand as one row of cards, `col` shows each of its stacks as a column. */
export type LayoutMode = 'row' | 'col'

/** The selected cards of one stack. `indices` are their places in the stack. */
export interface ColumnSelection {
  stackIndex: number
  indices: number[]
}

/** Distances between the cards of the hand, in pixels. */
export interface HandLayoutConfig {
  horizontalSpacing?: number
  verticalSpacing?: number
  stackMaxHeight?: number
  rowPadding?: number
  colStackOffsetX?: number
  colCollapsedSpacing?: number
  colExpandedSpacing?: number
}

/** The player's hand on screen. */
export interface HandView {
  readonly isDisposed: boolean
  setLayoutMode(mode: LayoutMode, animate?: boolean): void
  setLayoutConfig(config: HandLayoutConfig): void
  setMainCard(value: number): void
  /**
   * Sets how many stacks at the left end of the hand are bombs that the player has arranged as groups. Must be called
   * before `setCards`.
   */
  setLeftStackCount(count: number): void
  setCards(row: readonly HandCardVO[], stacks: readonly Stack[], animate?: boolean): void
  playDispatchAnimation(): void
  reset(): void

  setInteractive(on: boolean): void
  getInteractive(): boolean
  /** `changed` is called when the player has changed the selection, and whenever the selection is cleared. */
  setOnSelectionChanged(changed: (mode: LayoutMode, cards: HandCardVO[], isDoubleTap: boolean) => void): void
  clearSelection(): void
  clearSelectionInstant(): void
  /**
   * Selects cards. With `clearFirst`, the old selection is cleared before. The function given to
   * `setOnSelectionChanged` is called for the clearing, but not for the new selection.
   */
  selectRowByIndices(indices: readonly number[], clearFirst?: boolean): void
  selectColByIndices(columns: readonly ColumnSelection[], clearFirst?: boolean): void
  getSelectedRowIndices(): number[]
  getSelectedColIndices(): ColumnSelection[]
}

/** The cards that a seat has played, on screen. */
export interface PlayedCardsView {
  setViewId(view: ViewId): void
  setMainCard(value: number): void
  /** `forcedType` decides how to show cards that could be three linked pairs (PAIR) or two linked triples (TRIPLE). */
  setCards(cards: readonly CardVO[], animate?: boolean, forcedType?: GROUP_TYPE): void
  reset(): void
}
