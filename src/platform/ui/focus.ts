import type { Node } from '../engine/node'

let focused: Node | null = null
let watcher: ((node: Node | null) => void) | null = null

export const focusedNode = (): Node | null => (focused?.isDisposed ? null : focused)

/** Moves the keyboard to a field, or away from all. The page calls it too when the player does so. */
export function setFocus(node: Node | null): void {
  if (node === focused) return
  const before = focused
  focused = node
  watcher?.(node)
  before?.emit('focusOut', before)
  node?.emit('focusIn', node)
}

/** The page hears here which field the keyboard belongs to. */
export function watchFocus(next: ((node: Node | null) => void) | null): void {
  watcher = next
}
