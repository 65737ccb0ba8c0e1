import type { Node } from '../engine/node'
import type { UiObject } from './object'
import type { RelationSide } from './package'

const EDGES: Record<string, number> = { left: 0, center: 0.5, right: 1, top: 0, middle: 0.5, bottom: 1 }
const VERTICAL = new Set(['top', 'middle', 'bottom', 'height'])

/**
 * How an object, the owner, follows a target sideways, or up and down.
 * - `size`: the owner grows by as much as the target.
 * - `pins`: the owner's edge `own` keeps its distance from the target's edge `other`. An edge is a number: 0 for left
 *   or top, 1 for right or bottom, 0.5 for the middle.
 */
interface Axis {
  size: boolean
  pins: { own: number; other: number }[]
}

interface Tie {
  target: Node
  horizontal: Axis
  vertical: Axis
  /** The target's position and size when they were last looked at. */
  x: number
  y: number
  width: number
  height: number
}

/**
 * Moves and stretches `owner` together with the objects to which it is tied. The distances stay as they were when the
 * tie was added.
 */
export class Relations {
  /** How far ties have moved and stretched the owner since it was built. */
  dx = 0
  dy = 0
  dw = 0
  dh = 0
  private readonly ties: Tie[] = []
  private following = false

  constructor(private readonly owner: UiObject) {}

  add(target: Node, sides: readonly RelationSide[]): void {
    let tie = this.ties.find((t) => t.target === target)
    if (!tie) {
      const { x, y } = target.origin()
      const { width, height } = target
      tie = { target, horizontal: { size: false, pins: [] }, vertical: { size: false, pins: [] }, x, y, width, height }
      this.ties.push(tie)
      target.on('moved', this.follow, this)
      target.on('resized', this.follow, this)
    }
    for (const side of sides) {
      const [own, other] = side.split('-') as [string, string?]
      const axis = VERTICAL.has(own) ? tie.vertical : tie.horizontal
      if (other) axis.pins.push({ own: EDGES[own]!, other: EDGES[other]! })
      else axis.size = true
    }
  }

  /** Whether an edge of the owner is tied to `target`, which means that the owner moves when `target` moves. */
  pins(target: Node): boolean {
    return this.ties.some((t) => t.target === target && t.horizontal.pins.length + t.vertical.pins.length > 0)
  }

  remove(target: Node): void {
    const index = this.ties.findIndex((t) => t.target === target)
    if (index < 0) return
    this.ties.splice(index, 1)
    target.offAll(this)
  }

  clear(): void {
    for (const tie of this.ties) tie.target.offAll(this)
    this.ties.length = 0
  }

  /** Called when the owner's size has changed. An edge that is tied stays in its place. */
  ownerResized(dw: number, dh: number): void {
    if (this.following) return
    const { owner } = this
    let { x, y } = owner
    for (const tie of this.ties) {
      x += held(tie.horizontal, dw, owner.pivotAsAnchor ? owner.pivotX : 0)
      y += held(tie.vertical, dh, owner.pivotAsAnchor ? owner.pivotY : 0)
    }
    owner.setPosition(x, y)
  }

  private follow(): void {
    for (const tie of this.ties) {
      const { owner } = this
      const { target } = tie
      const at = target.origin()
      // The parent's own position doesn't count, because a child moves with its parent anyway.
      const inside = target === owner.parent
      const across = moved(tie.horizontal, inside ? 0 : at.x - tie.x, target.width - tie.width, owner.width)
      const down = moved(tie.vertical, inside ? 0 : at.y - tie.y, target.height - tie.height, owner.height)
      Object.assign(tie, { x: at.x, y: at.y, width: target.width, height: target.height })
      if (!across.place && !across.size && !down.place && !down.size) continue
      const anchorX = owner.pivotAsAnchor ? owner.pivotX : 0
      const anchorY = owner.pivotAsAnchor ? owner.pivotY : 0
      const dx = across.place + across.size * anchorX
      const dy = down.place + down.size * anchorY
      this.dx += dx
      this.dy += dy
      this.dw += across.size
      this.dh += down.size
      this.following = true
      owner.setSize(owner.width + across.size, owner.height + down.size)
      owner.setPosition(owner.x + dx, owner.y + dy)
      this.following = false
    }
  }
}

/**
 * How far the owner's left or top edge moves, and how much the owner grows, when the target has moved by `place` and
 * grown by `size`.
 */
function moved(axis: Axis, place: number, size: number, own: number): { place: number; size: number } {
  const [first, second] = axis.pins
  const shift = (pin: { other: number }) => place + pin.other * size
  let grown = axis.size ? size : 0
  if (!first) return { place: 0, size: grown }
  if (second && second.own !== first.own) grown = (shift(second) - shift(first)) / (second.own - first.own)
  grown = Math.max(grown, -own)
  return { place: shift(first) - first.own * grown, size: grown }
}

/** The change of x or y that keeps the tied edge in its place after the owner has grown by `grown`. */
function held(axis: Axis, grown: number, anchor: number): number {
  return axis.pins.length === 1 ? (anchor - axis.pins[0]!.own) * grown : 0
}
