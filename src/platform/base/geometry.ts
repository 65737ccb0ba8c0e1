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

/** From left to right. */
export type Stretch = readonly [from: number, to: number]

/** Where something wide begins in its place: it shows its middle, moved only as far as the stretch needs to be seen. */
export function beginAcross(place: number, width: number, scale = 1, [from, to]: Stretch = [width, 0]): number {
  const middle = (place - width * scale) / 2
  return Math.min(Math.max(middle, -from * scale), place - to * scale)
}
