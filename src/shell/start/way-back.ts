import { FuiComp } from '../../framework/ui/fui-comp'
import type { Node } from '../../platform/engine/node'
import { stage } from '../../platform/engine/stage'
import { UiButton } from '../../platform/ui/button'
import { activate, hitTest } from '../../platform/ui/input'
import { isInReach } from '../../platform/ui/reach'
import { ensureUiRoot } from '../../platform/ui/root'
import { AppConstants } from '../common/app-constants'

/** The names of buttons that close a window or leave a page, in all UI packages. */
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

/** The screen, window or overlay that a touch in the middle of the window would reach. */
function topmost(): Node | undefined {
  const { width, height } = stage.windowSize
  const hit = hitTest(width / 2, height / 2)
  return ensureUiRoot().children.find((child) => child === hit || child.isAncestorOf(hit))
}

/**
 * Handles the back key: presses the topmost button that closes a window or leaves a page. Without such a button, calls
 * `onBackKey` of the component on top, if it has this method. Returns false if there is nothing to close.
 */
export function goBack(): boolean {
  const button = topmostWayBack(stage.root)
  const top = topmost()
  if (button) activate(button)
  else if (top instanceof FuiComp && top.onBackKey) top.onBackKey()
  // If an overlay or a loading screen is on top, the back key closes nothing, but counts as handled.
  else return !!top && top.sortingOrder >= AppConstants.SYS_UI_SORTING_ORDER
  return true
}
