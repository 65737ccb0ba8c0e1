import type { Point, Size } from '../base/geometry'
import type { ListDef } from './package'

export interface ListArrangement {
  layout: NonNullable<ListDef['layout']>
  /**
   * `column`: the distance between items that stand side by side. `line`: the distance between items one below the
   * other.
   */
  gap: readonly [column: number, line: number]
  align: NonNullable<ListDef['align']>
  valign: NonNullable<ListDef['valign']>
}

export interface Arranged extends Size {
  /** The top left corner of each item. */
  places: Point[]
}

const SHARE = { left: 0, center: 0.5, right: 1, top: 0, middle: 0.5, bottom: 1 }

/** Computes where items with the given sizes stand in `view`, and how much room they take. */
export function arrange(sizes: readonly Size[], view: Size, { layout, gap, align, valign }: ListArrangement): Arranged {
  const upright = layout === 'column' || layout === 'wrapColumns'
  const endless = layout === 'column' || layout === 'row'
  const room = endless ? Number.POSITIVE_INFINITY : upright ? view.height : view.width
  const places: Point[] = []
  // `along` is the next item's position within its line of items, `across` is the position of the line.
  let along = 0
  let across = 0
  let thick = 0
  let page = 0
  let width = 0
  let height = 0
  for (const size of sizes) {
    const long = upright ? size.height : size.width
    const wide = upright ? size.width : size.height
    if (along > 0 && along + long > room + 0.5) {
      across += thick + gap[upright ? 0 : 1]
      along = 0
      thick = 0
    }
    if (layout === 'paged' && across > 0 && across + wide > view.height + 0.5) {
      page++
      across = 0
    }
    const place = upright ? { x: across, y: along } : { x: along + page * view.width, y: across }
    places.push(place)
    width = Math.max(width, place.x + size.width)
    height = Math.max(height, place.y + size.height)
    along += long + gap[upright ? 1 : 0]
    thick = Math.max(thick, wide)
  }
  if (layout === 'paged') return { places, width: sizes.length > 0 ? (page + 1) * view.width : 0, height }
  const dy = Math.max(0, view.height - height) * SHARE[valign]
  // Rows that wrap are aligned one by one, as the lines of a text are.
  const rowEnds = new Map(layout === 'wrap' ? places.map(({ x, y }, i) => [y, x + sizes[i]!.width]) : [])
  for (const place of places) {
    place.x += Math.max(0, view.width - (rowEnds.get(place.y) ?? width)) * SHARE[align]
    place.y += dy
  }
  return { places, width, height }
}
