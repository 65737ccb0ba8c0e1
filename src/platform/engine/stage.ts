import { clock } from '../base/clock'
import { Emitter } from '../base/emitter'
import type { Size } from '../base/geometry'
import { runFrame, setScene } from './lifecycle'
import { Node } from './node'

/** What screens are designed for. */
export const DESIGN: Size = { width: 1364, height: 768 }

/**
 * How the design fills the window: stretched in both directions, or in scale with the height (width)
 * filling it while the other side shows more or less.
 */
export type FitPolicy = 'exact' | 'height' | 'width'

export const STAGE_EVENT = {
  /** Every frame with the seconds since the last one, between the components' `update` and `lateUpdate`. */
  update: 'update',
  /** At the end of every frame's updates. */
  afterUpdate: 'after-update',
  /** After everything else in a frame: the time to draw. */
  draw: 'draw',
  /** The window has another size. */
  resize: 'resize',
  /** The visible part of the design has another size: that of the root. */
  design: 'design',
  /** With 'landscape' or 'portrait'. */
  orientation: 'orientation',
  fullScreen: 'full-screen',
  show: 'show',
  hide: 'hide',
  /** A key went down outside a text field; with its name as the page has it: "Escape", "Backspace", "GoBack". */
  key: 'key',
} as const

/** What only the host can do to the running app. */
export interface StageHost {
  restart(): void
  end(): void
}

/** The running scene. */
export class Stage extends Emitter {
  /** Everything on screen. Its size is the visible part of the design, its scale fits that to the window. */
  readonly root = new Node('scene')
  /** Pictures a second at most. */
  frameRate = 60
  /** Device pixels for one of the window's. */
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

  /** The host tells the window's size here. */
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

  /** Begins the frames. */
  start(): void {
    if (this.running) return
    this.running = true
    this.lastFrame = clock.now()
    clock.requestFrame(this.frame)
  }

  stop(): void {
    this.running = false
  }

  /** Loads the whole app afresh. */
  restart(): void {
    this.host.restart()
  }

  /** Ends the app. */
  end(): void {
    this.stop()
    this.host.end()
  }

  private readonly frame = () => {
    if (!this.running) return
    clock.requestFrame(this.frame)
    const now = clock.now()
    const passed = now - this.lastFrame
    // Screens don't keep their pace exactly: a frame that comes a little early is no extra one.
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
