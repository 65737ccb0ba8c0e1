import { FuiComp } from '../../framework/ui/fui-comp'
import { FuiWinComp } from '../../framework/ui/fui-win-comp'
import type { UiObject } from '../../platform/ui/object'
import { ensureUiRoot } from '../../platform/ui/root'
import { UiText } from '../../platform/ui/text'
import { delayedCall, type Tween } from '../../platform/ui/tween'
import { AppConstants } from '../common/app-constants'

interface ToastData {
  title?: string
  /** Seconds. */
  duration?: number
  onDisposed?: () => void
}

const USUAL_SECONDS = 2
const ABOVE_THE_MIDDLE = 100
/** The greatest width of a line, in pixels. Longer texts are wrapped. */
const WIDEST = 900
const GAP = 12
/** The height of a window's title, which a toast must not cover. */
const TITLE_HEIGHT = 80

/** A short text over everything else. Touches go through it. */
export class ToastComp extends FuiComp<ToastData> {
  static readonly PACKS = ['fui/base']
  static readonly MAIN_PACK = 'base'
  static readonly MAIN_NAME = 'ToastComp'
  static readonly MIN_TOTAL_SECONDS = 1.6
  /**
   * The buttons for playing cards at the table; null outside a game. A toast that would cover these buttons is shown
   * higher up.
   */
  static keptClear: UiObject | null = null

  private readonly ui = this.parts({ title: UiText })
  private dismissal: Tween | null = null
  private coming = true

  /** True only while the toast is appearing, not for the whole time that it is visible. */
  get isShowing(): boolean {
    return this.coming
  }

  refreshDuration(seconds: number): void {
    this.dismissal?.kill()
    this.dismissal = delayedCall(Math.max(seconds, ToastComp.MIN_TOTAL_SECONDS), () => this.finishNow(), this)
  }

  finishNow(): void {
    this.dispose()
  }

  protected override onUiLoad({ title = '' }: ToastData): void {
    this.touchable = false
    this.sortingOrder = AppConstants.TOAST_SORTING_ORDER
    const text = this.ui.title
    text.text = title
    if (text.width <= WIDEST) return
    text.style = { ...text.style, fit: 'wrap' }
    text.autoSize = 'height'
    text.width = WIDEST
  }

  protected override onUiAttached(): void {
    const { title, duration } = this.createData
    if (!title) {
      this.coming = false
      this.scheduleOnce(0, this.finishNow)
      return
    }
    const root = ensureUiRoot()
    this.setPivot(0.5, 0.5)
    this.setPosition((root.width - this.width) / 2, (root.height - this.height) / 2 - ABOVE_THE_MIDDLE)
    const goAbove = (top: number, height: number) => {
      if (this.y < top + height && this.y + this.height > top - GAP) this.y = top - GAP - this.height
    }
    const window = root.children.findLast((child) => child instanceof FuiWinComp && child.visible)
    if (window) goAbove(window.rectIn(root).y, TITLE_HEIGHT)
    const clear = ToastComp.keptClear?.rectIn(root)
    if (clear) goAbove(clear.y, clear.height)
    this.addRelation(root, 'center-center', 'middle-middle')
    this.refreshDuration(duration || USUAL_SECONDS)
    this.play('show', () => {
      this.coming = false
    })
  }

  protected override onDispose(): void {
    this.createData.onDisposed?.()
  }
}
