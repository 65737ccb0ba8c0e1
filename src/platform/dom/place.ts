import { clock } from '../base/clock'
import type { Point } from '../base/geometry'

export interface PagePlace {
  clientX: number
  clientY: number
}

/** From the page's places to the stage's, as it stands now. On an upright phone the page has turned it clockwise. */
export function placesOn(stage: HTMLElement): (place: PagePlace) => Point {
  const { left, top, right } = stage.getBoundingClientRect()
  const isTurned = getComputedStyle(stage).rotate === '90deg'
  return ({ clientX, clientY }) =>
    isTurned ? { x: clientY - top, y: right - clientX } : { x: clientX - left, y: clientY - top }
}

/** When the finger did it. A busy page hears of it later. */
export const momentOf = (event: Event): number => clock.now() - (performance.now() - event.timeStamp)
