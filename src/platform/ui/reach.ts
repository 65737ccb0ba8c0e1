import type { Node } from '../engine/node'
import { stage } from '../engine/stage'
import { catches, hitTest } from './hit-test'
import { UiList } from './list'

/** The node and its ancestors, innermost first. */
export function pathOf(node: Node): Node[] {
  const path: Node[] = []
  for (let at: Node | null = node; at; at = at.parent) path.push(at)
  return path
}

/** Whether the one is drawn after the other, and neither as a part of it nor around it. */
export function isAbove(one: Node | null, other: Node): boolean {
  if (!one || one === other || other.isAncestorOf(one)) return false
  for (let at = other; at.parent; at = at.parent) {
    if (!at.parent.isAncestorOf(one)) continue
    const branch = at.parent.children.findIndex((child) => child === one || child.isAncestorOf(one))
    return branch > at.parent.children.indexOf(at)
  }
  return false
}

/** Whether a finger could press it, if need be after scrolling: so nothing behind a modal window is. */
export function isInReach(node: Node): boolean {
  const path = pathOf(node)
  if (path.at(-1) !== stage.root || path.some((each) => !each.visible || !each.touchable)) return false
  const seen = path.findLast((each) => each instanceof UiList && each.clipped) ?? node
  const { x, y } = seen.localToGlobal(seen.width / 2, seen.height / 2)
  const { width, height } = stage.windowSize
  return x >= 0 && y >= 0 && x <= width && y <= height && !isAbove(hitTest(x, y), seen)
}

/** The topmost thing that takes every touch on the stage: nothing that is drawn before it is in reach. */
export function topCover(node: Node = stage.root): Node | null {
  if (!node.visible || !node.touchable) return null
  for (let i = node.children.length - 1; i >= 0; i--) {
    const found = topCover(node.children[i]!)
    if (found) return found
  }
  return catches(node) && coversStage(node) ? node : null
}

function coversStage(node: Node): boolean {
  const { width, height } = stage.windowSize
  const start = node.globalToLocal(0, 0)
  const end = node.globalToLocal(width, height)
  return Math.min(start.x, start.y, node.width - end.x, node.height - end.y) > -1
}

/** Scrolls the lists that it stands in. */
export function bringIntoSight(node: Node): void {
  for (const item of pathOf(node)) {
    const list = item.parent?.parent
    if (list instanceof UiList) list.scrollToItem(list.getChildIndex(item))
  }
}
