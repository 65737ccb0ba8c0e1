import { clock } from '../base/clock'
import { guarded } from '../base/errors'

/** Something that moves from frame to frame until it is done. */
export interface Moving {
  done: boolean
  /** `now` is the clock's time in milliseconds. */
  step(now: number): void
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
