import { Node } from '../engine/node'
import { eases } from './ease'
import { animate, everythingMoving, type Moving, Stopwatch } from './frames'
import type { Ease } from './package'

export interface TweenOptions {
  /** Seconds before the tween begins. */
  delay?: number
  ease?: Ease
  /** How often the tween repeats after the first time; -1 for ever. */
  repeat?: number
  /** The repetitions go backwards and forwards in turn. */
  yoyo?: boolean
  /** `killTweens(owner)` stops the tween. By default the owner is the tween's target. */
  owner?: object
  onStart?: () => void
  onUpdate?: () => void
  /** Called at the end, but not if the tween is stopped or its target is disposed before. */
  onEnd?: () => void
}

const isGone = (object: object | null): boolean => (object as { isDisposed?: boolean } | null)?.isDisposed === true

/**
 * Calls `apply` in every frame with the progress of the animation: 0 stands for the start values, 1 for the end values.
 * Some curves, such as 'backOut', go beyond 0 or 1 on the way. Missed frames don't make the tween last longer, except
 * for late frames at its beginning (see `Stopwatch`).
 */
export class Tween implements Moving {
  done = false
  private begun = false
  private readonly watch: Stopwatch
  private readonly length: number
  private readonly repeat: number

  constructor(
    readonly target: object | null,
    seconds: number,
    private readonly apply: (share: number) => void,
    private readonly options: TweenOptions,
    private readonly begin?: () => void,
  ) {
    this.watch = new Stopwatch(options.delay ?? 0)
    this.length = Math.max(1, Math.round(seconds * 1000))
    this.repeat = options.repeat ?? 0
    animate(this)
  }

  belongsTo(owner: object): boolean {
    return (this.options.owner ?? this.target) === owner
  }

  step(now: number): void {
    if (isGone(this.target) || isGone(this.options.owner ?? null)) {
      this.done = true
      return
    }
    const passed = this.watch.passed(now)
    if (passed < 0) return
    const round = Math.floor(passed / this.length)
    if (this.repeat >= 0 && round > this.repeat) this.finish()
    else this.show(round, passed / this.length - round)
  }

  /** Stops the tween where it is. With `complete`, the tween jumps to its end and calls `onEnd`. */
  kill(complete = false): void {
    if (this.done) return
    if (complete) this.finish()
    else this.done = true
  }

  private finish(): void {
    this.done = true
    this.show(Math.max(this.repeat, 0), 1)
    this.options.onEnd?.()
  }

  private show(round: number, share: number): void {
    if (!this.begun) {
      this.begun = true
      this.begin?.()
      this.options.onStart?.()
    }
    const way = this.options.yoyo && round % 2 === 1 ? 1 - share : share
    this.apply(eases[this.options.ease ?? 'quadOut'](way))
    this.options.onUpdate?.()
  }
}

type Numbers<T> = { [K in keyof T as T[K] extends number ? K : never]?: number }

/** Moves numeric properties of an object to new values. The start values are read when the movement begins. */
export function tween<T extends object>(target: T, seconds: number, to: Numbers<T>, options: TweenOptions = {}): Tween {
  if (target instanceof Node) target.willMove()
  const object = target as Record<string, number>
  const tracks = Object.entries(to as Record<string, number>).map(([key, end]) => ({ key, end, start: end }))
  return new Tween(
    target,
    seconds,
    (share) => {
      for (const { key, start, end } of tracks) object[key] = share === 1 ? end : start + (end - start) * share
    },
    options,
    () => {
      for (const track of tracks) track.start = object[track.key]!
    },
  )
}

type Values = number | readonly [number, number]

/**
 * Calls `set` in every frame with one or two numbers on their way from `from` to `to`. `target` may be any object. The
 * tween stops when `target` is disposed, or when `killTweens` is called with `options.owner` or, if there is no owner,
 * with `target`.
 */
export function tweenValue(
  target: object | null,
  seconds: number,
  from: Values,
  to: Values,
  set: (first: number, second: number) => void,
  options: TweenOptions = {},
): Tween {
  if (target instanceof Node) target.willMove()
  const [a, b] = typeof from === 'number' ? [from, 0] : from
  const [c, d] = typeof to === 'number' ? [to, 0] : to
  return new Tween(target, seconds, (share) => set(a + (c - a) * share, b + (d - b) * share), options)
}

/** Calls `run` once after that many seconds, unless `killTweens` stops the call or `target` is disposed before. */
export function delayedCall(seconds: number, run: () => void, target: object | null = null): Tween {
  return new Tween(target, seconds, () => {}, { onEnd: run })
}

/** Stops all tweens and delayed calls of that target or owner. */
export function killTweens(owner: object, complete = false): void {
  // Copies the list, because an `onEnd` may start new tweens, which must not be stopped.
  for (const each of [...everythingMoving()]) if (each instanceof Tween && each.belongsTo(owner)) each.kill(complete)
}

export const isTweening = (owner: object): boolean =>
  everythingMoving().some((each) => each instanceof Tween && !each.done && each.belongsTo(owner))

type StepOptions = Pick<TweenOptions, 'ease' | 'onUpdate'>

/**
 * Tweens of one object that run one after the other, in the order in which they were added. `killTweens(owner)` stops
 * all tweens of the chain that haven't ended.
 */
export class Chain<T extends object> {
  /** Seconds from the start of the chain to the end of its last step. */
  seconds = 0

  constructor(
    private readonly target: T,
    private readonly owner: object,
  ) {}

  to(seconds: number, values: Numbers<T>, options: StepOptions = {}): this {
    tween(this.target, seconds, values, { ...options, delay: this.seconds, owner: this.owner })
    return this.wait(seconds)
  }

  wait(seconds: number): this {
    // Rounds to whole milliseconds, as each tween does. Otherwise a step could begin before the previous step has
    // ended.
    this.seconds += Math.max(1, Math.round(seconds * 1000)) / 1000
    return this
  }

  call(run: () => void): this {
    new Tween(this.target, this.seconds, () => {}, { onEnd: run, owner: this.owner })
    return this
  }
}

export const chain = <T extends object>(target: T, owner: object = target): Chain<T> => new Chain(target, owner)
