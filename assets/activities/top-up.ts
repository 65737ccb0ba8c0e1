/*
 * Builds the notice of coins a player has been given, together with its opening animation. One
 * table of coins feeds both the pictures and their falling steps, so a coin's index yields the
 * same name, `coin_0` to `coin_5`, in both places. The transition `t0` starts by itself and sets
 * the heap, the coins, the card and the button on one clock.
 */
import type { ComponentDef, StepDef } from '../../src/platform/ui/package'
import {
  amount,
  button,
  cardFace,
  component,
  currencies,
  moonrise,
  motion,
  offerUrl,
  part,
  picture,
  text,
  turnUp,
} from '../kit'

const ivory = cardFace('ivory')

/** The middle of each coin that falls in front of the moon, and its size. */
const COINS = [
  [72, 264, 34],
  [115, 189, 42],
  [188, 156, 30],
  [308, 152, 34],
  [394, 172, 44],
  [426, 259, 38],
] as const

/**
 * The first step hides the coin until its fall begins. The second drops it 70 pixels to `y - size
 * / 2`, which must stay equal to the picture's own place. The remainders stagger the coins: coin 2
 * starts at 0.32, takes 0.38 and lands last, at 0.70.
 */
const falling = COINS.flatMap(([, y, size], i): StepDef[] => [
  { target: `coin_${i}`, to: { alpha: 0 } },
  {
    target: `coin_${i}`,
    at: 0.2 + (i % 3) * 0.06,
    for: 0.3 + (i % 4) * 0.04,
    from: { y: y - size / 2 - 70, alpha: 0 },
    to: { y: y - size / 2, alpha: 1 },
    ease: 'quadIn',
  },
])

/**
 * The card's turn and the button's appearance both count from this time, so changing it shifts
 * them together.
 */
const CARD_AT = 0.5

/**
 * Tells the player that he has been given coins. The child "card" holds the number, "count", and a line of text above
 * it.
 */
export const topUpNotice = (title: string, note: string, noteName = 'txt_note'): ComponentDef =>
  component(500, 636, {
    transitions: {
      t0: {
        auto: true,
        steps: [
          { target: 'heap', from: { y: 210, alpha: 0 }, to: { y: 170, alpha: 1 }, for: motion.moon, ease: 'quartOut' },
          ...falling,
          ...turnUp(['card'], CARD_AT),
          { target: 'btn_ok', to: { alpha: 0 } },
          {
            target: 'btn_ok',
            at: CARD_AT + motion.reward,
            from: { alpha: 0 },
            to: { alpha: 1 },
            for: motion.windowOut,
          },
        ],
      },
    },
    children: [
      moonrise('moon', title, { x: 20 }),
      picture(offerUrl('coins-5'), { name: 'heap', x: 142, y: 170, w: 216, h: 158 }),
      COINS.map(([x, y, size], i) =>
        picture(currencies.bean, { name: `coin_${i}`, x: x - size / 2, y: y - size / 2, w: size, h: size }),
      ),
      part(
        'card',
        component(500, 132, {
          children: [
            ivory.ground({ w: 500, h: 132 }),
            text(noteName, {
              text: note,
              vars: true,
              ...ivory.second,
              x: 20,
              y: 17,
              w: 460,
              h: 30,
              bold: true,
              align: 'center',
            }),
            amount('count', { ...ivory.won, x: 20, y: 43, w: 460, high: 52 }),
          ],
        }),
        { y: 306, pivot: [0.5, 0.5] },
      ),
      button('btn_ok', '确定', { x: 90, y: 494, w: 320, h: 76, size: 32 }),
    ],
  })
