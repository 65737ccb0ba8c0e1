import { Node } from '../engine/node'
import { eases } from './ease'
import { animate, everythingMoving, type Moving, Stopwatch } from './frames'
import type { Ease } from './package'

export interface TweenOptions {
  /** Seconds before it begins. */
  delay?: number
  ease?: Ease
  /** How often it is repeated beyond the first time; -1 for ever. */
  repeat?: number
  /** Every other time goes backwards. */
  yoyo?: boolean
  /** Whom `killTweens` stops it by, when that is not the target: any object. */
  owner?: object
  onStart?: () => void
  onUpdate?: () => void
  /** Not called when it is stopped on the way or its target is disposed. */
  onEnd?: () => void
}

const isGone = (object: object | null): boolean => (object as { isDisposed?: boolean } | null)?.isDisposed === true

/** A movement in time. It is over after its defined length, however few frames there are. */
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

  /** Stops it where it is, or at its end with its completion. */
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

/** Moves properties of an object to these values, from where they are when the movement begins. */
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

/** Hands one or two values on their way to a setter. The target is whom it belongs to: any object, or none. */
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

/** Runs once after that many seconds, unless it is killed or its target disposed. */
export function delayedCall(seconds: number, run: () => void, target: object | null = null): Tween {
  return new Tween(target, seconds, () => {}, { onEnd: run })
}

/** Stops all tweens and delayed calls of that target or owner. */
export function killTweens(owner: object, complete = false): void {
  // What a completion begins anew is not meant.
  for (const each of [...everythingMoving()]) if (each instanceof Tween && each.belongsTo(owner)) each.kill(complete)
}

export const isTweening = (owner: object): boolean =>
  everythingMoving().some((each) => each instanceof Tween && !each.done && each.belongsTo(owner))

type StepOptions = Pick<TweenOptions, 'ease' | 'onUpdate'>

/**
 * Movements of one object, one after the other. It runs from the moment it is written, and `killTweens` of its
 * owner stops all that is left of it.
 */
export class Chain<T extends object> {
  /** Seconds from now until the last step is over. */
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
    // In whole milliseconds, as tweens count, so that no step overtakes the one before.
    this.seconds += Math.max(1, Math.round(seconds * 1000)) / 1000
    return this
  }

  call(run: () => void): this {
    new Tween(this.target, this.seconds, () => {}, { onEnd: run, owner: this.owner })
    return this
  }
}

export const chain = <T extends object>(target: T, owner: object = target): Chain<T> => new Chain(target, owner)
