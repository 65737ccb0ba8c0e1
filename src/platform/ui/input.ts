import { clock } from '../base/clock'
import { guarded } from '../base/errors'
import type { Node } from '../engine/node'
import { setFocus } from './focus'
import { hitTest } from './hit-test'
import type { UiInput } from './input-field'
import { UiObject } from './object'
import { isInReach, pathOf } from './reach'
import { noteTap, touchedAt } from './second-tap'
import { type TouchPhase, UiTouch } from './touch'

export { focusedNode, setFocus, watchFocus } from './focus'
export { hitTest, touchedAt }

/**
 * The page calls the functions of this file when the player touches the screen, turns the wheel or types. `x` and `y`
 * are pixels of the window, and `at` is the time on `clock` at which the player acted.
 */

const touches = new Map<number, UiTouch>()

/**
 * If a finger stays down for at least this many milliseconds and another finger comes down meanwhile, the first finger
 * was only resting on the screen. The release of the first finger then isn't a click.
 */
const RESTING = 400
let lastBegin = 0

export function touchBegin(id: number, x: number, y: number, at = clock.now()): void {
  touchCancel(id)
  lastBegin = at
  const target = touchedAt(x, y, at)
  if (!target) return
  // If an object isn't touchable, a touch on it reaches only its ancestors and isn't a click.
  // So a list can still be dragged there.
  const path = pathOf(target)
  const off = path.findLastIndex((node) => !node.touchable)
  const touch = new UiTouch(id, x, y, target, path.slice(off + 1), at)
  if (off >= 0) touch.cancelClick()
  touches.set(id, touch)
  deliver('touchBegin', touch)
}

export function touchMove(id: number, x: number, y: number): void {
  const touch = touches.get(id)
  if (!touch || (x === touch.x && y === touch.y)) return
  touch.x = x
  touch.y = y
  deliver('touchMove', touch)
}

/** Sends 'touchEnd'. If the finger is still over what it touched, 'click' follows. */
export function touchEnd(id: number, x: number, y: number, at = clock.now()): void {
  touchMove(id, x, y)
  const touch = touches.get(id)
  if (!touch) return
  if (lastBegin > touch.startedAt && at - touch.startedAt >= RESTING) {
    touchCancel(id)
    return
  }
  touches.delete(id)
  if (!touch.dragger) noteTap(touch.startX, touch.startY, at, touch.target)
  deliver('touchEnd', touch)
  if (!touch.clickable) return
  setFocus(isInput(touch.target) ? touch.target : null)
  const under = hitTest(x, y) ?? UiObject.root
  const from = touch.path.findIndex((node) => node === under || node.isAncestorOf(under))
  if (from < 0) return
  touch.path = touch.path.slice(from)
  deliver('click', touch)
}

/**
 * Ends a touch that must not become a click, as when the finger's release wasn't reported. Sends 'touchEnd', but no
 * 'click'.
 */
export function touchCancel(id: number): void {
  const touch = touches.get(id)
  if (!touch) return
  touches.delete(id)
  deliver('touchEnd', touch)
}

/** The id of touches that come from keys and assistive tools. */
const NO_FINGER = -1

/** Presses this node as a finger would, if a finger could reach it. */
export function activate(node: Node): void {
  if (!isInReach(node)) return
  const { x, y } = node.localToGlobal(node.width / 2, node.height / 2)
  const touch = new UiTouch(NO_FINGER, x, y, node, pathOf(node), clock.now())
  for (const phase of ['touchBegin', 'touchEnd', 'click'] as const) deliver(phase, touch)
}

export function cancelClick(id: number): void {
  touches.get(id)?.cancelClick()
}

/** Scrolls the innermost list at this place that can scroll in this direction. False if no list can. */
export function wheel(x: number, y: number, dx: number, dy: number): boolean {
  for (let at = hitTest(x, y); at; at = at.parent) if (at instanceof UiObject && at.wheeled(dx, dy)) return true
  return false
}

/** Called by the page when the player has changed the text of a field. */
export function typed(node: Node, text: string): void {
  if (isInput(node)) node.typed(text)
}

/** Called by the page when the player has pressed enter in a field. */
export function submitted(node: Node): void {
  node.emit('submit', node)
}

const isInput = (node: Node): node is UiInput => node.visual?.kind === 'input'

function deliver(phase: TouchPhase, touch: UiTouch): void {
  touch.stopped = false
  for (const node of touch.path) {
    if (node.isDisposed || (touch.stopped && (phase === 'click' || !touch.hasCaptured(node)))) continue
    touch.current = node
    if (node instanceof UiObject) guarded(phase, () => node.touched(phase, touch))
    node.emit(phase, touch)
  }
}
