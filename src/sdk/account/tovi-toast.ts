/*
 * Shows one short message at a time and removes it after a delay. A request disposes the present
 * toast, waits for the package, and then builds, lays out and mounts its own toast, unless a newer
 * request has come meanwhile. The shared counter and the reference to the active toast keep
 * overlapping requests apart.
 */
import { clock, type TimerId } from '../../platform/base/clock'
import { UiComponent } from '../../platform/ui/component'
import type { UiText } from '../../platform/ui/text'
import { createSdkObject, loadSdkPackage, mountAdapted } from './screen-mount'

/** A short message over the screens. A new toast replaces the toast that is still shown. */
export class ToviToastComp extends UiComponent {
  static readonly PACK_URL = 'ui://tovi/Toast'
  /**
   * Added once to the text's width, so it covers both sides together.
   */
  static readonly PAD_H = 40
  static readonly PAD_V = 40
  static readonly MAX_TEXT_W = 640
  static readonly MIN_BG_W = 120

  private static active: ToviToastComp | null = null
  private static generation = 0

  private timer: TimerId = 0

  /** Shows a toast and returns it. Returns null if another toast has been requested before this toast could appear. */
  static async show(text: string, durationMs = 2000): Promise<ToviToastComp | null> {
    const own = ++ToviToastComp.generation
    ToviToastComp.active?.dispose()
    await loadSdkPackage()
    // If two calls overlap, the first holds 1 while the counter is at 2, so it gives way. Nothing
    // is awaited after this check, so no other request can slip in before the toast is mounted.
    if (own !== ToviToastComp.generation) return null
    const toast = createSdkObject(ToviToastComp.PACK_URL, ToviToastComp)
    ToviToastComp.active = toast
    toast.touchable = false
    toast.layOut(text)
    mountAdapted(toast)
    toast.timer = clock.setTimeout(() => toast.dispose(), durationMs)
    return toast
  }

  private layOut(content: string): void {
    const { PAD_H, PAD_V, MAX_TEXT_W, MIN_BG_W } = ToviToastComp
    const text = this.getChild<UiText>('txt')
    const back = this.getChild('bg')
    if (!text || !back) return
    text.autoSize = 'both'
    text.text = content
    // The width measured so far is that of the unwrapped text. A text of 900 is wrapped at 640 and
    // gets a background of 680; a text of 50 gets the minimum of 120.
    if (text.width > MAX_TEXT_W) {
      text.style = { ...text.style, fit: 'wrap' }
      text.autoSize = 'height'
      text.width = MAX_TEXT_W
    }
    back.setSize(Math.max(text.width + PAD_H, MIN_BG_W), text.height + PAD_V)
  }

  protected override onDisposed(): void {
    super.onDisposed()
    clock.clearTimeout(this.timer)
    // A newer toast may already be registered, and it must stay so.
    if (ToviToastComp.active === this) ToviToastComp.active = null
  }
}
