import type { Node } from '../engine/node'
import type { UiComponent } from './component'
import { eases } from './ease'
import { animate, type Moving, Stopwatch } from './frames'
import type { StepDef, StepValues, TransitionDef } from './package'
import { playSound } from './sounds'

const MOVED = ['x', 'y', 'scaleX', 'scaleY', 'rotation', 'alpha'] as const
type Moved = (typeof MOVED)[number]
type Base = Record<Moved, number> & { visible: boolean }

/** One step with its target, while the transition plays. */
interface Track {
  step: StepDef
  target: Node
  base: Base
  /** The start and end value of each property, set when the step first begins. */
  ways: { key: Moved; start: number; end: number }[] | null
  state: 'waiting' | 'running' | 'over'
}

const stepSeconds = (step: StepDef): number =>
  step.repeat === -1 ? Number.POSITIVE_INFINITY : (step.for ?? 0) * (1 + (step.repeat ?? 0))

/** A named animation of a component and its children. */
export class UiTransition {
  /** Whether the transition plays by itself when the component is added to the scene. */
  auto: boolean
  private run: Run | null = null

  constructor(
    readonly owner: UiComponent,
    readonly name: string,
    private readonly def: TransitionDef,
  ) {
    this.auto = def.auto ?? false
  }

  get playing(): boolean {
    return this.run !== null && !this.run.done
  }

  /** Length of one round in seconds; infinite if a step repeats for ever. */
  get seconds(): number {
    const ends = this.def.steps.map((step) => {
      const inner = step.play ? transitionOf(this.owner, step)?.totalSeconds : 0
      return (step.at ?? 0) + Math.max(stepSeconds(step), inner ?? 0)
    })
    return Math.max(0, ...ends)
  }

  private get totalSeconds(): number {
    const { times = 1 } = this.def
    return times < 0 ? Number.POSITIVE_INFINITY : this.seconds * times
  }

  /**
   * Plays the transition `times` times (-1 for ever), after `delay` seconds. `onEnd` isn't called if the transition is
   * stopped.
   */
  play(onEnd?: () => void, times = this.def.times ?? 1, delay = 0): void {
    this.stop()
    this.run = new Run(this.owner, this.def.steps, this.seconds, times, delay, onEnd)
  }

  /**
   * Undoes what the transition has changed. With `finish`, the transition jumps to its end instead and calls `onEnd`.
   */
  stop(finish = false): void {
    const { run } = this
    this.run = null
    if (!run || run.done) return
    if (finish) run.finish()
    else run.rewind()
  }

  /** Undoes what the transition has changed, even if it has already ended. */
  rewind(): void {
    this.run?.rewind()
    this.run = null
  }

  /** Plays the transition until the component leaves the scene. */
  playOnStage(): void {
    if (this.playing) return
    this.play()
    if (this.run) this.run.onlyOnStage = true
  }
}

function transitionOf(owner: UiComponent, step: StepDef): UiTransition | null {
  const target = step.target ? owner.getChild(step.target) : owner
  return (target as UiComponent | null)?.getTransition?.(step.play!) ?? null
}

class Run implements Moving {
  done = false
  onlyOnStage = false
  private readonly watch: Stopwatch
  private readonly length: number
  private readonly tracks: Track[] = []
  private round = 0

  constructor(
    private readonly owner: UiComponent,
    steps: readonly StepDef[],
    seconds: number,
    private readonly times: number,
    delay: number,
    private readonly onEnd?: () => void,
  ) {
    this.watch = new Stopwatch(delay)
    this.length = Math.max(1, Math.round(seconds * 1000))
    for (const step of steps) {
      const target = step.target ? owner.getChild(step.target) : owner
      if (step.for && keysOf(step).length > 0) target?.willMove()
      if (target) this.tracks.push({ step, target, base: baseOf(target), ways: null, state: 'waiting' })
    }
    this.tracks.sort((a, b) => (a.step.at ?? 0) - (b.step.at ?? 0))
    this.takeFirstValues()
    animate(this)
  }

  step(now: number): void {
    if (this.owner.isDisposed) this.done = true
    else if (this.onlyOnStage && !this.owner.onStage) this.rewind()
    else this.moveTo(this.watch.passed(now))
  }

