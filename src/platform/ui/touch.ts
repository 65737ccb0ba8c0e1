import type { Node } from '../engine/node'

export type TouchPhase = 'touchBegin' | 'touchMove' | 'touchEnd' | 'click'

/** How far a finger may slip on the glass and still tap. */
export const SLACK = 10

/** One finger from its touch to its release. Listeners get the same object each time. */
export class UiTouch {
  /** Where the finger is now, in the window's space. */
  x: number
  y: number
  /** The object whose listeners are running. */
  current: Node
  /** Whoever drags with this finger; others leave it alone then. */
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
    /** Who hears of it: what was touched and its ancestors, innermost first. */
    public path: readonly Node[],
    /** When it came down. */
    readonly startedAt: number,
  ) {
    this.x = startX
    this.y = startY
    this.current = target
  }

  /** Ancestors hear nothing of this event. */
  stopPropagation(): void {
    this.stopped = true
  }

  /** The running listener's object gets all moves and the end, even when one below stops them. */
  capture(): void {
    this.captors ??= []
    if (!this.captors.includes(this.current)) this.captors.push(this.current)
  }

  hasCaptured(node: Node): boolean {
    return this.captors?.includes(node) ?? false
  }

  /** The release will not count as a click. */
  cancelClick(): void {
    this.clickable = false
  }

  /** Takes the finger for dragging; false when another object drags with it already. */
  drag(node: Node): boolean {
    if (this.dragger && this.dragger !== node) return false
    this.dragger = node
    this.clickable = false
    return true
  }
}
