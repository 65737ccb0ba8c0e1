import type { UiComponent } from './component'
import type { ComponentDef } from './package'
import { builder } from './packages'

export type ItemSource = string | ComponentDef

/** Components that are out of use for the moment, by what they were built from. */
export class ItemPool {
  private readonly resting = new Map<ItemSource, UiComponent[]>()
  private readonly sources = new WeakMap<UiComponent, ItemSource>()

  take(source: ItemSource): UiComponent {
    const rested = this.resting.get(source)?.pop()
    if (rested) {
      rested.visible = true
      return rested
    }
    const built = builder.build(source)
    this.sources.set(built, source)
    return built
  }

  /** One that came from elsewhere is disposed. */
  put(item: UiComponent): void {
    item.removeFromParent()
    const source = this.sources.get(item)
    if (source === undefined) item.dispose()
    if (source === undefined || item.isDisposed) return
    const resting = this.resting.get(source)
    if (resting) resting.push(item)
    else this.resting.set(source, [item])
  }

  dispose(): void {
    for (const items of this.resting.values()) for (const item of items) item.dispose()
    this.resting.clear()
  }
}
