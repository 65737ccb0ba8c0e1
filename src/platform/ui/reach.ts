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

/** Whether `one` is drawn over `other`. False if one of the two nodes contains the other. */
export function isAbove(one: Node | null, other: Node): boolean {
  if (!one || one === other || other.isAncestorOf(one)) return false
  for (let at = other; at.parent; at = at.parent) {
    if (!at.parent.isAncestorOf(one)) continue
    const branch = at.parent.children.findIndex((child) => child === one || child.isAncestorOf(one))
    return branch > at.parent.children.indexOf(at)
  }
  return false
}

/** Whether a finger could press the node, after scrolling if need be. Nodes behind a modal window can't be pressed. */
export function isInReach(node: Node): boolean {
  const path = pathOf(node)
  if (path.at(-1) !== stage.root || path.some((each) => !each.visible || !each.touchable)) return false
  const seen = path.findLast((each) => each instanceof UiList && each.clipped) ?? node
  const { x, y } = seen.localToGlobal(seen.width / 2, seen.height / 2)
  const { width, height } = stage.windowSize
  return x >= 0 && y >= 0 && x <= width && y <= height && !isAbove(hitTest(x, y), seen)
}

/** The topmost node that catches touches on the whole stage, or null. Nothing behind that node can be pressed. */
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

/** Scrolls the lists that contain the node until it can be seen. */
export function bringIntoSight(node: Node): void {
  for (const item of pathOf(node)) {
    const list = item.parent?.parent
    if (list instanceof UiList) list.scrollToItem(list.getChildIndex(item))
  }
}
