import { clock } from '../base/clock'
import { Emitter } from '../base/emitter'
import type { Size } from '../base/geometry'
import { runFrame, setScene } from './lifecycle'
import { Node } from './node'

/** The size for which screens are designed. */
export const DESIGN: Size = { width: 1364, height: 768 }

/**
 * How screens, which are designed for the size `DESIGN`, are fitted to the window. 'exact' stretches screens to the
 * window's width and height. 'height' makes screens as high as the window without distortion, so `Stage.root` gets
 * wider or narrower than the design. 'width' makes screens as wide as the window, so `Stage.root` gets higher or lower
 * than the design.
 */
export type FitPolicy = 'exact' | 'height' | 'width'

export const STAGE_EVENT = {
  /** Sent in every frame, between `update` and `lateUpdate` of components. Passes the seconds since the last frame. */
  update: 'update',
  /** Sent in every frame, after all updates. */
  afterUpdate: 'after-update',
  /** Sent last in every frame. The renderer then updates the page. */
  draw: 'draw',
  /** The window has another size. */
  resize: 'resize',
  /** `Stage.root` has another width or height, because the shape of the window or `fit` has changed. */
  design: 'design',
  /** The window was turned. Passes 'landscape' or 'portrait'. */
  orientation: 'orientation',
  fullScreen: 'full-screen',
  show: 'show',
  hide: 'hide',
  /** A key was pressed outside a text field. Passes its name, as "Escape", or "GoBack" for a phone's back key. */
  key: 'key',
} as const

/** Starts the app again or ends it. The host is the browser page or a test. */
export interface StageHost {
  restart(): void
  end(): void
}

/** The window with the running scene: its size, its frames and its events. */
export class Stage extends Emitter {
  /**
   * The node that contains everything on screen and covers the whole window. Its scale converts pixels of the design
   * (`DESIGN`) into pixels of the window.
   */
  readonly root = new Node('scene')
  /** Frames a second at most. */
  frameRate = 60
  /** Device pixels for each pixel of the window. */
  pixelRatio = 1

  private window = DESIGN
  private policy: FitPolicy = 'exact'
  private running = false
  private lastFrame = 0
  private host: StageHost = { restart() {}, end() {} }

  constructor() {
    super()
    setScene(this.root)
    this.layOut()
  }

  get windowSize(): Size {
    return this.window
  }

  get visibleSize(): Size {
    return { width: this.root.width, height: this.root.height }
  }

  get fit(): FitPolicy {
    return this.policy
  }
  set fit(policy: FitPolicy) {
    this.policy = policy
    this.layOut()
  }

  /** The page calls this when the window may have another size. */
  setWindow(width: number, height: number, pixelRatio = this.pixelRatio): void {
    const before = this.window
    this.pixelRatio = pixelRatio
    if (!(width > 0 && height > 0) || (width === before.width && height === before.height)) return
    this.window = { width, height }
    this.layOut()
    this.emit(STAGE_EVENT.resize)
    if (width > height !== before.width > before.height)
      this.emit(STAGE_EVENT.orientation, width > height ? 'landscape' : 'portrait')
  }

  useHost(host: StageHost): void {
    this.host = host
  }

  start(): void {
    if (this.running) return
    this.running = true
    this.lastFrame = clock.now()
    clock.requestFrame(this.frame)
  }

  stop(): void {
    this.running = false
  }

  restart(): void {
    this.host.restart()
  }

  end(): void {
    this.stop()
    this.host.end()
  }

  private readonly frame = () => {
    if (!this.running) return
    clock.requestFrame(this.frame)
    const now = clock.now()
    const passed = now - this.lastFrame
    // Skips frames that come too early for `frameRate`. A frame may come early by a quarter of the time between two
    // frames, because displays don't keep their rate exactly.
    if (passed < 750 / this.frameRate) return
    this.lastFrame = now
    const seconds = passed / 1000
    runFrame(seconds, () => this.emit(STAGE_EVENT.update, seconds))
    this.emit(STAGE_EVENT.afterUpdate)
    this.emit(STAGE_EVENT.draw)
  }

  private layOut(): void {
    const { root, window } = this
    const across = window.width / DESIGN.width
    const down = window.height / DESIGN.height
    const before = this.visibleSize
    if (this.policy === 'exact') {
      root.setScale(across, down)
      root.setSize(DESIGN.width, DESIGN.height)
    } else {
      const scale = this.policy === 'height' ? down : across
      root.setScale(scale)
      root.setSize(window.width / scale, window.height / scale)
    }
    if (before.width !== root.width || before.height !== root.height) this.emit(STAGE_EVENT.design)
  }
}

export const stage = new Stage()
