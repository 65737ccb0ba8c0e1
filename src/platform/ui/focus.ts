import type { Node } from '../engine/node'

let focused: Node | null = null
let watcher: ((node: Node | null) => void) | null = null

export const focusedNode = (): Node | null => (focused?.isDisposed ? null : focused)

/** Gives the focus to a text field, or to none. The page calls this too, when the player moves the focus. */
export function setFocus(node: Node | null): void {
  if (node === focused) return
  const before = focused
  focused = node
  watcher?.(node)
  before?.emit('focusOut', before)
  node?.emit('focusIn', node)
}

/**
 * Sets the function that is called whenever another text field, or none, gets the focus. The page uses it to focus the
 * field's element.
 */
export function watchFocus(next: ((node: Node | null) => void) | null): void {
  watcher = next
}
