import { clock } from '../base/clock'
import type { Size } from '../base/geometry'
import type { Node } from '../engine/node'
import { SLACK, type UiTouch } from './touch'
import { isTweening, killTweens, tweenValue } from './tween'

/** A released list runs on for as far as its speed would carry it in this many milliseconds. */
const COAST = 450
/** Slower than this, in pixels a millisecond, it stays where it is let go. */
const REST = 0.05
/** Speed counts over the last moves only. */
const RECENT = 100
/** Seconds that it takes back from beyond an edge, and to a whole page. */
const SETTLE = 0.3
/** A tap on what moves so many pixels a frame is meant to halt it and presses nothing. */
const RUNNING = 3
/** A mouse's wheel turns in notches, a touchpad sends small steps. */
const NOTCH = 50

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
  /** Where the last scrolling leads, and how far the last step was. */
  private goal = { x: 0, y: 0 }
  private lastStep = 0
  private finger: { touch: UiTouch; samples: Sample[]; halted: boolean } | null = null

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
    if (!this.moving && this.isOutside) this.scrollTo(this.x, this.y)
  }

  /** Goes there, in `seconds` or at once; 'scrollEnd' follows either way. */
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
      // The content doesn't jump after the finger: it follows from the edge of the slack on.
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

  /** Goes on at the speed that the finger gave it, ever slower. */
  private coast(speedX: number, speedY: number): void {
    const speed = Math.hypot(speedX, speedY)
    const time = speed < REST ? 0 : COAST
    const { x, y } = this.within(this.x + speedX * time, this.y + speedY * time)
    // The curve of the scrolling begins three times as fast as its average.
    this.scrollTo(x, y, (Math.hypot(x - this.x, y - this.y) / (speed || 1)) * 0.003)
  }

  /** By the window's pixels. */
  wheel(dx: number, dy: number): boolean {
    if (!this.enabled || !(this.limitX || this.limitY)) return false
    const running = isTweening(this)
    const from = running ? this.goal : this
    const zero = this.view.globalToLocal()
    const step = this.view.globalToLocal(dx, dy)
    const down = step.y - zero.y
    // A list that only goes sideways takes the ordinary wheel too.
    const across = step.x - zero.x || (this.limitY ? 0 : down)
    const way = this.paged ? Math.sign(across) * this.view.width : across
    const { x, y } = this.within(from.x + way, from.y + down)
    if (x === from.x && y === from.y) return false
    // One turn, one page, however many steps a touchpad makes of it.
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

  /** Beyond the edge the content follows at a third of the way. */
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
    // A slow finger doesn't move it in every frame, and the page would paint all of it anew for each step.
    this.content.willMove()
    this.content.setPosition(-x, -y)
    this.view.emit('scroll', this.view)
  }
}
