import { clock } from '../base/clock'
import { guarded } from '../base/errors'

/** An animation. `step` is called in every frame until `done` is true. */
export interface Moving {
  done: boolean
  /** `now` is the clock's time in milliseconds. */
  step(now: number): void
}

/** Milliseconds between two frames. */
const FRAME = 17
/**
 * If one of the first frames comes late, the animation's start is put off by the delay, but by at most this many
 * milliseconds.
 */
const GIVEN_BACK = 200

/**
 * Measures how long an animation has been running. The first two frames often come late, because the page is still
 * building new elements. The start of the animation is put off by that delay, so that the player sees the beginning.
 */
export class Stopwatch {
  private last = clock.now()
  private start: number
  private frames = 0

  constructor(delaySeconds: number) {
    this.start = this.last + Math.round(delaySeconds * 1000)
  }

  /** Milliseconds since the start, below 0 during the delay. Must be called once a frame. */
  passed(now: number): number {
    if (this.frames++ < 2) this.start += Math.min(Math.max(0, now - this.last - FRAME), GIVEN_BACK)
    this.last = now
    return now - this.start
  }
}

let moving: Moving[] = []
let requested = false

/** Calls the `step` of an animation in every frame, from the next one on, until the animation is done. */
export function animate(next: Moving): void {
  moving.push(next)
  request()
}

export const everythingMoving = (): readonly Moving[] => moving

function request(): void {
  if (requested || moving.length === 0) return
  requested = true
  clock.requestFrame(frame)
}

function frame(): void {
  requested = false
  const now = clock.now()
  for (const each of [...moving]) if (!each.done) guarded('animation', () => each.step(now))
  moving = moving.filter((each) => !each.done)
  request()
}
