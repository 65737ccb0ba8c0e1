import type { ChildDef, ComponentDef, StepDef } from '../../../src/platform/ui/package'
import {
  box,
  cardBack,
  color,
  component,
  label,
  look,
  number,
  offer,
  onPages,
  part,
  picture,
  radius,
  screen,
  text,
} from '../../kit'

/**
 * Where the card that shows the level of the hand is turned over. High stacks of cards push the player's buttons up,
 * but never as far as this.
 */
const MIDDLE = { x: screen.w / 2, y: 212, relations: [{ sides: ['center-center'] }] } satisfies Partial<ChildDef>
/** The place of the level in the top bar, to which the card flies. */
const IN_BAR = { x: 95, y: 46 }

/**
 * With `true` as the third value, x and y give the place of the centre instead of the corner. That
 * is why `levelFace` is put at half the card's width and height.
 */
const centred: Pick<ChildDef, 'pivot'> = { pivot: [0.5, 0.5, true] }

const CARD = { w: 108, h: 138 }
/**
 * The first shadow has no blur and no offset, so it draws a line of 1.5 pixels around the card
 * without changing its size.
 */
const CARD_LINE = '0 0 0 1.5px #B9A57C,0 6px 16px rgba(0,0,0,.4)'

/**
 * The gradient is transparent by the time it reaches the sides of the square, so the box shows no
 * edge.
 */
const moonlight = (name: string, x: number, y: number, size: number) =>
  box({
    name,
    x,
    y,
    w: size,
    h: size,
    touchable: false,
    ...centred,
    fill: 'radial-gradient(closest-side,rgba(255,246,222,.75),rgba(255,246,222,.2) 60%,transparent)',
  })

/**
 * Lights up within 0.04 seconds, then grows from 0.7 to 1.2 while it fades for 0.5 seconds. With
 * `at` = 0.62 it is brightest at 0.66 and gone at 1.16.
 */
const flash = (target: string, at: number): StepDef[] => [
  { target, at, for: 0.04, from: { alpha: 0 }, to: { alpha: 1 } },
  { target, at: at + 0.04, for: 0.5, from: { scale: 0.7 }, to: { alpha: 0, scale: 1.2 } },
]

/** The card that shows the level, without its rank. */
export const levelFace: ComponentDef = component(CARD.w, CARD.h, {
  ...centred,
  children: [
    box({ ...CARD, radius: 12, fill: 'linear-gradient(180deg,#FFFDF4,#F1E4C6)', shadow: CARD_LINE }),
    box({ fill: look.ribbon.fill, y: CARD.h - 34, w: CARD.w, h: 34, radius: '0 0 12px 12px' }),
    label('本局级牌', { y: CARD.h - 34, w: CARD.w, h: 34, size: 22, bold: true, align: 'center', color: '#FFF3D8' }),
  ],
})

/**
 * In `turn` the face opens from edge-on, and the light starts at 0.12, before the face is fully
 * open at 0.2. In `TipMainCardComp` the back, the card and the rank share the place `MIDDLE`, and
 * `level_light` waits at the level in the top bar. The rank stands 16 higher than the card's
 * centre because the ribbon takes the lowest 34 of the face.
 */
export const levelReveal = {
  level_card: component(CARD.w, CARD.h, {
    children: [
      moonlight('light', CARD.w / 2, CARD.h / 2, 380),
      part('face', levelFace, { x: CARD.w / 2, y: CARD.h / 2, ...centred }),
    ],
    transitions: {
      turn: {
        steps: [
          { target: 'face', for: 0.2, from: { scaleX: 0 }, to: { scaleX: 1 }, ease: 'backOut' },
          ...flash('light', 0.12),
          // Leaves the player time to read the card.
          { at: 1.1 },
        ],
      },
    },
  }),
  level_light: component(160, 160, {
    children: moonlight('light', 80, 80, 160),
    transitions: { land: { steps: flash('light', 0) } },
  }),
  TipMainCardComp: component(screen.w, screen.h, {
    children: [
      part('img_bg', cardBack(), { ...MIDDLE, ...centred, scale: 1.1, visible: false }),
      {
        kind: 'skeleton',
        name: 'loader_card',
        url: 'ui://gCard/level_card',
        ...CARD,
        ...MIDDLE,
        ...centred,
        visible: false,
      },
      number('txt_maincard', {
        ...MIDDLE,
        y: MIDDLE.y - 16,
        ...centred,
        w: 100,
        h: 90,
        high: 68,
        align: 'center',
        color: color.red,
        visible: false,
      }),
      {
        kind: 'skeleton',
        name: 'loader_light',
        url: 'ui://gCard/level_light',
        w: 160,
        h: 160,
        ...IN_BAR,
        ...centred,
        visible: false,
      },
    ],
  }),
}

// The animation before a hand of "eight hearts", a play method with eight wild cards.

const RANKS = ['A', '2', '3', '4', '5', '6', '7', '8', '9', '⑩', 'J', 'Q', 'K']
/**
 * These names are used both as pages of the controller `type` and as parts of the file names, so
 * they must match the files.
 */
const SUITS = ['diamonds', 'clubs', 'hearts', 'spades']
const WILD_INK = '#FFF3D8'
/**
 * Clubs and spades are left out because they keep the ink that the rank has by default.
 */
