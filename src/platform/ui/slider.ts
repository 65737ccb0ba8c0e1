import { UiProgress } from './progress'
import type { TouchPhase, UiTouch } from './touch'

/** A progress bar that the player can drag. Its child "grip" stands at the end of the bar. */
export class UiSlider extends UiProgress {
  constructor() {
    super()
    this.opaque = true
  }

  /** Moves the slider with the player's finger and sends 'changed'. When code sets `value`, 'changed' isn't sent. */
  override touched(phase: TouchPhase, touch: UiTouch): void {
    if (phase === 'touchBegin' || (phase === 'touchMove' && touch.dragger === this)) {
      if (touch.drag(this)) this.moveTo(this.globalToLocal(touch.x, touch.y).x)
    } else if (phase === 'touchEnd' && touch.dragger === this) this.emit('released', this)
    super.touched(phase, touch)
  }

  private moveTo(x: number): void {
    const start = this.getChild('bar')?.origin().x ?? 0
    const share = Math.min(1, Math.max(0, (x - start) / (this.fullWidth || 1)))
    const value = this.min + share * (this.max - this.min)
    if (value === this.value) return
    this.value = value
    this.emit('changed', this)
  }

  protected override draw(): void {
    super.draw()
    const grip = this.getChild('grip')
    const bar = this.getChild('bar')
    if (grip && bar) grip.x += bar.origin().x + this.fullWidth * this.share - grip.width / 2 - grip.origin().x
  }
}
