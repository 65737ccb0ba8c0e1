import { clock } from '../base/clock'
import type { Size } from '../base/geometry'
import type { Node } from '../engine/node'
import type { UiTouch } from './touch'
import { isTweening, killTweens, tweenValue } from './tween'

/** How far a finger moves before it scrolls instead of tapping. */
const SLACK = 10
/** A released list runs on for as long as its speed would carry it in this many milliseconds. */
const COAST = 320
/** Speed counts over the last moves only. */
const RECENT = 100

interface Sample {
  at: number
  x: number
  y: number
}

/** Moves a content behind a view: by finger with inertia, by wheel or by code. */
export class Scroller {
  x = 0
  y = 0
  horizontal = false
  vertical = false
  /** Comes to rest on whole views only. */
  paged = false
  /** Whether fingers and wheels scroll. */
  enabled = true
  private limitX = 0
  private limitY = 0
  private finger: { touch: UiTouch; from: Sample; samples: Sample[]; halted: boolean } | null = null

  constructor(
    private readonly view: Node,
    private readonly content: Node,
  ) {}

  get moving(): boolean {
    return this.finger?.touch.dragger === this.view
  }

  /** Takes over the size of the content and stays within it. */
  fit(content: Size): void {
    this.limitX = this.horizontal ? Math.max(0, content.width - this.view.width) : 0
    this.limitY = this.vertical ? Math.max(0, content.height - this.view.height) : 0
    const { x, y } = this.within(this.x, this.y)
    if (!this.moving) this.moveTo(x, y)
  }

  /** Goes there, in `seconds` or at once; 'scrollEnd' follows either way. */
  scrollTo(x: number, y: number, seconds = 0): void {
    killTweens(this)
    const to = this.within(x, y)
    const end = () => {
      this.moveTo(to.x, to.y)
      this.view.emit('scrollEnd', this.view)
    }
    if (seconds <= 0 || (to.x === this.x && to.y === this.y)) end()
    else {
      const set = (ax: number, ay: number) => this.moveTo(ax, ay)
      tweenValue(this.view, seconds, [this.x, this.y], [to.x, to.y], set, { owner: this, ease: 'cubicOut', onEnd: end })
    }
  }

  begin(touch: UiTouch): void {
    if (!this.enabled || this.finger || !(this.limitX || this.limitY)) return
    const from = this.sample(touch)
    this.finger = { touch, from, samples: [from], halted: isTweening(this) }
    killTweens(this)
  }

  drag(touch: UiTouch): void {
    const { finger } = this
    if (finger?.touch !== touch) return
    const now = this.sample(touch)
    if (!this.moving) {
      const far = Math.max(
        this.limitX ? Math.abs(now.x - finger.from.x) : 0,
        this.limitY ? Math.abs(now.y - finger.from.y) : 0,
      )
      if (far < SLACK || !touch.drag(this.view)) return
    }
    const last = finger.samples.at(-1)!
    finger.samples.push(now)
    this.moveTo(
      this.x + this.pull(last.x - now.x, this.x, this.limitX),
      this.y + this.pull(last.y - now.y, this.y, this.limitY),
    )
  }

  release(touch: UiTouch): void {
    const { finger } = this
    if (finger?.touch !== touch) return
    const dragged = this.moving
    this.finger = null
    if (!dragged) {
      if (finger.halted) this.scrollTo(this.paged ? this.nextPage(0) : this.x, this.y, 0.3)
      return
    }
    const last = this.sample(touch)
    const first = finger.samples.find((sample) => last.at - sample.at <= RECENT) ?? last
    const time = Math.max(16, last.at - first.at)
    const speedX = (first.x - last.x) / time
    const speedY = (first.y - last.y) / time
    const far = Math.max(Math.abs(this.limitX && speedX), Math.abs(this.limitY && speedY))
    if (this.paged) this.scrollTo(this.nextPage(speedX), this.y, 0.3)
    else this.scrollTo(this.x + speedX * COAST, this.y + speedY * COAST, Math.min(1.2, 0.3 + far * 0.4))
  }

  wheel(dx: number, dy: number): boolean {
    if (!this.enabled) return false
    // A list that only goes sideways takes the ordinary wheel too.
    const { x, y } = this.within(this.x + (this.limitX ? dx || (this.limitY ? 0 : dy) : 0), this.y + dy)
    if (x === this.x && y === this.y) return false
    this.scrollTo(x, y)
    return true
  }

  private nextPage(speed: number): number {
    const at = this.x / (this.view.width || 1)
    const page = Math.abs(speed) > 0.3 ? (speed > 0 ? Math.ceil(at) : Math.floor(at)) : Math.round(at)
    return page * this.view.width
  }

  /** Beyond the edge the content follows at a third of the way. */
  private pull(step: number, at: number, limit: number): number {
    if (!limit) return 0
    return at + step < 0 || at + step > limit ? step / 3 : step
  }

  private sample(touch: UiTouch): Sample {
    return { at: clock.now(), ...this.view.globalToLocal(touch.x, touch.y) }
  }

  private within(x: number, y: number) {
    return { x: Math.min(this.limitX, Math.max(0, x)), y: Math.min(this.limitY, Math.max(0, y)) }
  }

  private moveTo(x: number, y: number): void {
    if (x === this.x && y === this.y) return
    this.x = x
    this.y = y
    this.content.setPosition(-x, -y)
    this.view.emit('scroll', this.view)
  }
}
