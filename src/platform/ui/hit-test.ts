import type { Point } from '../base/geometry'
import type { Node } from '../engine/node'
import { stage } from '../engine/stage'
import { UiButton } from './button'
import { UiObject } from './object'
import { UiSlider } from './slider'

/**
 * The size of a fingertip on a phone, in pixels of the design. Smaller buttons take touches as if they were this large.
 */
const FINGER = 64

/** A small button beside which the finger came down, and its distance from the finger in pixels. */
interface Miss {
  node: Node
  by: number
}

/**
 * The node that gets a touch at this place: the topmost node there that catches touches. If a small button above this
 * node is close to the touch, the small button gets the touch instead. But a touch on another button stays with that
 * button, unless the small one lies on it.
 */
export function hitTest(x: number, y: number): Node | null {
  const misses: Miss[] = []
  const hit = find(stage.root, { x, y }, misses)
  let neighbour = hit
  while (neighbour && !isPressable(neighbour)) neighbour = neighbour.parent
  const near = misses.filter(({ node }) => !neighbour || liesOn(node, neighbour)).sort((a, b) => a.by - b.by)
  return near[0]?.node ?? hit
}

/**
 * Finds the topmost node at this point that catches touches. Small buttons that lie above that node and close to the
 * point are added to `misses`.
 */
function find(node: Node, point: Point, misses: Miss[]): Node | null {
  // Grayed nodes are found even if they aren't touchable, so that a tap on them doesn't reach what lies behind.
  if (!node.visible || !(node.touchable || node.grayed)) return null
  const at = node.fromParent(point)
  const { width, height, children } = node
  const outX = Math.max(0, -at.x, at.x - width)
  const outY = Math.max(0, -at.y, at.y - height)
  const inside = outX === 0 && outY === 0
  if (inside || !node.clipped) {
    for (let i = children.length - 1; i >= 0; i--) {
      const found = find(children[i]!, at, misses)
      if (found) return found
    }
  }
  if (inside) return catches(node) ? node : null
  const reaches = (out: number, size: number) => out === 0 || (size > 0 && size + 2 * out <= FINGER)
  if (reaches(outX, width) && reaches(outY, height) && isPressable(node))
    misses.push({ node, by: Math.hypot(outX, outY) })
  return null
}

function liesOn(node: Node, ground: Node): boolean {
  const middle = node.localToGlobal(node.width / 2, node.height / 2)
  const { x, y } = ground.globalToLocal(middle.x, middle.y)
  return x >= 0 && y >= 0 && x <= ground.width && y <= ground.height
}

export const catches = (node: Node): boolean =>
  node instanceof UiObject ? node.catchesTouches : node.hasListener('click') || node.hasListener('touchBegin')

export const isPressable = (node: Node): boolean =>
  node instanceof UiButton ||
  node instanceof UiSlider ||
  node.visual?.kind === 'input' ||
  (node instanceof UiObject ? node.hearsClicks : node.hasListener('click'))
