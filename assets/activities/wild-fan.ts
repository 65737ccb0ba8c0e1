import type { PartDef } from '../../src/platform/ui/package'
import { box, color, component, number, type PartOptions, part } from '../kit'

const CARD = { w: 135, h: 173 }
/** Pixels from the upper edge of a card down to the point round which the fan turns. */
const REACH = CARD.h * 2.4
const IVORY = '#FFF3D8'

const wildCard = (suit: string) =>
  component(CARD.w, CARD.h, {
    children: [
      box({
        ...CARD,
        radius: 13,
        fill: `linear-gradient(180deg,${color.gold} 7px,#D8402F 7px,#A3211A)`,
        shadow: '0 0 0 1.5px #B9A57C,-3px 0 8px rgba(0,0,0,.3)',
      }),
      number('', { text: '8', x: 6, y: 10, w: 46, h: 68, high: 58, align: 'center', color: IVORY }),
      number('', { text: suit, x: 4, y: 82, w: 46, h: 46, high: 37, align: 'center', color: IVORY }),
      number('', { text: suit, x: 50, y: 86, w: 80, h: 80, high: 68, align: 'center', color: IVORY }),
    ],
  })

/** A fan of eight wild cards, "card_0" to "card_7". The middle of its upper edge is at `x`, `y`. */
export const wildFan = ({ x, ...place }: PartOptions & { x: number; y: number }): PartDef[] =>
  [...'♠♣♦♥♠♣♦♥'].map((suit, i) =>
    part(`card_${i}`, wildCard(suit), {
      ...place,
      x: x - CARD.w / 2,
      rotation: (i - 3.5) * 8.5,
      pivot: [0.5, REACH / CARD.h],
    }),
  )
