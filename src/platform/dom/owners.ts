import type { Node } from '../engine/node'

/** For each element on the page, the node that the element shows. */
export const owners = new WeakMap<EventTarget, Node>()

/**
 * The node to which an element belongs. An element without a node of its own, such as a link in a text, belongs to the
 * node around it.
 */
export function nodeOf(element: Element): Node | undefined {
  for (let at: Element | null = element; at; at = at.parentElement) if (owners.has(at)) return owners.get(at)
  return undefined
}
