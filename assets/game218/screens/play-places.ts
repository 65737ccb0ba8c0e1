import type { ComponentDef, RelationDef } from '../../../src/platform/ui/package'
import { box, component, label, radius, screen, widthOf } from '../../kit'

/** Where the played cards of a seat lie, and also the words and the clock that are shown instead of cards. */
export interface Seat {
  view: 0 | 1 | 2 | 3
  /** `side` says which part of the cards is at `x`: their left edge (0), their middle (0.5) or their right edge (1). */
  x: number
  side: 0 | 0.5 | 1
  cardsTop: number
  /** The vertical middle of the words. */
  wordY: number
}

export const seats: readonly Seat[] = [
  { view: 0, x: screen.w / 2, side: 0.5, cardsTop: 262, wordY: 310 },
  { view: 1, x: screen.w - 138, side: 1, cardsTop: 150, wordY: 175 },
  { view: 2, x: screen.w / 2, side: 0.5, cardsTop: 92, wordY: 138 },
  { view: 3, x: 138, side: 0, cardsTop: 150, wordY: 175 },
]

/** By view, the relations by which the cards and words of a seat follow the window. */
export const ties: Record<Seat['view'], RelationDef[]> = {
  0: [{ sides: ['center-center', 'bottom-bottom'] }],
  1: [{ sides: ['right-right'] }],
  2: [{ sides: ['center-center'] }],
  3: [],
}

/** The middle of an object that lies at the seat and is `wide` pixels wide. */
export const middleX = ({ x, side }: Seat, wide: number): number => x + (0.5 - side) * wide

/** Words on the table, with a dark background. */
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
