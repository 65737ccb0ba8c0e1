import { clock } from '../base/clock'
import { guarded } from '../base/errors'

/** Something that moves from frame to frame until it is done. */
export interface Moving {
  done: boolean
  /** `now` is the clock's time in milliseconds. */
  step(now: number): void
}

/** Milliseconds from one frame to the next, and the most that a late one gives back. */
const FRAME = 17
const GIVEN_BACK = 200

/**
 * The time of a movement. Its first two frames build and paint what is new, and may come late: it waits for them,
 * so that its beginning is seen.
 */
export class Stopwatch {
  private last = clock.now()
  private start: number
  private frames = 0

  constructor(delaySeconds: number) {
    this.start = this.last + Math.round(delaySeconds * 1000)
  }

  /** Milliseconds since the beginning; to be asked once a frame. */
  passed(now: number): number {
    if (this.frames++ < 2) this.start += Math.min(Math.max(0, now - this.last - FRAME), GIVEN_BACK)
    this.last = now
    return now - this.start
  }
}

let moving: Moving[] = []
let requested = false

/** Steps it in every frame from the next one on. */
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
