/*
 * Computes the rectangles for a mask with a gap, and grows a rectangle evenly on each side.
 */
import type { Rect, Size } from '../../platform/base/geometry'

const clamp = (value: number, most: number) => Math.min(Math.max(0, value), most)

/** The four rectangles that cover a layer of this size, except for `hole`. */
export function maskAround(hole: Rect, { width, height }: Size): Record<'top' | 'bottom' | 'left' | 'right', Rect> {
  // Clamping both edges keeps sizes from going negative: a hole at 200 in a width of 100 gives
  // left = right = 100, so the right piece has no width.
  const [left, right] = [clamp(hole.x, width), clamp(hole.x + hole.width, width)]
  const [top, bottom] = [clamp(hole.y, height), clamp(hole.y + hole.height, height)]
  return {
    top: { x: 0, y: 0, width, height: top },
    bottom: { x: 0, y: bottom, width, height: height - bottom },
    left: { x: 0, y: top, width: left, height: bottom - top },
    right: { x: right, y: top, width: width - right, height: bottom - top },
  }
}

export const grown = ({ x, y, width, height }: Rect, by: number): Rect => ({
  x: x - by,
  y: y - by,
  width: width + 2 * by,
  height: height + 2 * by,
})
