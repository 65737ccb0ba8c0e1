/*
 * Stands in for the screen in tests, so that a `CardViewManager` can be driven and observed
 * without drawing. The hand view keeps the stacks it is given and a set of selected card objects,
 * from which indices and reports are worked out on demand. Simulated taps change that set and call
 * the listener, while a played-cards view just turns its cards into text. Methods that only affect
 * looks do nothing.
 */
import type { CardViewManager } from '../client/card-view-manager'
import { type CardVO, logCards } from './card-def'
import { textOf } from './cards-model-fixture'
import type { Stack } from './cards-model-layout'
import type { HandCardVO } from './out-card-type'
import { ViewId } from './seats'
import type { ColumnSelection, HandView, LayoutMode, PlayedCardsView } from './views'

/** A `HandView` without a screen. Tests read its stacks and the selected cards from it. */
export class TestHand implements HandView {
  isDisposed = false
  stacks: readonly Stack[] = []
  isInteractive = true
  /**
   * Holds card objects, not indices, so two cards with the same name stay separate entries.
   */
  private selected = new Set<HandCardVO>()
  private mode: LayoutMode = 'row'
  /**
   * Does nothing until a listener is set, so taps and clearing work on an unbound hand, too.
   */
  private changed: Parameters<HandView['setOnSelectionChanged']>[0] = () => {}

  get text(): string {
    return textOf(this.stacks)
  }

  /** Selects the first unselected card for each name, such as "♠5 ♥T". A double tap selects the card's whole stack. */
  tap(names: string, isDoubleTap = false): void {
    for (const name of names.split(' ')) {
      // Selected cards are skipped, so "♠5 ♠5" picks both copies. Each name needs an unselected
      // card in the hand.
      const card = this.stacks.flat().find((each) => logCards(each.cardVO) === name && !this.selected.has(each))
      this.selected.add(card!)
      if (isDoubleTap) for (const each of this.stacks.find((stack) => stack.includes(card!))!) this.selected.add(each)
    }
    // Reports once after the last name, not once for each card.
    this.report(isDoubleTap)
  }

  setCards(_row: readonly HandCardVO[], stacks: readonly Stack[]): void {
    this.stacks = stacks
    // Old card objects may be gone from the new stacks. The listener isn't called here.
    this.selected.clear()
  }
  reset(): void {
    this.setCards([], [])
  }
  setLayoutMode(mode: LayoutMode): void {
    this.mode = mode
  }
  setInteractive(on: boolean): void {
    this.isInteractive = on
  }
  getInteractive = () => this.isInteractive
  setOnSelectionChanged(changed: typeof this.changed): void {
    this.changed = changed
  }
  clearSelection(): void {
    this.selected.clear()
    this.report()
  }
  clearSelectionInstant(): void {
    this.clearSelection()
  }
  selectRowByIndices(indices: readonly number[]): void {
    // The listener hears of the clearing, with no cards, but not of the new selection, as
    // `HandView` demands.
    this.clearSelection()
    // Indices count through the stacks laid end to end: with stacks of 2 and 3 cards, index 3 is
    // the second card of the second stack.
    for (const index of indices) this.selected.add(this.stacks.flat()[index]!)
  }
  selectColByIndices(columns: readonly ColumnSelection[]): void {
    this.clearSelection()
    for (const { stackIndex, indices } of columns)
      for (const index of indices) this.selected.add(this.stacks[stackIndex]![index]!)
  }
  getSelectedRowIndices = () => this.selectedIn(this.stacks.flat())
  /**
   * Stacks without selected cards are listed as well, with empty `indices`.
   */
  getSelectedColIndices = () =>
    this.stacks.map((stack, stackIndex) => ({ stackIndex, indices: this.selectedIn(stack) }))
  setLayoutConfig(): void {}
  setMainCard(): void {}
  setLeftStackCount(): void {}
  playDispatchAnimation(): void {}

  private selectedIn = (cards: readonly HandCardVO[]) =>
    [...cards.keys()].filter((index) => this.selected.has(cards[index]!))

  private report(isDoubleTap = false): void {
    // Filtering the stacks gives the cards in hand order, whatever the order of the taps.
    const cards = this.stacks.flat().filter((card) => this.selected.has(card))
    this.changed(this.mode, cards, isDoubleTap)
  }
}

/** A `PlayedCardsView` without a screen. */
export class TestPlay implements PlayedCardsView {
  text = ''
  setCards(cards: readonly CardVO[]): void {
    this.text = logCards(...cards)
  }
  reset(): void {
    this.text = ''
  }
  setViewId(): void {}
  setMainCard(): void {}
}

/** Binds a `TestHand` and, for each seat, a `TestPlay` to the manager. */
export function bindViews(manager: CardViewManager) {
  const hand = new TestHand()
  manager.bindHandView(hand)
  const plays = [ViewId.ME, ViewId.RIGHT, ViewId.TOP, ViewId.LEFT].map((seat) => {
    const view = new TestPlay()
    manager.bindOutView(seat, view)
    return view
  })
  // `played` is a function, so that each call reads the current texts, in the order of the seats
  // bound above.
  return { hand, played: () => plays.map((view) => view.text) }
}
