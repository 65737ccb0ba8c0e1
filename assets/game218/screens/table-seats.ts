import type { ComponentDef, RelationDef } from '../../../src/platform/ui/package'
import {
  box,
  type Children,
  color,
  component,
  currencies,
  flat,
  group,
  icon,
  label,
  loader,
  look,
  moonPhase,
  number,
  part,
  picture,
  plusButton,
  radius,
  type TextOptions,
  text,
  type,
  vipMark,
} from '../../kit'
import { PLAYED_SCALE } from './cards'

type At = { x: number; y: number }

/** Where the parts of a seat lie, measured from the top left corner of the player's picture. */
interface Layout {
  size: number
  /** The player's name and his balance. */
  words: Children
  doubling: At
  count: At
  place: At & { relations?: RelationDef[] }
  /** The card that another player had to give this player before the hand, the tribute. */
  card: At
  owner: At & { relations?: RelationDef[] }
  muted: At
  /**
   * How many pixels the picture moves up when the player wears a frame. The frame is larger than the picture, and must
   * stay on the screen. If the value is negative, the picture moves down.
   */
  lift?: number
}

const after = (to: string) => [{ to, sides: ['left-right' as const] }]

/**
 * A player's coins, or his score in a private room. The number begins at `x`. Before it stands a coin, or the word for
 * the score.
 */
function purse({ x, y }: At, w: number, more: Pick<TextOptions, 'align' | 'relations'> = {}): Children {
  const relations: RelationDef[] = [{ to: 'txt_hb', sides: ['left-left'] }]
  const on = more.align ? undefined : { currency: { score: { x: x + 16 } } }
  return [
    text('txt_hb', { x, y, w, h: 26, hug: 0, on, ...more }),
    picture(currencies.bean, { x: x - 29, y: y + 1, w: 24, h: 24, pages: { currency: ['beans'] }, relations }),
    label('积分', { x: x - 49, y, h: 26, color: color.second, pages: { currency: ['score'] }, relations }),
  ]
}

const nickname = (place: At & { w: number; align?: 'center'; hug?: number }) =>
  text('txt_nickname', { h: 28, bold: true, fit: 'ellipsis', ...place })

const below: Children = [
  nickname({ x: -22, y: 88, w: 126, align: 'center' }),
  purse({ x: 20, y: 115 }, 74, { align: 'center' }),
]

/** A word on a dark strip at the foot of the player's picture. */
const foot = (name: string, word: string, size: number) =>
  part(
    name,
    component(size - 6, 26, {
      children: [
        box({ w: size - 6, h: 26, fill: 'rgba(12,16,18,.86)', radius: '0 0 13px 13px' }),
        label(word, { w: size - 6, h: 26, size: type.label, bold: true, align: 'center' }),
      ],
    }),
    { x: 3, y: size - 29, touchable: false },
  )

export const cardsLeft = ({ x, y }: At): Children => {
  const back = { w: 34, h: 44, radius: 7, line: `2px solid ${color.rice}`, group: 'group_cards_num' }
  const shadow = '0 0 0 2px #1A110F'
  return [
    group('group_cards_num'),
    box({ ...back, x: x - 5, y, fill: '#7C1A14', shadow }),
    box({ ...back, x, y, fill: 'linear-gradient(180deg,#B5301F,#861B14)', shadow }),
    number('txt_cards_num', {
      x: x + 4,
      y,
      w: 26,
      h: 44,
      high: 22,
      align: 'center',
      fit: 'shrink',
      group: 'group_cards_num',
    }),
  ]
}

const changeSeat = (size: number) =>
  part(
    'img_changeseat',
    component(size, size, {
      as: 'button',
      children: [
        box({
          w: size,
          h: size,
          radius: radius.button,
          fill: color.deepFelt,
          line: '2px dashed rgba(248,238,214,.45)',
        }),
        icon('swap', { x: size / 2 - 16, y: size / 2 - 26, size: 32 }),
        text('title', { text: '换座', y: size / 2 + 8, w: size, h: 24, size: type.label, align: 'center' }),
      ],
    }),
    { pages: { seat: ['empty'] } },
  )

