import type { Node } from '../engine/node'

/** The node that an element shows. */
export const owners = new WeakMap<EventTarget, Node>()

/** The node to which an element belongs. It may be that of an ancestor, as for a link in a text. */
export function nodeOf(element: Element): Node | undefined {
  for (let at: Element | null = element; at; at = at.parentElement) if (owners.has(at)) return owners.get(at)
  return undefined
}
