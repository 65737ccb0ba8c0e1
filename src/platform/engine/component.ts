import type { Node } from './node'

/**
 * Behaviour that hangs on a node. `onLoad` runs when the node first comes to life in the scene,
 * `start` before the first update after that, so whoever adds a component can still set it up.
 */
export class Component {
  /** The name by which `getComponent` finds it beside its class. */
  name = ''
  /** Set before `onLoad`. */
  node!: Node
  enabled = true

  get isValid(): boolean {
    return !!this.node && !this.node.isDisposed
  }

  onLoad?(): void
  start?(): void
  onEnable?(): void
  onDisable?(): void
  /** Every frame, with the seconds since the last one. */
  update?(seconds: number): void
  lateUpdate?(seconds: number): void
  onDestroy?(): void
}
