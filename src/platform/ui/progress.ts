import { UiBox } from './box'
import { UiComponent } from './component'
import type { UiText } from './text'
import { killTweens, type TweenOptions, tweenValue } from './tween'

/**
 * Shows its value as the width of the child "bar", the height of "bar_v" or the arc of "ring". The text of the child
 * "title" may contain the variables value, min, max and percent.
 */
export class UiProgress extends UiComponent {
  private least = 0
  private most = 100
  private current = 0
  /** How much wider and higher the component is than its full bar. */
  private freeWidth = 0
  private freeHeight = 0
  private ringColor = ''

  get min(): number {
    return this.least
  }
  set min(value: number) {
    this.least = value
    this.draw()
  }
  get max(): number {
    return this.most
  }
  set max(value: number) {
    this.most = value
    this.draw()
  }
  get value(): number {
    return this.current
  }
  set value(value: number) {
    this.current = value
    this.draw()
  }

  /** How full the bar is, 0 to 1. */
  get share(): number {
    const range = this.most - this.least
    return range > 0 ? Math.min(1, Math.max(0, (this.current - this.least) / range)) : 0
  }

  /** Changes the value step by step until it has reached `value` after that many seconds. */
  tweenTo(value: number, seconds: number, options: TweenOptions = {}): void {
    killTweens(this)
    tweenValue(this, seconds, this.current, value, (at) => (this.value = at), { ease: 'linear', ...options })
  }

  override built(): void {
    this.freeWidth = this.width - (this.getChild('bar')?.width ?? this.width)
    this.freeHeight = this.height - (this.getChild('bar_v')?.height ?? this.height)
    this.ringColor = this.getChild('ring')?.color ?? ''
    this.draw()
  }

  protected get fullWidth(): number {
    return this.width - this.freeWidth
  }

  protected draw(): void {
    const { share } = this
    const bar = this.getChild('bar')
    if (bar) {
      // A bar with round ends must be at least as wide as it is high. Otherwise its ends wouldn't be round.
      const round = share > 0 && bar instanceof UiBox && bar.style.radius
      bar.width = Math.max(this.fullWidth * share, round ? Math.min(bar.height, this.fullWidth) : 0)
    }
    const upright = this.getChild('bar_v')
    if (upright) upright.height = (this.height - this.freeHeight) * share
    const ring = this.getChild<UiBox>('ring')
    if (ring) ring.color = `conic-gradient(${this.ringColor} ${share * 360}deg, transparent 0)`
    const title = this.getChild<UiText>('title')
    const { value, min, max } = this
    if (title?.isTemplate) title.setVars({ value: Math.floor(value), min, max, percent: Math.floor(share * 100) })
  }

  protected override onResized(oldWidth: number, oldHeight: number): void {
    super.onResized(oldWidth, oldHeight)
    if (this.def) this.draw()
  }
}
