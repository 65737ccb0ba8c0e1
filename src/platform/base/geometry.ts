export interface Point {
  x: number
  y: number
}

export interface Size {
  width: number
  height: number
}

export interface Rect extends Point, Size {}

export const contains = (rect: Rect, point: Point): boolean =>
  point.x >= rect.x && point.y >= rect.y && point.x < rect.x + rect.width && point.y < rect.y + rect.height

/** The left and right edge, in pixels, of the part of a picture or component that must stay in sight. */
export type VisiblePart = readonly [from: number, to: number]

/**
 * The x that centres a picture or component in an area. `place` is the area's width, `width` the picture's width. A
 * picture that is too wide is moved aside, so that the part between `from` and `to` stays in sight.
 */
export function centredX(place: number, width: number, scale = 1, [from, to]: VisiblePart = [width, 0]): number {
  const middle = (place - width * scale) / 2
  return Math.min(Math.max(middle, -from * scale), place - to * scale)
}
