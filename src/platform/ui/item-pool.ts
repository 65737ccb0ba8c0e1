import type { UiComponent } from './component'
import type { ComponentDef } from './package'
import { builder } from './packages'

export type ItemSource = string | ComponentDef

/** Keeps the items that a list has removed, for later use. Items built from the same source are kept together. */
export class ItemPool {
  private readonly unusedItems = new Map<ItemSource, UiComponent[]>()
  private readonly sources = new WeakMap<UiComponent, ItemSource>()

  take(source: ItemSource): UiComponent {
    const rested = this.unusedItems.get(source)?.pop()
    if (rested) {
      rested.visible = true
      return rested
    }
    const built = builder.build(source)
    this.sources.set(built, source)
    return built
  }

  /**
   * Removes an item from its list and keeps the item for later use. An item that this pool hasn't built is disposed
   * instead.
   */
  put(item: UiComponent): void {
    item.removeFromParent()
    const source = this.sources.get(item)
    if (source === undefined) item.dispose()
    if (source === undefined || item.isDisposed) return
    const resting = this.unusedItems.get(source)
    if (resting) resting.push(item)
    else this.unusedItems.set(source, [item])
  }

  dispose(): void {
    for (const items of this.unusedItems.values()) for (const item of items) item.dispose()
    this.unusedItems.clear()
  }
}
