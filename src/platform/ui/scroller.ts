import { clock } from '../base/clock'
import type { Size } from '../base/geometry'
import type { Node } from '../engine/node'
import { SLACK, type UiTouch } from './touch'
import { isTweening, killTweens, tweenValue } from './tween'

/** Milliseconds. A released list rolls on as far as it would move in this time at the speed of the finger. */
const COAST = 450
/** Pixels a millisecond. A list that is released at a lower speed stops at once. */
const REST = 0.05
/** The speed of a finger at its release is measured over this many milliseconds. */
const RECENT = 100
/**
 * Seconds of the movement after a list was released beyond its edge or between two pages. The list then moves back to
 * its edge, or on to a whole page.
 */
const SETTLE = 0.3
/** Pixels a frame. If a list moves faster than this, a tap only stops the list and presses nothing. */
const RUNNING = 3
/** Pixels. A wheel event of this size or more comes from a mouse and scrolls smoothly; touchpads send small steps. */
const NOTCH = 50

interface Sample {
  at: number
  x: number
  y: number
}

/** Scrolls the content of a view by finger, by wheel or by code. When the finger lets go, the content rolls on. */
export class Scroller {
  x = 0
  y = 0
  horizontal = false
  vertical = false
  /** Whether the content comes to rest only on whole pages, each as wide as the view. */
  paged = false
  /** Whether fingers and wheels scroll. */
  enabled = true
  private limitX = 0
  private limitY = 0
  /** The position to which the last call of `scrollTo` leads. */
  private goal = { x: 0, y: 0 }
  /** Pixels by which the content last moved in one frame. */
  private lastStep = 0
  private finger: { touch: UiTouch; samples: Sample[]; halted: boolean } | null = null

  constructor(
    private readonly view: Node,
    private readonly content: Node,
  ) {}

  get moving(): boolean {
    return this.finger?.touch.dragger === this.view
  }

  /**
   * Adapts the scroller to the size of the content. If the content is now scrolled too far, scrolls it back to its
   * edge.
   */
  fit(content: Size): void {
    this.limitX = this.horizontal ? Math.max(0, content.width - this.view.width) : 0
    this.limitY = this.vertical ? Math.max(0, content.height - this.view.height) : 0
    if (!this.moving && this.isOutside) this.scrollTo(this.x, this.y)
  }

  /** Scrolls to a position, in `seconds` or at once. 'scrollEnd' is sent in both cases. */
  scrollTo(x: number, y: number, seconds = 0): void {
    killTweens(this)
    const to = this.within(x, y)
    this.goal = to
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
    const halted = isTweening(this)
    if (halted && this.lastStep > RUNNING) touch.cancelClick()
    this.finger = { touch, samples: [from], halted }
    killTweens(this)
  }

  drag(touch: UiTouch): void {
    const { finger } = this
    if (finger?.touch !== touch) return
    const now = this.sample(touch)
    if (!this.moving) {
      const far = Math.max(
        this.limitX ? Math.abs(touch.x - touch.startX) : 0,
        this.limitY ? Math.abs(touch.y - touch.startY) : 0,
      )
      if (far < SLACK || !touch.drag(this.view)) return
      // Leaves out the first `SLACK` pixels that the finger has moved. Otherwise the content would jump by these
      // pixels.
      const [from] = finger.samples as [Sample]
      const slack = SLACK / far
      from.x += (now.x - from.x) * slack
      from.y += (now.y - from.y) * slack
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
    if (!dragged && !finger.halted) return
    const last = this.sample(touch)
    const first = finger.samples.find((sample) => last.at - sample.at <= RECENT) ?? last
    const time = Math.max(16, last.at - first.at)
    const speedX = dragged && this.limitX ? (first.x - last.x) / time : 0
    const speedY = dragged && this.limitY ? (first.y - last.y) / time : 0
    if (this.paged) this.scrollTo(this.nextPage(speedX), this.y, SETTLE)
    else if (this.isOutside) this.scrollTo(this.x, this.y, SETTLE)
    else this.coast(speedX, speedY)
  }

  /** Lets the content roll on at the speed of the finger, ever slower. */
  private coast(speedX: number, speedY: number): void {
    const speed = Math.hypot(speedX, speedY)
    const time = speed < REST ? 0 : COAST
    const { x, y } = this.within(this.x + speedX * time, this.y + speedY * time)
    // 'cubicOut' begins three times as fast as its average speed. So the movement lasts three times as long as one at a
    // steady speed, and begins exactly as fast as the finger was.
    this.scrollTo(x, y, (Math.hypot(x - this.x, y - this.y) / (speed || 1)) * 0.003)
  }

  /** Scrolls by pixels of the window. False if the content can't move that way. */
  wheel(dx: number, dy: number): boolean {
    if (!this.enabled || !(this.limitX || this.limitY)) return false
    const running = isTweening(this)
    const from = running ? this.goal : this
    const zero = this.view.globalToLocal()
    const step = this.view.globalToLocal(dx, dy)
    const down = step.y - zero.y
    // A list that can only move sideways also scrolls when the wheel is turned up or down.
    const across = step.x - zero.x || (this.limitY ? 0 : down)
    const way = this.paged ? Math.sign(across) * this.view.width : across
    const { x, y } = this.within(from.x + way, from.y + down)
    if (x === from.x && y === from.y) return false
    // While a page is turning, further wheel events are ignored, because a touchpad sends many events for one movement.
    if (this.paged && running) return true
    const notched = Math.max(Math.abs(dx), Math.abs(dy)) >= NOTCH
    this.scrollTo(x, y, this.paged ? SETTLE : notched ? 0.15 : 0)
    return true
  }

  private nextPage(speed: number): number {
    const at = this.x / (this.view.width || 1)
    const page = Math.abs(speed) > 0.3 ? (speed > 0 ? Math.ceil(at) : Math.floor(at)) : Math.round(at)
    return page * this.view.width
  }

  /**
   * How far the content moves when the finger moves by `step`. Beyond its edge, the content moves only a third as far.
   */
  private pull(step: number, at: number, limit: number): number {
    if (!limit) return 0
    return at + step < 0 || at + step > limit ? step / 3 : step
  }

  private sample(touch: UiTouch): Sample {
    return { at: clock.now(), ...this.view.globalToLocal(touch.x, touch.y) }
  }

  private get isOutside(): boolean {
    const { x, y } = this.within(this.x, this.y)
    return x !== this.x || y !== this.y
  }

  private within(x: number, y: number) {
    return { x: Math.min(this.limitX, Math.max(0, x)), y: Math.min(this.limitY, Math.max(0, y)) }
  }

  private moveTo(x: number, y: number): void {
    if (x === this.x && y === this.y) return
    this.lastStep = Math.hypot(x - this.x, y - this.y)
    this.x = x
    this.y = y
    // Gives the content a layer of its own. Otherwise the browser would paint the whole content anew at each step. By
    // itself, the renderer gives layers only to nodes that move in each frame, and a slow finger moves the content less
    // often.
    this.content.willMove()
    this.content.setPosition(-x, -y)
    this.view.emit('scroll', this.view)
  }
}
