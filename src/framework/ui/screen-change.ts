import { guarded } from '../../platform/base/errors'
import type { Node } from '../../platform/engine/node'
import { uiRoot } from '../../platform/ui/root'

/**
 * A change of the screen disposes all objects whose sorting order is this number or lower. Alerts, toasts and
 * urgent waits have a higher sorting order and stay. Ordinary waits end by `untilScreenChange`.
 */
export const SYS_UI_SORTING_ORDER = 9000

let changes = 0

/**
 * A number that grows with each change of the screen. If the number is the same before and after an `await`, the player
 * is still on the same screen.
 */
export const screenNumber = (): number => changes

const ends = new Set<() => void>()

/** Calls `end` when the screen changes, or earlier when the returned function is called. */
export function untilScreenChange(end: () => void): () => void {
  const once = () => {
    if (ends.delete(once)) end()
  }
  ends.add(once)
  return once
}

export function clearUiRoot(): void {
  changes++
  for (const end of [...ends]) end()
  for (const child of uiRoot()?.children.toReversed() ?? []) clearAway(child)
}

/** Disposes `child`, unless its sorting order is above `SYS_UI_SORTING_ORDER`. */
export function clearAway(child: Node): void {
  if (child.sortingOrder <= SYS_UI_SORTING_ORDER) guarded('clearUiRoot', () => child.dispose())
}
