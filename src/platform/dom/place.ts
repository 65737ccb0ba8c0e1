import { clock } from '../base/clock'
import type { Point } from '../base/geometry'

export interface PagePlace {
  clientX: number
  clientY: number
}

/**
 * Returns a function that turns a place on the page into one on the stage. On upright phones the
 * page shows the stage turned clockwise.
 */
export function placesOn(stage: HTMLElement): (place: PagePlace) => Point {
  const { left, top, right } = stage.getBoundingClientRect()
  const isTurned = getComputedStyle(stage).transform !== 'none'
  return ({ clientX, clientY }) =>
    isTurned ? { x: clientY - top, y: right - clientX } : { x: clientX - left, y: clientY - top }
}

/**
 * The time on `clock` at which the event happened. If the page is busy, that is earlier than the time at which the page
 * receives the event.
 */
export const momentOf = (event: Event): number => clock.now() - (performance.now() - event.timeStamp)
