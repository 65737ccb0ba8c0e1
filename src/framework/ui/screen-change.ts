import { guarded } from '../../platform/base/errors'
import type { Node } from '../../platform/engine/node'
import { uiRoot } from '../../platform/ui/root'

/** What stands at or below it goes when the screen changes. Alerts, toasts and the like stand above and outlast it. */
export const SYS_UI_SORTING_ORDER = 9000

let changes = 0

/** Grows with each change of the screen: who has waited compares it, to know whether the player is still there. */
export const screenNumber = (): number => changes

const ends = new Set<() => void>()

/** Ends it with the screen, or sooner by what this gives. */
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

/** Unless it outlasts the screen. */
export function clearAway(child: Node): void {
  if (child.sortingOrder <= SYS_UI_SORTING_ORDER) guarded('clearUiRoot', () => child.dispose())
}
