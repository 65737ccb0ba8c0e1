import type { Point } from '../base/geometry'
import type { Node } from '../engine/node'
import { stage } from '../engine/stage'
import { hitTest, isPressable } from './hit-test'
import { UiObject } from './object'

/** For so many milliseconds a finger still taps at what it saw before its last tap. */
const UNSEEN = 400
/** How far the second half of a double tap may stray. Further off a quick player means another thing. */
const SPREAD = 40

interface Tap extends Point {
  at: number
  /** What it was meant for. */
  aim: Node | null
}

/** Who has tapped elsewhere since has looked. */
let last: Tap | null = null

/** A tap counts from its release, since only then does it open anything. */
export function noteTap(x: number, y: number, at: number, target: Node): void {
  last = { x, y, at, aim: aimOf(target) }
}

/** The player has seen what it has opened. */
export function forgetTap(): void {
  last = null
}

/**
 * What a finger gets that comes down there now. It gets nothing where a tap has just changed what lies under it, or a
 * double tap would press a button that the player hasn't seen yet.
 */
export function touchedAt(x: number, y: number, at: number): Node | null {
  const hit = hitAt(x, y)
  if (!last || at - last.at >= UNSEEN || !isNear(last, { x, y })) return hit
  return last.aim === aimOf(hit) || last.aim === aimOf(hitAt(last.x, last.y)) ? hit : null
}

const hitAt = (x: number, y: number) => hitTest(x, y) ?? UiObject.root

/** A button is the same whichever of its parts lies under the finger. */
function aimOf(target: Node | null): Node | null {
  for (let at = target; at; at = at.parent) if (isPressable(at)) return at
  return target
}

function isNear(one: Point, other: Point): boolean {
  const [from, to] = [one, other].map(({ x, y }) => stage.root.globalToLocal(x, y)) as [Point, Point]
  return Math.hypot(to.x - from.x, to.y - from.y) < SPREAD
}
