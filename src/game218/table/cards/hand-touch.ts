import { contains, type Point, type Rect } from '../../../platform/base/geometry'

// Finds the cards that a finger touches. `faces` are the areas of the cards, in the order in which they are drawn. A
// card is identified by its place in this list.

const HAIR = 0.1
/** A tap that misses a card by up to this many pixels still counts for the card. */
const NEAR = 12

/** The topmost card at the point, or within `NEAR` pixels of it; -1 if there is none. */
export function cardAt(faces: readonly Rect[], point: Point): number {
  const within = (by: number) =>
    faces.findLastIndex(({ x, y, width, height }) =>
      contains({ x: x - by, y: y - by, width: width + 2 * by, height: height + 2 * by }, point),
    )
  const hit = within(0)
  return hit >= 0 ? hit : within(NEAR)
}

/**
 * The box between two points. The box is at least one pixel wide and high. Without a height, for example, the box would
 * touch no card when a mouse moves exactly sideways.
 */
export const boxBetween = (a: Point, b: Point): Rect => ({
  x: Math.min(a.x, b.x),
  y: Math.min(a.y, b.y),
  width: Math.max(1, Math.abs(a.x - b.x)),
  height: Math.max(1, Math.abs(a.y - b.y)),
})

function cut(a: Rect, b: Rect): Rect | null {
  const x = Math.max(a.x, b.x)
  const y = Math.max(a.y, b.y)
  const width = Math.min(a.x + a.width, b.x + b.width) - x
  const height = Math.min(a.y + a.height, b.y + b.height) - y
  return width > 0 && height > 0 ? { x, y, width, height } : null
}

/** Whether the cards `above` hide `part`. A card counts only if it covers the whole width of `part`. */
function isHidden(part: Rect, above: readonly Rect[]): boolean {
  const strips = above.flatMap((face) => cut(face, part) ?? []).filter(({ width }) => width >= part.width - HAIR)
  let reached = part.y
  for (const { y, height } of strips.sort((a, b) => a.y - b.y))
    if (y <= reached + HAIR) reached = Math.max(reached, y + height)
  return strips.length > 0 && reached >= part.y + part.height - HAIR
}

/** The cards of which at least a part is visible in the box. */
export const cardsInBox = (faces: readonly Rect[], box: Rect): number[] =>
  faces.flatMap((face, card) => {
    const part = cut(face, box)
    return part && !isHidden(part, faces.slice(card + 1)) ? [card] : []
  })

/**
 * One slide of a finger over the hand. If the first card under the finger isn't selected, the slide selects cards. If
 * the first card is selected, the slide deselects cards.
 */
export class Slide {
  private selects: boolean | null = null

  constructor(private readonly before: ReadonlySet<number>) {}

  /**
   * Returns the new selection when the rectangle of the slide touches `cards`. All other cards get back the state that
   * they had before the slide.
   */
  over(cards: readonly number[]): Set<number> {
    const selected = new Set(this.before)
    for (const card of cards) {
      this.selects ??= !this.before.has(card)
      if (this.selects) selected.add(card)
      else selected.delete(card)
    }
    return selected
  }
}
