import { FuiComp } from '../../framework/ui/fui-comp'
import { UiText } from '../../platform/ui/text'
import { tweenValue } from '../../platform/ui/tween'

/** Seconds in which a text rises to its place. */
const RISE = 0.5
/** Seconds in which a text becomes visible. */
const FADE = 0.3
/** Seconds that a text stands still before it leaves. */
const STAY = 2
/** Pixels a second by which a text moves when it leaves to the left. */
const SPEED = 100
/** Pixels below the marquee from which a text begins to rise. */
const BELOW = 50
/** Pixels that a text moves on after it has left the marquee. */
const BEYOND = 100

/** One text that runs through the marquee. */
export class TrumpetContentComp extends FuiComp {
  private readonly ui = this.parts({ content: UiText })

  override get text(): string {
    return this.ui.content.text
  }
  /** The text may contain markup for colours. */
  override set text(text: string) {
    this.ui.content.text = text
    this.setSize(this.ui.content.width, this.height)
  }

  /** The text comes up from below, stands still for a while and leaves to the left. */
  roll(onDone: () => void): void {
    const { x, y } = this
    const end = x - this.width - BEYOND
    const move = (to: number) => {
      this.x = to
    }
    const leave = () =>
      tweenValue(this, Math.abs(end) / SPEED, x, end, move, {
        delay: STAY,
        ease: 'quadIn',
        onEnd: () => this.end(onDone),
      })
    this.y = y + this.height + BELOW
    this.alpha = 0
    tweenValue(this, RISE, this.y, y, (to) => {
      this.y = to
    })
    tweenValue(
      this,
      FADE,
      0,
      1,
      (to) => {
        this.alpha = to
      },
      { onEnd: leave },
    )
  }

  private end(onDone: () => void): void {
    this.visible = false
    onDone()
  }
}
