import type { ComponentDef, RelationDef } from '../../../src/platform/ui/package'
import { box, component, label, radius, screen, widthOf } from '../../kit'

/** Where a seat's cards lie, and the words and the clock that stand in for them. */
export interface Seat {
  view: 0 | 1 | 2 | 3
  /** What lies there keeps to x with its left edge (0), its middle or its right edge (1). */
  x: number
  side: 0 | 0.5 | 1
  cardsTop: number
  /** The middle of a word. */
  wordY: number
}

export const seats: readonly Seat[] = [
  { view: 0, x: screen.w / 2, side: 0.5, cardsTop: 262, wordY: 310 },
  { view: 1, x: screen.w - 138, side: 1, cardsTop: 150, wordY: 175 },
  { view: 2, x: screen.w / 2, side: 0.5, cardsTop: 92, wordY: 138 },
  { view: 3, x: 138, side: 0, cardsTop: 150, wordY: 175 },
]

/** By view: how they follow the window. */
export const ties: Record<Seat['view'], RelationDef[]> = {
  0: [{ sides: ['center-center', 'bottom-bottom'] }],
  1: [{ sides: ['right-right'] }],
  2: [{ sides: ['center-center'] }],
  3: [],
}

/** The middle of something so wide that lies at the seat. */
export const middleX = ({ x, side }: Seat, wide: number): number => x + (0.5 - side) * wide

/** Words that lie on the felt. */
export function pill(
  words: string,
  { h, size, ink, ground = 'rgba(4,15,17,.5)' }: { h: number; size: number; ink: string; ground?: string },
): ComponentDef {
  const w = widthOf(words, size) + 44
  return component(w, h, {
    children: [
      box({ w, h, radius: radius.pill, fill: ground, shadow: 'inset 0 0 0 1.5px rgba(248,238,214,.12)' }),
      label(words, { w, h, size, bold: true, align: 'center', color: ink }),
    ],
  })
}
