import type { Node } from '../engine/node'
import { UiObject } from './object'

/** The methods of a list that `ListContent` calls when items are added, removed or changed. */
export interface ItemKeeper {
  itemsShifted(from: number, by: number): void
  itemsChanged(): void
}

/** Holds the items of a list, and moves when the list scrolls. */
export class ListContent extends UiObject {
  constructor(private readonly keeper: ItemKeeper) {
    super()
  }

  override addChildAt<T extends Node>(child: T, index: number): T {
    super.addChildAt(child, index)
    this.keeper.itemsShifted(this.getChildIndex(child), 1)
    this.keeper.itemsChanged()
    return child
  }

  override removeChild<T extends Node>(child: T, dispose = false): T {
    const index = this.getChildIndex(child)
    super.removeChild(child, dispose)
    if (index >= 0 && !this.isDisposed) {
      this.keeper.itemsShifted(index, -1)
      this.keeper.itemsChanged()
    }
    return child
  }

  override setChildIndex(child: Node, index: number): void {
    super.setChildIndex(child, index)
    this.keeper.itemsChanged()
  }

  override childChanged(): void {
    this.keeper.itemsChanged()
  }
}
