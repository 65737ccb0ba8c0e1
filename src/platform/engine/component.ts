import type { Node } from './node'
import { schedule, unschedule } from './scheduler'

/**
 * Behaviour that hangs on a node. `onLoad` runs when the node first comes to life in the scene,
 * `start` before the first update after that, so whoever adds a component can still set it up.
 */
export class Component {
  /** The name by which `getComponent` finds it beside its class. */
  name = ''
  /** Set before `onLoad`. */
  node!: Node
  /** A change is heard by `onEnable` and `onDisable` with the next frame. */
  enabled = true

  get isValid(): boolean {
    return this.node?.components.includes(this) ?? false
  }

  /** Takes it off its node, for good. */
  destroy(): void {
    this.node.removeComponent(this)
  }

  onLoad?(): void
  start?(): void
  onEnable?(): void
  onDisable?(): void
  /** Every frame, with the seconds since the last one. */
  update?(seconds: number): void
  lateUpdate?(seconds: number): void
  onDestroy?(): void

  /** Runs every `seconds`, `repeat` times beyond the first; ends with the component at the latest. */
  schedule(run: () => void, seconds: number, repeat = Number.POSITIVE_INFINITY, delay = seconds): void {
    schedule(this, run, seconds, repeat, delay)
  }
  scheduleOnce(run: () => void, seconds = 0): void {
    schedule(this, run, seconds, 0, seconds)
  }
  unschedule(run: () => void): void {
    unschedule(this, run)
  }
}
