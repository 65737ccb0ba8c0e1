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

/** A window or an overlay lies over the screen. */
function isCovered(): boolean {
  const { width, height } = stage.windowSize
  const hit = hitTest(width / 2, height / 2)
  const top = ensureUiRoot().children.find((child) => child === hit || child.isAncestorOf(hit))
  if (!top) return false
  return top.sortingOrder > AppConstants.SYS_UI_SORTING_ORDER || (top instanceof FuiComp && !!top.createData.isModal)
}

/**
 * Does for the back key what a finger could do: closes the topmost window or page. What has no such button waits for
 * its answer. False when the player stands on the bare screen.
 */
export function goBack(): boolean {
  const button = topmostWayBack(stage.root)
  if (button) activate(button)
  return button !== null || isCovered()
}
