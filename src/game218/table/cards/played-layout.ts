import type { Point, Rect, Size } from '../../../platform/base/geometry'
import { eases } from '../../../platform/ui/ease'
import { ViewId } from '../../client/global-def'

// Calculates where the cards of a play lie, and how they move there.

export const PLAYED_FACE: Rect = { x: 0, y: 6, width: 100, height: 128 }
const STEP = 40
/** Pixels from one line of cards to the next. The ranks of the upper line stay visible. */
const LINE_STEP = 56

export function playedPlaces(count: number, view: Size, seat: ViewId): Point[] {
  const perLine = Math.max(1, Math.floor((view.width - PLAYED_FACE.width) / STEP) + 1)
  const free = view.width - PLAYED_FACE.width - STEP * (count - 1)
  let first = { x: 0, y: 0 }
  if (count <= perLine && seat === ViewId.RIGHT) first = { x: Math.round(free), y: 0 }
  else if (count <= perLine && seat !== ViewId.LEFT)
    first = { x: Math.round(free / 2), y: Math.round((view.height - PLAYED_FACE.height) / 2) }
  return Array.from({ length: count }, (_, card) => ({
    x: first.x + (card % perLine) * STEP,
    y: first.y + Math.floor(card / perLine) * LINE_STEP,
  }))
}

/** How many pixels the cards at `places` must rise so that they cover none of `others`. */
export function riseOff(places: readonly Point[], others: readonly Rect[]): number {
  const covered = places.flatMap(({ x, y }) =>
    others
      .filter((other) => other.x < x + PLAYED_FACE.width && other.x + other.width > x)
      .map((other) => y + PLAYED_FACE.y + PLAYED_FACE.height - other.y),
  )
  return Math.max(0, ...covered)
}

/** A step of an animation: the value changes to `to` within `seconds`. */
type Leg = readonly [seconds: number, to: number, ease: keyof typeof eases]

function valueAt(time: number, start: number, legs: readonly Leg[]): number {
  const [leg, ...rest] = legs
  if (!leg) return start
  const [seconds, to, ease] = leg
  return time < seconds ? start + (to - start) * eases[ease](time / seconds) : valueAt(time - seconds, to, rest)
}

export const POP_SECONDS = 0.24

/** The scale of the cards in a play that pops up, `time` seconds after the beginning. */
export const popAt = (time: number): number =>
  valueAt(time, 1, [
    [0.12, 1.25, 'quartOut'],
    [0.04, 0.97, 'quadIn'],
    [0.08, 1, 'quadOut'],
  ])

const HOLD = 0.02
const FLIP = 0.035
const FAN = 0.18
const BACK = 0.16
export const FAN_SECONDS = HOLD + FLIP + FAN + BACK
const PILE_STEP = 6
const SWING = -6
const TILT = -4

/**
 * The places of a play's cards, `time` seconds after the beginning of the animation. The cards begin as a pile, which
 * turns over and then opens like a fan.
 */
export function fanAt(time: number, places: readonly Point[]): { x: number; rotation: number }[] {
  const opened = valueAt(time, 0, [
    [HOLD + FLIP, 0, 'linear'],
    [FAN, 1, 'quadOut'],
  ])
  const upright = valueAt(time, 0, [
    [HOLD + FLIP + FAN, 0, 'linear'],
    [BACK, 1, 'cubicOut'],
  ])
  return places.map((place) => {
    const line = places.filter(({ y }) => y === place.y)
    const nth = line.indexOf(place)
    const pile = (at: number) => line[0]!.x + at * PILE_STEP + SWING
    const x = valueAt(time, pile(nth), [
      [HOLD, pile(nth), 'linear'],
      [FLIP, pile(line.length - 1 - nth), 'quadOut'],
      [FAN, place.x + SWING, 'quadOut'],
      [BACK, place.x, 'cubicOut'],
    ])
    return { x, rotation: TILT * Math.min(1, 2 * opened) * (1 - upright) }
  })
}
