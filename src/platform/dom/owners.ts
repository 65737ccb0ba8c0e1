import type { Node } from '../engine/node'

/** The node behind an element. */
export const owners = new WeakMap<EventTarget, Node>()

/** The node that an element belongs to, as a link does to its text. */
export function nodeOf(element: Element): Node | undefined {
  for (let at: Element | null = element; at; at = at.parentElement) if (owners.has(at)) return owners.get(at)
  return undefined
}
