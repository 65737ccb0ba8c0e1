import type { CardVO, GROUP_TYPE } from './card-def'
import type { Stack } from './cards-model-layout'
import type { HandCardVO } from './out-card-type'
import type { ViewId } from './seats'

/** The hand as one row, or its stacks as columns. */
export type LayoutMode = 'row' | 'col'

/** Selected cards of one stack, by their places in it. */
export interface ColumnSelection {
  stackIndex: number
  indices: number[]
}

/** Pixels. */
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
  /** How many of the next stacks are bombs that stand apart on the left. */
  setLeftStackCount(count: number): void
  setCards(row: readonly HandCardVO[], stacks: readonly Stack[], animate?: boolean): void
  playDispatchAnimation(): void
  reset(): void

  setInteractive(on: boolean): void
  getInteractive(): boolean
  /** Told after every change, also after each clearing. */
  setOnSelectionChanged(changed: (mode: LayoutMode, cards: HandCardVO[], isDoubleTap: boolean) => void): void
  clearSelection(): void
  /** Without an animation. */
  clearSelectionInstant(): void
  /** Reports a clearing, but not what it selects then. */
  selectRowByIndices(indices: readonly number[], clearFirst?: boolean): void
  selectColByIndices(columns: readonly ColumnSelection[], clearFirst?: boolean): void
  getSelectedRowIndices(): number[]
  getSelectedColIndices(): ColumnSelection[]
}

/** What a seat has played, on screen. */
export interface PlayedCardsView {
  setViewId(view: ViewId): void
  setMainCard(value: number): void
  /** The type is that of the play to answer, where the cards could be a double or a triple link. */
  setCards(cards: readonly CardVO[], animate?: boolean, forcedType?: GROUP_TYPE): void
  reset(): void
}
