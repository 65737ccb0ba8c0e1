import type { Node } from '../engine/node'

export type TouchPhase = 'touchBegin' | 'touchMove' | 'touchEnd' | 'click'

/** A touch is still a tap if the finger moves by less than this many pixels. */
export const SLACK = 10

/** One finger from its touch to its release. Listeners get the same object each time. */
export class UiTouch {
  /** Where the finger is now, in the window's space. */
  x: number
  y: number
  /** The object whose listeners are running. */
  current: Node
  /**
   * The object that is dragged with this finger, or null. While one object is dragged, no other can be dragged with the
   * same finger.
   */
  dragger: Node | null = null
  clickable = true
  stopped = false
  private captors: Node[] | null = null

  constructor(
    readonly id: number,
    /** Where the finger came down. */
    readonly startX: number,
    readonly startY: number,
    readonly target: Node,
    /** The nodes that get this touch: the touched one and its ancestors, innermost first. */
    public path: readonly Node[],
    /** The time on `clock` at which the finger came down. */
    readonly startedAt: number,
  ) {
    this.x = startX
    this.y = startY
    this.current = target
  }

  /** The event that is being sent won't reach the ancestors of `current`. */
  stopPropagation(): void {
    this.stopped = true
  }

  /**
   * From now on `current` gets all moves and the end of this touch, even if a node inside it calls `stopPropagation`.
   */
  capture(): void {
    this.captors ??= []
    if (!this.captors.includes(this.current)) this.captors.push(this.current)
  }

  hasCaptured(node: Node): boolean {
    return this.captors?.includes(node) ?? false
  }

  /** After this call, the release of the finger doesn't count as a click. */
  cancelClick(): void {
    this.clickable = false
  }

  /** Reserves the finger for dragging `node`. False if the finger already drags another object. */
  drag(node: Node): boolean {
    if (this.dragger && this.dragger !== node) return false
    this.dragger = node
    this.clickable = false
    return true
  }
}
