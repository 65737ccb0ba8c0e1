import { UiBox } from '../../platform/ui/box'
import { ensureUiRoot, uiConfig } from '../../platform/ui/root'
import type { UiTouch } from '../../platform/ui/touch'
import { tweenValue } from '../../platform/ui/tween'
import { EVT } from '../core/evt'
import { FuiComp } from './fui-comp'

/**
 * The mask is this many times as large as the screen. While a window opens, the mask grows together with the window,
 * and must cover the whole screen from the beginning.
 */
const MASK_SHARE = 1.2

/**
 * Base of windows. With `isModal`, the window stands in the middle of the screen, over a mask that takes all touches
 * beside the window.
 */
export class FuiWinComp<Data = unknown> extends FuiComp<Data> {
  private mask: UiBox | null = null

  /** Runs on a tap beside the window. Override it for a window that must stay open. */
  protected onMaskClick(): void {
    this.closeWin()
  }

  override onBackKey(): void {
    if (this.mask) this.onMaskClick()
  }

  closeWin(): void {
    this.dispose()
  }

  protected playShowAni(): void {
    tweenValue(this, 0.3, 0.9, 1, (scale) => this.setScale(scale), { ease: 'backOut' })
  }

  protected override placed(): void {
    if (!this.createData.isModal) return
    this.setPivot(0.5, 0.5, this.pivotAsAnchor)
    this.mask = new UiBox({ fill: uiConfig.modalColor })
    this.mask.name = 'mask'
    this.mask.onClick((touch: UiTouch) => {
      touch.stopPropagation()
      this.onMaskClick()
    })
    this.addChildAt(this.mask, 0)
    this.layOut()
    this.listen(EVT.WinSizeChanged, this.layOut)
    this.playShowAni()
  }

  protected override onResized(oldWidth: number, oldHeight: number): void {
    super.onResized(oldWidth, oldHeight)
    if (this.mask) this.layOut()
  }

  private layOut(): void {
    const { mask } = this
    if (!mask) return
    const root = ensureUiRoot()
    this.center()
    mask.setSize(root.width * MASK_SHARE, root.height * MASK_SHARE)
    mask.setPosition((this.width - mask.width) / 2, (this.height - mask.height) / 2)
  }
}
