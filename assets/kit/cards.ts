import type { BoxStyle, TextStyle } from '../../src/platform/engine/visual'
import type { ComponentDef, LettersDef, PageValues, PictureDef } from '../../src/platform/ui/package'
import { box, component, drawing, label, loader, part, picture, text } from './build'
import { color, numerals, radius } from './tokens'

/**
 * Playing cards. All cards have the same definition: code sets the rank and the suits, "loader_value",
 * "loader_flower_small" and "loader_flower_big", to some of the `cardPictures`, and chooses the controllers' pages.
 */

const RANKS = ['A', '2', '3', '4', '5', '6', '7', '8', '9', '10', 'J', 'Q', 'K'] as const

/**
 * A character of the numerals' font. Ranks and suits are text, because dozens of them are on the table, too many for
 * drawings.
 */
const sign = (text: string, ink: string, w: number, h: number, more: Partial<TextStyle> = {}): LettersDef => ({
  type: 'letters',
  text,
  style: { font: numerals, size: h / 0.75, color: ink, align: 'center', valign: 'middle', ...more },
  w,
  h,
})

/** The text for a rank. The ten is drawn as a single character, which shrinks in a narrow place. */
const rank = (text: string, ink: string) =>
  sign(text === '10' ? '⑩' : text, ink, 52, 64, { align: 'left', fit: 'shrink' })

const suit = (text: string, large: string, ink: string) => ({ ...sign(text, ink, 36, 36), large })

/**
 * The pictures by the names that the game gives them: r1 to r13 and b1 to b13 for red and black ranks, the
 * suits by their numbers, b14 and r15 for the jokers' names (with _01 written across) and 94, 95 for their pictures.
 */
export const cardPictures: Record<string, PictureDef | LettersDef> = {
  ...Object.fromEntries(
    RANKS.flatMap((text, i) => [
      [`r${i + 1}`, rank(text, color.red)],
      [`b${i + 1}`, rank(text, color.ink)],
    ]),
  ),
  16: suit('♦', '♢', color.red),
  32: suit('♣', '♧', color.ink),
  48: suit('♥', '♡', color.red),
  64: suit('♠', '♤', color.ink),
  b14: drawing('kit/art/cards/joker-black-upright.svg', 29, 64),
  b14_01: drawing('kit/art/cards/joker-black-across.svg', 62, 29),
  r15: drawing('kit/art/cards/joker-red-upright.svg', 29, 64),
  r15_01: drawing('kit/art/cards/joker-red-across.svg', 62, 29),
  94: drawing('kit/art/cards/joker-black.svg', 56, 56),
  95: drawing('kit/art/cards/joker-red.svg', 56, 56),
}

export interface CardFace {
  /** The addresses of the pictures for rank and suit, on cards that never change. */
  value?: string
  suit?: string
  /** Which of the `tags` the card shows, such as 5 for a straight; 0 for none. */
  tag?: number
}

const LINE = '0 0 0 1.5px #B9A57C'
const CHOSEN = '0 0 0 3px #B96A00'
const yes = ['1']
const no = ['0']
const onOff = ['0', '1']

const states = {
  cJoker: onOff,
  cWild: onOff,
  cMain: onOff,
  cSelected: onOff,
  /** "1" if the card is selected and wild. A child can't depend on two controllers at once, so this is a third one. */
  cSelectedWild: onOff,
  cAnim: ['0', '1', '2', '3'],
}

/** The background of a card's face, without rank and suit. */
function paper(x: number, y: number, w: number, h: number, shadow: string) {
  const at = { x, y, w, h, radius: radius.card }
  const wild = 'linear-gradient(180deg,#D8402F,#A3211A)'
  // Each card's glow is moved down by `down` and not cut off, so that the cards of a stack seem to glow as one.
  const glow = (down: number): BoxStyle => ({ radius: radius.card, shadow: `0 ${down}px 14px 3px rgba(255,190,60,.5)` })
  return [
    box({
      ...at,
      name: 'bg_state',
      pages: { cAnim: ['1', '2', '3'] },
      on: {
        cAnim: {
          1: { style: glow(-6) },
          2: { style: glow(4) },
          3: { style: glow(0) },
        },
      },
    }),
    box({
      ...at,
      name: 'bg',
      fill: 'linear-gradient(180deg,#FFFDF4,#FCF6E6 32%,#F1E4C6)',
      shadow: `${LINE},${shadow}`,
      on: { cWild: { 1: { style: { fill: wild, radius: radius.card, shadow: `${LINE},${shadow}` } } } },
    }),
    box({
      ...at,
      fill: 'linear-gradient(180deg,#FFE070,#FFC533)',
      shadow: CHOSEN,
      pages: { cSelected: yes },
    }),
    // The card face that the player wears. It lies below everything that tells him something about the card.
    loader('graph_frame', { x, y, w, h, fit: 'fill', touchable: false, visible: false }),
    // The golden edge of the level's cards. Wild cards have it too, because they are always of the level.
    ...(['cMain', 'cWild'] as const).map((controller) =>
      box({
        ...at,
        h: 5,
        radius: `${radius.card}px ${radius.card}px 0 0 / 5px 5px 0 0`,
        fill: 'linear-gradient(180deg,#E9A63A,#F7CE73)',
        pages: { [controller]: yes },
      }),
    ),
  ]
}

