import type { Node } from '../engine/node'

/** The node behind an element. */
export const owners = new WeakMap<EventTarget, Node>()
