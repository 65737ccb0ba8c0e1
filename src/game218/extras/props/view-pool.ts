import type { UiObject } from '../../../platform/ui/object'
import { ensureUiRoot } from '../../../platform/ui/root'
import { killTweens } from '../../../platform/ui/tween'

const MAX_IDLE = 10

/** Reuses components that are shown on the root only for a moment, such as thrown items. */
export class ViewPool<T extends UiObject> {
  private readonly idle: T[] = []
  private readonly busy = new Set<T>()
  private isDisposed = false

  constructor(private readonly make: () => Promise<T>) {}

  /**
   * Shows a component on the UI root. Uses an idle component if there is one. Null if the pool was disposed before the
   * component was ready.
   */
  async acquire(): Promise<T | null> {
    const view = this.idle.pop() ?? (await this.make())
    if (this.isDisposed) {
      view.dispose()
      return null
    }
    view.touchable = false
    this.busy.add(view)
    return ensureUiRoot().addChild(view)
  }

  recycle(view: T): void {
    if (!this.busy.delete(view)) return
    killTweens(view)
    view.removeFromParent()
    if (this.idle.length < MAX_IDLE) this.idle.push(view)
    else view.dispose()
  }

  dispose(): void {
    this.isDisposed = true
    for (const view of [...this.idle.splice(0), ...this.busy]) view.dispose()
    this.busy.clear()
  }
}
