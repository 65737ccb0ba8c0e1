/*
 * Draws a spoken phrase or an emoji for the four views and lays all of them hidden over the
 * screen, next to an empty layer and a small icon holder. Both kinds of bubble are components of
 * size 0 by 0 whose origin is the tip of the tail, so scaling from 0 to 1 makes them grow out of
 * that point. `corner` and `tail` place the parts around the origin, and `InteractionInfoComp`
 * puts the origin at the tip listed for the view.
 */
import type { RelationSide, StepDef } from '../../../src/platform/ui/package'
import { around, box, color, component, loader, look, part, screen, text, type } from '../../kit'
import { pinned } from './table'

// The bubbles in which players speak. A bubble stands beside the player's picture and grows from the tip of its tail.

type Side = 'left' | 'right' | 'above'

/** By view, where the tip of the tail is, and on which side of it the bubble lies. */
const TIPS: { x: number; y: number; side: Side; keeps: RelationSide }[] = [
  { x: 40, y: 706, side: 'above', keeps: 'bottom-bottom' },
  { x: 1240, y: 174, side: 'left', keeps: 'right-right' },
  { x: 558, y: 48, side: 'left', keeps: 'center-center' },
  { x: 124, y: 174, side: 'right', keeps: 'left-left' },
]

/**
 * The middle of the 18 pixel square. Turned by 45 degrees it reaches about 12.7 pixels from there,
 * so its outer corner ends at the origin and its inner half lies under the words' side of the rim.
 */
const TAIL = { left: { x: -12, y: 0 }, right: { x: 12, y: 0 }, above: { x: 0, y: -12 } }
const LONGEST = 380
const PADDING = 18
/** The background of a bubble. Its rim sets the bubble off from cards behind it. */
const paper = { ...look.toast, radius: 18, shadow: `0 0 0 2px rgba(21,15,13,.55),${look.toast.shadow}` }
const growing: StepDef = { for: 0.15, from: { scale: 0 }, to: { scale: 1 }, ease: 'backOut' }

/**
 * The top left corner of the paper, 9 pixels from the tip. A phrase on the left, 416 by 50, starts
 * at x -425 and y -25.
 */
const corner = (side: Side, w: number, h: number) =>
  ({ left: { x: -9 - w, y: -h / 2 }, right: { x: 9, y: -h / 2 }, above: { x: -28, y: -9 - h } })[side]

const tail = (side: Side) =>
  box({ fill: look.toast.fill, ...TAIL[side], w: 18, h: 18, radius: 3, rotation: 45, pivot: [0.5, 0.5, true] })

function phrase(side: Side) {
  // The paper at its widest. It follows `title`, so shorter words get a smaller bubble, and the
  // alignment in `title` keeps them at the tail.
  const size = { w: LONGEST + 2 * PADDING, h: 50 }
  const { x, y } = corner(side, size.w, size.h)
  return component(0, 0, {
    children: [
      box({ ...paper, name: 'bg', x, y, ...size, ...around('title') }),
      tail(side),
      text('title', {
        x: x + PADDING,
        y,
        w: LONGEST,
        h: size.h,
        hug: 24,
        size: type.body + 2,
        bold: true,
        color: color.ink,
        align: side === 'left' ? 'right' : 'left',
      }),
    ],
    transitions: { show: { steps: [growing] } },
  })
}

function emoji(side: Side) {
  // The icon of 68 by 68 leaves margins of 12 and 8 pixels, which makes 92 by 84.
  const { x, y } = corner(side, 92, 84)
  return component(0, 0, {
    children: [
      box({ ...paper, x, y, w: 92, h: 84 }),
      tail(side),
      loader('icon', { x: x + 12, y: y + 8, w: 68, h: 68, pivot: [0.5, 0.8] }),
    ],
    transitions: {
      show: {
        steps: [
          growing,
          {
            target: 'icon',
            for: 0.25,
            from: { rotation: -8 },
            to: { rotation: 8 },
            ease: 'sineInOut',
            repeat: 3,
            yoyo: true,
          },
        ],
      },
    },
  })
}

export const props = {
  PropItemsInfo: component(64, 64, { pivot: [0.5, 0.5, true], children: loader('icon', { w: 64, h: 64 }) }),
  PropItemAnimationComp: component(0, 0),
  InteractionInfoComp: component(screen.w, screen.h, {
    children: TIPS.map(({ x, y, side, keeps }, view) => {
      // Phrase and emoji of a view share one tip, and the index in `TIPS` becomes the number in
      // their names.
      const place = { x, y, visible: false, relations: pinned(keeps) }
      return [
        part(`label_chat_text_${view}`, phrase(side), place),
        part(`label_chat_emoji_${view}`, emoji(side), place),
      ]
    }),
  }),
}