  private moveTo(passed: number): void {
    if (passed < 0) return
    const round = Math.floor(passed / this.length)
    if (this.times >= 0 && round >= this.times) {
      this.finish()
      return
    }
    if (round > this.round) {
      this.show(this.length)
      for (const track of this.tracks) track.state = 'waiting'
      this.round = round
    }
    // Subtracts the rounds that are over. In the first round there are none, and `0 * this.length` would be NaN if the
    // round is infinitely long.
    this.show(round > 0 ? passed - round * this.length : passed)
  }

  finish(): void {
    this.done = true
    if (Number.isFinite(this.length)) this.show(this.length)
    this.onEnd?.()
  }

  rewind(): void {
    this.done = true
    for (const { step, target, base } of this.tracks) {
      if (step.play) transitionOf(this.owner, step)?.stop()
      for (const key of keysOf(step)) target[key] = base[key]
      if (changesVisible(step)) target.visible = base.visible
    }
  }

  /**
   * Sets each property to its first value now. Otherwise the property's old value would be seen until the step begins.
   */
  private takeFirstValues(): void {
    const taken = new Map<Node, Set<Moved>>()
    for (const { step, target, base } of this.tracks) {
      const keys = taken.get(target) ?? new Set()
      taken.set(target, keys)
      for (const key of keysOf(step)) {
        const start = keys.has(key) ? undefined : valueFor(step.from, key, base)
        if (start !== undefined) target[key] = start
        keys.add(key)
      }
    }
  }

  private show(time: number): void {
    for (const track of this.tracks) {
      const { step, target } = track
      const passed = time - (step.at ?? 0) * 1000
      if (passed < 0 || track.state === 'over') continue
      if (track.state === 'waiting') this.begin(track)
      const length = (step.for ?? 0) * 1000
      const round = length > 0 ? Math.floor(passed / length) : Number.POSITIVE_INFINITY
      const last = step.repeat === -1 ? Number.POSITIVE_INFINITY : (step.repeat ?? 0)
      const over = round > last || length === 0
      const share = over ? 1 : passed / length - round
      const back = step.yoyo && (over ? last : round) % 2 === 1
      const way = eases[step.ease ?? 'quadOut'](back ? 1 - share : share)
      for (const { key, start, end } of track.ways!) target[key] = start + (end - start) * way
      if (over) {
        track.state = 'over'
        if (step.to?.visible !== undefined) target.visible = step.to.visible
      }
    }
  }

  private begin(track: Track): void {
    const { step, target, base } = track
    track.state = 'running'
    if (step.from?.visible !== undefined) target.visible = step.from.visible
    if (step.sound) playSound(step.sound)
    if (step.play) transitionOf(this.owner, step)?.play()
    track.ways ??= keysOf(step).map((key) => ({
      key,
      start: valueFor(step.from, key, base) ?? target[key],
      end: valueFor(step.to, key, base) ?? base[key],
    }))
  }
}

const baseOf = (target: Node): Base => {
  const { x, y, scaleX, scaleY, rotation, alpha, visible } = target
  return { x, y, scaleX, scaleY, rotation, alpha, visible }
}

const changesVisible = ({ from, to }: StepDef) => from?.visible !== undefined || to?.visible !== undefined

function valueFor(values: StepValues | undefined, key: Moved, base: Base): number | undefined {
  if (!values) return undefined
  if (key === 'x' && values.dx !== undefined) return base.x + values.dx
  if (key === 'y' && values.dy !== undefined) return base.y + values.dy
  return values[key] ?? (key === 'scaleX' || key === 'scaleY' ? values.scale : undefined)
}

const NOWHERE: Base = { x: 0, y: 0, scaleX: 1, scaleY: 1, rotation: 0, alpha: 1, visible: true }

const knownKeys = new WeakMap<StepDef, Moved[]>()

function keysOf(step: StepDef): Moved[] {
  let keys = knownKeys.get(step)
  if (!keys) {
    keys = MOVED.filter((key) => (valueFor(step.from, key, NOWHERE) ?? valueFor(step.to, key, NOWHERE)) !== undefined)
    knownKeys.set(step, keys)
  }
  return keys
}