const INKS = { type: { diamonds: { color: color.red }, hearts: { color: WILD_INK } } }

/**
 * Puts four pictures on one spot, each bound to its own page, so that a change of `type` swaps the
 * suit. For suits other than hearts the last spread adds nothing.
 */
const suitOfCard = (x: number, y: number, size: number) =>
  SUITS.map((suit) =>
    picture(`kit/art/cards/suit-${suit}.svg`, {
      x,
      y,
      w: size,
      h: size,
      pages: { type: [suit] },
      ...(suit === 'hearts' && { color: WILD_INK }),
    }),
  )

/** One of the eight cards that turn into wild cards. On the page "hearts" it is wild, and red all over. */
const eightWildsCard = component(96, 128, {
  controllers: { type: SUITS, num: RANKS },
  children: [
    box({
      w: 96,
      h: 128,
      radius: radius.card,
      shadow: CARD_LINE,
      fill: 'linear-gradient(180deg,#FFFDF4,#F1E4C6)',
      on: onPages(
        { type: ['hearts'] },
        {
          style: {
            fill: 'linear-gradient(180deg,#F3C05C 5px,#D8402F 5px,#A3211A)',
            radius: radius.card,
            shadow: CARD_LINE,
          },
        },
      ),
    }),
    number('rank', {
      x: 8,
      y: 8,
      w: 44,
      h: 50,
      high: 38,
      color: color.ink,
      on: { ...INKS, num: Object.fromEntries(RANKS.map((rank) => [rank, { text: rank }])) },
    }),
    suitOfCard(58, 18, 26),
    suitOfCard(21, 64, 54),
  ],
})

const FAN = { w: 800, h: 300 }
/**
 * `off` is the distance from the middle of the fan, from -3.5 to 3.5. Card 0 gets x = 400 - 294 =
 * 106, y = 100 + 41.65 and a rotation of -16.1 degrees; card 7 mirrors it. Squaring `off` lowers
 * both ends alike, which makes the arch.
 */
const places = Array.from({ length: 8 }, (_, card) => ({ target: `comp_card_${card}`, card, off: card - 3.5 }))

const plaque = (words: string) =>
  component(280, 56, {
    children: [
      box({ ...look.toast, w: 280, h: 56 }),
      text('title', { text: words, w: 280, h: 56, size: 28, bold: true, align: 'center', color: color.ink }),
    ],
  })

/**
 * Each card starts at the fan's centre, since `dx` cancels its offset, and the last one arrives at
 * 0.14 + 0.28 = 0.42, before all of them narrow at 0.5. They open again from 0.62, so the change
 * to hearts has to fall between 0.6 and 0.62 to stay unseen. Everything has faded at 1.74. `n1`
 * stands in the same place as `n0`, starts hidden and has its own shorter `t0`, which ends at
 * 0.94.
 */
export const eightWilds = {
  EightWildsAniComp: component(FAN.w, FAN.h, {
    children: [
      moonlight('light', FAN.w / 2, 120, 620),
      places.map(({ target, off }) =>
        part(target, eightWildsCard, {
          x: FAN.w / 2 + off * 84,
          y: 100 + off * off * 3.4,
          rotation: off * 4.6,
          ...centred,
        }),
      ),
      part('label_tip', plaque(''), { x: FAN.w / 2, y: 226, ...centred }),
    ],
    transitions: {
      t0: {
        steps: [
          // At 0.6 seconds each card is edge-on, and code turns it into a heart.
          ...places.flatMap(({ target, card, off }): StepDef[] => [
            {
              target,
              at: card * 0.02,
              for: 0.28,
              from: { dx: -off * 84, alpha: 0 },
              to: { alpha: 1 },
              ease: 'quartOut',
            },
            { target, at: 0.5, for: 0.1, to: { scaleX: 0 }, ease: 'quadIn' },
            { target, at: 0.62, for: 0.16, from: { scaleX: 0 }, to: { scaleX: 1 }, ease: 'backOut' },
          ]),
          ...flash('light', 0.62),
          { target: 'label_tip', at: 0.1, for: 0.2, from: { alpha: 0, scale: 0.8 }, to: { alpha: 1 }, ease: 'backOut' },
          { at: 1.6, for: 0.14, to: { alpha: 0 } },
        ],
      },
    },
  }),
  EightWildsComp: component(screen.w, screen.h, {
    children: [
      part('n0', 'ui://gMain/EightWildsAniComp', { ...MIDDLE, y: 260, ...centred }),
      part(
        'n1',
        component(280, 240, {
          children: [
            moonlight('light', 140, 80, 400),
            offer('card-hearts', { x: 55, size: 170 }),
            part('words', plaque('红桃福卡生效'), { y: 180 }),
          ],
          transitions: {
            t0: {
              steps: [
                { for: 0.12, from: { alpha: 0, scale: 1.8 }, to: { alpha: 1, scale: 1 }, ease: 'quadIn' },
                ...flash('light', 0.12),
                { at: 0.8, for: 0.14, to: { alpha: 0 } },
              ],
            },
          },
        }),
        { ...MIDDLE, y: 260, ...centred, visible: false },
      ),
    ],
  }),
}