function seat(
  { size, words, doubling, count, place, card, owner, muted, lift = 0 }: Layout,
  more?: Children,
): ComponentDef {
  const corner = Math.min(radius.button, Math.round(size * 0.3))
  const head = { w: size, h: size }
  const quiet = { touchable: false, visible: false }
  const portrait = flat([
    box({
      name: 'blink',
      ...head,
      ...quiet,
      radius: corner,
      shadow: `0 0 0 6px ${color.dot},0 0 22px 8px ${color.dot}`,
    }),
    box({
      name: 'loader_bg',
      ...head,
      touchable: false,
      radius: corner,
      fill: color.lacquer,
      shadow: '0 0 0 2px #1A110F,0 3px 8px rgba(0,0,0,.4)',
    }),
    loader('loader_head', { x: 2, y: 2, w: size - 4, h: size - 4, radius: corner - 2, fit: 'cover' }),
    box({
      name: 'loader_headframe',
      ...head,
      touchable: false,
      radius: corner,
      line: '3px solid #EFE0BC',
      pages: { frame: ['plain'] },
    }),
    part('head_frame', component(size, size), { touchable: false }),
    foot('img_delegate', '托管', size),
    foot('img_offline', '离线', size),
  ])
  const taken = flat([
    portrait.map((child) => ({ ...child, on: { frame: { worn: { y: (child.y ?? 0) - lift } } } })),
    words,
    icon('mute', { name: 'img_forbid', size: 24, ...muted }),
    vipMark('img_owner', '房主', owner),
    loader('loader_double', { w: 38, h: 28, ...doubling, ...quiet, pivot: [0.5, 0.5] }),
    cardsLeft(count),
    loader('loader_rank', { w: 94, h: 38, ...place, ...quiet, pivot: [0.5, 0.5] }),
    part('card_swap', 'ui://gCard/OutCardNodeComp', { scale: PLAYED_SCALE, ...card, ...quiet }),
    part('voice_comp', 'ui://gMain/VoiceComp', { x: size / 2 - 16, y: -10, ...quiet }),
    more,
  ])
  return component(size, size, {
    controllers: { currency: ['beans', 'score'], seat: ['taken', 'empty'], frame: ['plain', 'worn'] },
    children: [taken.map((child) => ({ ...child, pages: { ...child.pages, seat: ['taken'] } })), changeSeat(size)],
  })
}

/** The seat of a rival. Its marks lie on the side of his picture that faces the table. */
const rival = (inner: 'left' | 'right') =>
  seat({
    size: 82,
    words: below,
    doubling: { x: inner === 'left' ? -14 : 58, y: -10 },
    count: { x: inner === 'left' ? -12 : 62, y: 43 },
    place: { x: -6, y: 52 },
    card: { x: inner === 'left' ? -85 : 92, y: 148 },
    owner: { x: inner === 'left' ? 42 : -8, y: -12 },
    muted: { x: inner === 'left' ? 54 : 4, y: 4 },
  })

export const seats = {
  PlayerComp: rival('left'),
  LeftPlayerComp: rival('right'),
  TopPlayerComp: seat({
    size: 70,
    lift: -4,
    words: [nickname({ x: 84, y: 10, w: 128 }), purse({ x: 113, y: 38 }, 84)],
    doubling: { x: -16, y: 44 },
    count: { x: -46, y: 2 },
    place: { x: -108, y: 10 },
    card: { x: 214, y: -6 },
    owner: { x: -56, y: 50 },
    muted: { x: 42, y: 4 },
  }),
  MyPlayerComp: seat(
    {
      size: 48,
      lift: 9,
      words: [
        nickname({ x: 59, y: 10, w: 160, hug: 0 }),
        purse({ x: 263, y: 11 }, 100, { relations: after('txt_nickname') }),
      ],
      doubling: { x: 28, y: -18 },
      count: { x: 0, y: 0 },
      // When the player has finished, his place (first to fourth) is shown beside his coins and not above his picture,
      // because the partner's cards are shown there by then.
      place: { x: 431, y: 5, relations: after('txt_hb') },
      // The tribute's card lies to the left of the player's hand. Only the widest hand covers an edge of the card.
      card: { x: 1, y: -126 },
      owner: { x: 375, y: 11, relations: after('txt_hb') },
      muted: { x: 0, y: 0 },
    },
    plusButton('btn_addhb', { x: 375, y: 6, pages: { currency: ['beans'] }, relations: after('txt_hb') }),
  ),
}

const doubled = (words: string) =>
  component(38, 28, {
    children: [
      box({ ...look.vip, w: 38, h: 28, radius: 8, shadow: '0 0 0 2px #150F0D' }),
      label(words, { w: 38, h: 28, bold: true, align: 'center', color: '#FFE2A0' }),
    ],
  })

const finished = (words: string, phase: 1 | 2 | 3 | 4) =>
  component(94, 38, {
    children: [
      box({
        w: 94,
        h: 38,
        radius: radius.pill,
        fill: color.lacquer,
        line: `2px solid ${phase === 4 ? color.gold : 'rgba(248,238,214,.38)'}`,
        shadow: '0 0 0 2px #150F0D',
      }),
      moonPhase(phase, { x: 7, y: 6, w: 26 }),
      label(words, { x: 39, h: 38, bold: true, color: phase === 4 ? color.won : color.text }),
    ],
  })

export const seatMarks = {
  double_flag_0: component(38, 28),
  double_flag_1: doubled('x2'),
  double_flag_2: doubled('x4'),
  rank_1: finished('头游', 4),
  rank_2: finished('二游', 3),
  rank_3: finished('三游', 2),
  rank_4: finished('末游', 1),
}
