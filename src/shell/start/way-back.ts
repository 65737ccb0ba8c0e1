import { FuiComp } from '../../framework/ui/fui-comp'
import type { Node } from '../../platform/engine/node'
import { stage } from '../../platform/engine/stage'
import { UiButton } from '../../platform/ui/button'
import { activate, hitTest } from '../../platform/ui/input'
import { isInReach } from '../../platform/ui/reach'
import { ensureUiRoot } from '../../platform/ui/root'
import { AppConstants } from '../common/app-constants'

/** What the packages of all layers call the button that closes a window or leaves a page. */
const WAY_BACK = /^(btn_([cC]lose|back|return)|(close|back)_btn|Close|closeButton)$/

function topmostWayBack(node: Node): Node | null {
  if (!node.visible) return null
  for (const child of node.children.toReversed()) {
    const found = topmostWayBack(child)
    if (found) return found
  }
  const isWayBack = WAY_BACK.test(node.name) || (node instanceof UiButton && node.isWayBack)
  return isWayBack && isInReach(node) ? node : null
}

/** The screen, window or overlay that a finger would meet in the middle. */
function topmost(): Node | undefined {
  const { width, height } = stage.windowSize
  const hit = hitTest(width / 2, height / 2)
  return ensureUiRoot().children.find((child) => child === hit || child.isAncestorOf(hit))
}

/**
 * Does for the back key what a finger could do: closes the topmost window or page. What can't be closed so waits for
 * its answer. False when the player stands on the bare screen.
 */
export function goBack(): boolean {
  const button = topmostWayBack(stage.root)
  const top = topmost()
  if (button) activate(button)
  else if (top instanceof FuiComp && top.onBackKey) top.onBackKey()
  // An overlay, or the gate while a screen loads.
  else return !!top && top.sortingOrder >= AppConstants.SYS_UI_SORTING_ORDER
  return true
}
