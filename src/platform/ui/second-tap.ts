import type { Point } from '../base/geometry'
import type { Node } from '../engine/node'
import { stage } from '../engine/stage'
import { hitTest, isPressable } from './hit-test'
import { UiObject } from './object'

/**
 * For this many milliseconds after a tap, a second tap doesn't press what the first one has just opened at the same
 * place, because the player can't have seen it yet.
 */
const UNSEEN = 400
/** Pixels. Two taps that are further apart are no double tap. */
const SPREAD = 40

interface Tap extends Point {
  at: number
  /** The button that the player has tapped; outside buttons, the tapped node. */
  aim: Node | null
}

let last: Tap | null = null

/** Notes a tap. Called when the finger is released, because a tap opens something only then. */
export function noteTap(x: number, y: number, at: number, target: Node): void {
  last = { x, y, at, aim: aimOf(target) }
}

/** Forgets the last tap, so that the next one can't be taken for the second half of a double tap. */
export function forgetTap(): void {
  last = null
}

/**
 * The node that gets a touch at this place. Null if the last tap has just opened something else at this place, so that
 * the second half of a double tap doesn't press a button that the player hasn't seen yet.
 */
export function touchedAt(x: number, y: number, at: number): Node | null {
  const hit = hitAt(x, y)
  if (!last || at - last.at >= UNSEEN || !isNear(last, { x, y })) return hit
  return last.aim === aimOf(hit) || last.aim === aimOf(hitAt(last.x, last.y)) ? hit : null
}

const hitAt = (x: number, y: number) => hitTest(x, y) ?? UiObject.root

/** The button that contains the target, or else the target. A player aims at the whole button, not at a part of it. */
function aimOf(target: Node | null): Node | null {
  for (let at = target; at; at = at.parent) if (isPressable(at)) return at
  return target
}

function isNear(one: Point, other: Point): boolean {
  const [from, to] = [one, other].map(({ x, y }) => stage.root.globalToLocal(x, y)) as [Point, Point]
  return Math.hypot(to.x - from.x, to.y - from.y) < SPREAD
}
