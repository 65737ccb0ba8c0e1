import type { Node } from './node'
import { schedule, unschedule } from './scheduler'

/**
 * Behaviour that is added to a node. `onLoad` runs as soon as the node is in the scene, but `start` only before the
 * next update, so that whoever adds the component can still set it up.
 */
export class Component {
  /** `getComponent` finds the component by this name, or by its class. */
  name = ''
  /** The node that has this component. `node` is set before `onLoad` runs. */
  node!: Node
  /** Whether the component runs. After a change of `enabled`, `onEnable` or `onDisable` is called in the next frame. */
  enabled = true

  get isValid(): boolean {
    return this.node?.components.includes(this) ?? false
  }

  /** Removes the component from its node for good. */
  destroy(): void {
    this.node.removeComponent(this)
  }

  onLoad?(): void
  start?(): void
  onEnable?(): void
  onDisable?(): void
  /** Called in every frame, with the seconds since the last frame. */
  update?(seconds: number): void
  lateUpdate?(seconds: number): void
  onDestroy?(): void

  /**
   * Calls `run` after `delay` seconds, and then `repeat` times more, every `seconds`. The calls stop when the component
   * is removed.
   */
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