/** A wild card's print is light on its red face, and red on the golden one of a selected card. */
const selectedWild = { cSelectedWild: { 1: { color: color.red } } }
const wildPrint = { cWild: { 1: { color: '#FFF3D8' } }, ...selectedWild }

/**
 * The words for the type that a group of cards plays as, by the game's numbers. Singles, pairs and triples need no
 * words.
 */
const tags: Record<number, string> = {
  4: '三带二',
  5: '顺子',
  6: '连对',
  7: '钢板',
  8: '同花顺',
  10: '天王炸',
  ...Object.fromEntries(Array.from({ length: 13 }, (_, i) => [13 + i, `${4 + i}张炸弹`])),
  26: '贡牌',
}

const tagPages = Array.from({ length: 27 }, (_, i) => String(i))

/** The controller of the card's tag. The other children move when it changes, to make room for the tag. */
const TAG = 'label_cardtag.cCardTag'
const whenTagged = (values: PageValues) => ({
  [TAG]: Object.fromEntries(Object.keys(tags).map((page) => [page, values])),
})

const cardTag = (w: number, h: number, size: number): ComponentDef =>
  component(w, h, {
    controllers: { cCardTag: tagPages },
    children: [
      box({
        w,
        h,
        fill: 'linear-gradient(180deg,#D0402F,#A3211A)',
        radius: `0 0 ${radius.card}px ${radius.card}px`,
        pages: { cCardTag: Object.keys(tags) },
      }),
      text('title', {
        w,
        h,
        size,
        bold: true,
        align: 'center',
        color: '#FFF3D8',
        pages: { cCardTag: Object.keys(tags) },
        on: { cCardTag: Object.fromEntries(Object.entries(tags).map(([page, words]) => [page, { text: words }])) },
      }),
    ],
  })

/** A card of the hand, 100 × 140 pixels. Its face is 88 × 122 pixels and begins at x 6, y 8. */
export const handCard = ({ value, suit, tag = 0 }: CardFace = {}): ComponentDef =>
  component(100, 140, {
    controllers: states,
    opaque: true,
    pivot: [0.5, 0.5],
    children: [
      paper(6, 8, 88, 122, '0 -3px 6px rgba(0,0,0,.3)'),
      loader('loader_value', {
        url: value,
        fit: 'fill',
        x: 13,
        y: 15,
        w: 36,
        h: 37,
        on: { ...wildPrint, cJoker: { 1: { x: 15, y: 19, w: 62, h: 29 } } },
      }),
      loader('loader_flower_small', {
        url: suit,
        x: 55,
        y: 20,
        w: 26,
        h: 26,
        pages: { cJoker: no },
        on: wildPrint,
      }),
      loader('loader_flower_big', {
        url: suit,
        x: 23,
        y: 64,
        w: 58,
        h: 58,
        on: {
          cJoker: { 1: { x: 25, y: 66, w: 56, h: 56 } },
          cWild: { 1: { x: 35, y: 76, w: 46, h: 46, color: '#FFF3D8' } },
          ...selectedWild,
          ...whenTagged({ x: 39, y: 56, w: 42, h: 42 }),
        },
      }),
      label('百\n搭', {
        x: 14,
        y: 62,
        w: 18,
        h: 40,
        size: 17,
        bold: true,
        leading: -4,
        color: '#FFD98A',
        wrap: true,
        pages: { cWild: yes, [TAG]: tagPages.filter((page) => !(page in tags)) },
        on: selectedWild,
      }),
      part('label_cardtag', cardTag(88, 28, 18), { x: 6, y: 102, start: { cCardTag: String(tag) } }),
      box({ name: 'strip', x: 6, y: 8, w: 76, h: 44 }),
    ],
  })

/**
 * A played card. Its face is 100 × 128 pixels and begins at y 6. Under the next card only its left 40 pixels are
 * visible.
 */
export const playedCard = ({ value, suit, tag = 0 }: CardFace = {}): ComponentDef =>
  component(100, 140, {
    controllers: { ...states, cBack: onOff },
    children: [
      paper(0, 6, 100, 128, '-3px 0 8px rgba(0,0,0,.3)'),
      loader('loader_value', {
        url: value,
        fit: 'fill',
        x: 6,
        y: 16,
        // The part that is visible under the next card. The ten shrinks to this width.
        w: 37,
        h: 43,
        on: { ...wildPrint, cJoker: { 1: { x: 7, y: 18, w: 29, h: 64 } } },
      }),
      loader('loader_flower_small', {
        url: suit,
        x: 5,
        y: 67,
        w: 29,
        h: 29,
        pages: { cJoker: no },
        on: wildPrint,
      }),
      loader('loader_flower_big', {
        url: suit,
        x: 41,
        y: 73,
        w: 53,
        h: 53,
        on: { ...wildPrint, ...whenTagged({ x: 48, y: 55, w: 44, h: 44 }) },
      }),
      part('label_cardtag', cardTag(100, 32, 23), { x: 0, y: 102, start: { cCardTag: String(tag) } }),
      part('back', cardBack(), { y: 6, pages: { cBack: yes } }),
    ],
  })

/** The back of a playing card, in any size. */
export const cardBack = (w = 100, h = 128): ComponentDef =>
  component(w, h, {
    children: [
      box({ w, h, radius: radius.card, fill: '#F6E9CB', shadow: `${LINE},0 2px 6px rgba(0,0,0,.3)` }),
      picture('kit/art/cards/back.svg', { x: 6, y: 6, w: w - 12, h: h - 12, fit: 'fill' }),
    ],
  })
