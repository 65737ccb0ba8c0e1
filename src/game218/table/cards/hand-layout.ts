import type { Point, Rect, Size } from '../../../platform/base/geometry'
import type { HandLayoutConfig } from '../../rules/views'

// Calculates where the cards of a hand lie. The hand is given by the number of cards in each stack. The places are
// those of the cards' nodes, in the order in which the cards are drawn.

export const HAND_FACE: Rect = { x: 6, y: 8, width: 88, height: 122 }
const NODE_WIDTH = 100

export const HAND_SPACING = {
  /** Pixels from one card to the next, in the row and in a stack. If there isn't enough room, the cards lie closer. */
  row: 60,
  stack: 50,
  /** Each stack covers this many pixels of the stack to its left. */
  overlap: 6,
  maxStackHeight: 260,
  padding: 30,
}
export type HandSpacing = typeof HAND_SPACING

export function configured(spacing: HandSpacing, config: HandLayoutConfig): HandSpacing {
  const take = (given: number | undefined, old: number) => Math.max(0, given ?? old)
  return {
    row: take(config.horizontalSpacing, spacing.row),
    stack: take(config.colCollapsedSpacing ?? config.verticalSpacing, spacing.stack),
    overlap: take(config.colStackOffsetX, spacing.overlap),
    maxStackHeight: take(config.stackMaxHeight, spacing.maxStackHeight),
    padding: take(config.rowPadding, spacing.padding),
  }
}

/**
 * The distance from one object to the next, for `count` objects of the same size in a row. The result is `wanted`, or
 * less if the row has too little room.
 */
const stepOf = (count: number, size: number, room: number, wanted: number): number =>
  count > 1 ? Math.max(0, Math.min(wanted, (room - size) / (count - 1))) : 0

function centred(count: number, size: number, wanted: number, width: number, padding: number): number[] {
  const room = width - 2 * padding
  const step = stepOf(count, size, room, wanted)
  const first = padding + Math.max(0, (room - size - step * (count - 1)) / 2)
  return Array.from({ length: count }, (_, index) => first + index * step)
}

const bottomOf = (view: Size) => Math.max(0, view.height - HAND_FACE.height)

export const rowPlaces = (count: number, view: Size, spacing: HandSpacing): Point[] =>
  centred(count, NODE_WIDTH, spacing.row, view.width, spacing.padding).map((x) => ({ x, y: bottomOf(view) }))

export function columnPlaces(stacks: readonly number[], view: Size, spacing: HandSpacing): Point[] {
  const { width, height } = HAND_FACE
  const room = Math.min(view.height, spacing.maxStackHeight || view.height)
  return centred(stacks.length, width, width - spacing.overlap, view.width, spacing.padding).flatMap((x, index) => {
    const count = stacks[index]!
    const step = stepOf(count, height, room, spacing.stack)
    return Array.from({ length: count }, (_, card) => ({ x, y: bottomOf(view) - (count - 1 - card) * step }))
  })
}

export function middle<T>(list: readonly T[], count: number): T[] {
  const first = Math.max(0, Math.floor((list.length - count) / 2))
  return list.slice(first, first + count)
}

/**
 * How high the stacks of the hand are, in pixels. The buttons above the hand are placed by these heights. Stacks with
 * more than `TALLEST_COUNTED` cards count as if they had only this many.
 */
export interface HandHeights {
  /** The height of the tallest stack below the buttons. */
  height: number
  /** The height of the tallest among the middle four stacks. */
  center4Height: number
  cardH: number
  collapsedSpacing: number
}

const TALLEST_COUNTED = 6
/**
 * How many stacks in the middle of the hand lie below the buttons. If the hand has an even number of stacks, one more
 * stack is counted.
 */
const BELOW_BUTTONS = 7

export function handHeights(stacks: readonly number[], { stack: step }: HandSpacing): HandHeights {
  const cardH = HAND_FACE.height
  const tallest = (count: number) =>
    cardH + (Math.min(Math.max(1, ...middle(stacks, count)), TALLEST_COUNTED) - 1) * step
  const below = BELOW_BUTTONS + (stacks.length % 2 === 0 ? 1 : 0)
  return { height: tallest(below), center4Height: tallest(4), cardH, collapsedSpacing: step }
}

/** The area of a card's face if the card's node is at this place. */
export const faceAt = ({ x, y }: Point): Rect => ({ ...HAND_FACE, x: x + HAND_FACE.x, y: y + HAND_FACE.y })
