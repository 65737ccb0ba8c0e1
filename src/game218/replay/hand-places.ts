import type { Point, Size } from '../../platform/base/geometry'
import { type View, ViewId } from '../client/global-def'
import type { CardVO } from '../rules/card-def'

// Calculates where the cards of the four open hands lie. The result is one place for each card, group after group.

const MAIN = { width: 100, height: 140, closer: 8, down: 55 }
export const SMALL = { width: 64, height: 48 }
const COLUMNS = { across: 54, down: 32 }
const ROWS = { across: 24, down: 29 }

/** Groups cards of the same power, the strongest group first. Within a group: spades, hearts, clubs, diamonds. */
export function groupByPower(cards: readonly CardVO[]): CardVO[][] {
  const sorted = cards.toSorted((a, b) => b.power - a.power || b.color - a.color)
  return [...new Set(sorted.map(({ power }) => power))].map((power) => sorted.filter((card) => card.power === power))
}

const place = (sizes: readonly number[], at: (group: number, card: number, size: number) => Point): Point[] =>
  sizes.flatMap((size, group) => Array.from({ length: size }, (_, card) => at(group, card, size)))

const centred = (room: number, size: number) => Math.max(0, (room - size) / 2)

/** Places for the hand at the bottom: each group is a column, and all columns end at the bottom edge. */
export function mainHandPlaces(sizes: readonly number[], { width, height }: Size): Point[] {
  const gaps = Math.max(1, sizes.length - 1)
  const step = Math.min((width - MAIN.width) / gaps, MAIN.width) - MAIN.closer
  const left = centred(width, MAIN.width + step * (sizes.length - 1))
  const bottom = height - MAIN.height
  return place(sizes, (group, card, size) => ({ x: left + group * step, y: bottom - (size - 1 - card) * MAIN.down }))
}

/**
 * Places for the other hands: the partner's groups hang in columns from the top, the opponents' lie in rows at the
 * sides.
 */
export function otherHandPlaces(sizes: readonly number[], { width }: Size, view: View): Point[] {
  if (view === ViewId.TOP) {
    const left = centred(width, SMALL.width + COLUMNS.across * (sizes.length - 1))
    return place(sizes, (group, card) => ({ x: left + group * COLUMNS.across, y: card * COLUMNS.down }))
  }
  return place(sizes, (group, card, size) => {
    const left = view === ViewId.RIGHT ? width - SMALL.width - ROWS.across * (size - 1) : 0
    return { x: left + card * ROWS.across, y: group * ROWS.down }
  })
}
