import { clock } from '../base/clock'
import { guarded } from '../base/errors'
import type { Point } from '../base/geometry'
import type { Node } from '../engine/node'
import { stage } from '../engine/stage'
import { setFocus } from './focus'
import type { UiInput } from './input-field'
import { UiObject } from './object'
import { type TouchPhase, UiTouch } from './touch'

export { focusedNode, setFocus, watchFocus } from './focus'

/** The entrance for fingers, wheels and keys. All places are in the window's space. */

const touches = new Map<number, UiTouch>()

export function touchBegin(id: number, x: number, y: number): void {
  touchCancel(id)
  const target = hitTest(x, y) ?? UiObject.root
  if (!target) return
  const path: Node[] = []
  for (let at: Node | null = target; at; at = at.parent) path.push(at)
  const touch = new UiTouch(id, x, y, path, clock.now())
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

/** The end is heard before the click, which counts when the finger is still over what it touched. */
export function touchEnd(id: number, x: number, y: number): void {
  touchMove(id, x, y)
  const touch = touches.get(id)
  if (!touch) return
  touches.delete(id)
  deliver('touchEnd', touch)
  if (!touch.clickable) return
  setFocus(isInput(touch.target) ? touch.target : null)
  const under = hitTest(x, y) ?? UiObject.root
  const from = touch.path.findIndex((node) => node === under || node.isAncestorOf(under))
  if (from < 0) return
  touch.path = touch.path.slice(from)
  deliver('click', touch)
}

/** The finger is gone without a release: an end, but no click. */
export function touchCancel(id: number): void {
  const touch = touches.get(id)
  if (!touch) return
  touches.delete(id)
  deliver('touchEnd', touch)
}

export function cancelClick(id: number): void {
  touches.get(id)?.cancelClick()
}

/** True when something scrolled. */
export function wheel(x: number, y: number, dx: number, dy: number): boolean {
  for (let at = hitTest(x, y); at; at = at.parent) if (at instanceof UiObject && at.wheeled(dx, dy)) return true
  return false
}

/** The player has changed the text of a field. */
export function typed(node: Node, text: string): void {
  if (isInput(node)) node.typed(text)
}

/** The player has pressed enter in a field. */
export function submitted(node: Node): void {
  node.emit('submit', node)
}

/** What a touch at this place is meant for: the topmost object there that catches touches. */
export function hitTest(x: number, y: number): Node | null {
  return find(stage.root, { x, y })
}

function find(node: Node, point: Point): Node | null {
  if (!node.visible || !node.touchable) return null
  const at = node.fromParent(point)
  const inside = at.x >= 0 && at.y >= 0 && at.x <= node.width && at.y <= node.height
  if (node.clipped && !inside) return null
  const { children } = node
  for (let i = children.length - 1; i >= 0; i--) {
    const found = find(children[i]!, at)
    if (found) return found
  }
  return inside && catches(node) ? node : null
}

const catches = (node: Node): boolean =>
  node instanceof UiObject ? node.catchesTouches : node.hasListener('click') || node.hasListener('touchBegin')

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
