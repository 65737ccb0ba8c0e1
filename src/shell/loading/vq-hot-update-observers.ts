import { guarded } from '../../platform/base/errors'
import type { VQHotUpdateInstance } from './vq-hot-update-instance'

export interface VQObserver {
  /** Called whenever the updater's state changes, and repeatedly during a download. */
  onVQHotUpdateInstanceCallBack?(updater: VQHotUpdateInstance): void
}

export class VQObserverSystem {
  private readonly observers = new Set<VQObserver>()

  register(observer: VQObserver): void {
    this.observers.add(observer)
  }

  unregister(observer: VQObserver): void {
    this.observers.delete(observer)
  }

  unregisterAll(): void {
    this.observers.clear()
  }

  protected notify(updater: VQHotUpdateInstance): void {
    for (const observer of [...this.observers])
      guarded('hot update', () => observer.onVQHotUpdateInstanceCallBack?.(updater))
  }
}
