import type { Node } from '../engine/node'
import { hitTest, setFocus, submitted, touchBegin, touchEnd, touchMove, typed } from './input'
import { pathOf } from './reach'
import { forgetTap } from './second-tap'

/** The functions in this file tap, drag and type as a player does, for tests without a page. */

const FINGER = 99

function middle(object: Node): { x: number; y: number } {
  const { x, y } = object.localToGlobal(object.width / 2, object.height / 2)
  const hit = hitTest(x, y)
  if ((hit !== object && !object.isAncestorOf(hit)) || !pathOf(object).every(({ touchable }) => touchable))
    throw new Error(
      `${object.name || 'object'} can't be touched: ${hit?.name || hit?.constructor.name || 'nothing'} is there`,
    )
  forgetTap()
  return { x, y }
}

/** Taps the middle of an object; fails when something else would get the touch. */
export function press(object: Node | null): void {
  if (!object) throw new Error('Nothing to press')
  const { x, y } = middle(object)
  touchBegin(FINGER, x, y)
  touchEnd(FINGER, x, y)
}

/** Puts a finger on the middle of an object and moves the finger by `dx` and `dy` pixels of the window. */
export function drag(object: Node, dx: number, dy: number, steps = 5): void {
  const { x, y } = middle(object)
  touchBegin(FINGER, x, y)
  for (let i = 1; i <= steps; i++) touchMove(FINGER, x + (dx * i) / steps, y + (dy * i) / steps)
  touchEnd(FINGER, x + dx, y + dy)
}

/** Replaces the text of a field as a player does. With `enter`, also presses the enter key. */
export function type(field: Node | null, text: string, enter = false): void {
  if (!field) throw new Error('Nothing to type into')
  setFocus(field)
  typed(field, text)
  if (enter) submitted(field)
}
