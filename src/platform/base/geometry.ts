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
 * The x at which a picture or component is put into its place. `width` is the picture's width, `place` that of its
 * place. The picture is centred, but moved aside as far as is needed to keep the part between `from` and `to` in sight.
 */
export function centredX(place: number, width: number, scale = 1, [from, to]: VisiblePart = [width, 0]): number {
  const middle = (place - width * scale) / 2
  return Math.min(Math.max(middle, -from * scale), place - to * scale)
}
