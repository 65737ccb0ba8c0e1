/*
 * Builds the windows with a player's data: a card with name, figures and a grid of items, in a
 * short form for the player himself and a taller one for others. A full-screen component holds one
 * card for each view and shows the one that the controller `pos` selects. The sizes of cells, grid
 * and card depend on each other, so a change to one has to be carried through.
 */
import type { RelationSide } from '../../../src/platform/ui/package'
import {
  avatar,
  beside,
  box,
  color,
  component,
  currencies,
  label,
  list,
  loader,
  look,
  offer,
  onPages,
  part,
  picture,
  plate,
  radius,
  screen,
  text,
  tick,
  type,
} from '../../kit'
import { pinned } from './table'

const WIDTH = 586
const INNER = 534
const GAP = 6
const TOP = 130

/**
 * An item that the player can use, or a prop that he can throw at another player. `hasCharm` adds a line for the charm
 * points that the prop gives or takes.
 */
function cell(w: number, hasCharm: boolean) {
  // The grids count on these heights: the own list of 112 fits one row, and the other list of 282
  // fits two rows with a gap, 2 * 138 + 6.
  const h = hasCharm ? 138 : 112
  const line = { x: 3, w: w - 6, h: 28, align: 'center' } as const
  // Repeated in the pressed style, so that pressing changes only the fill.
  const ground = { ...look.tile, radius: radius.tab }
  // The price line is placed from the bottom, `h - 33`, so it fits both heights. The charm text
  // exists in the short cell too, only hidden. The coin belongs to the page `price`; on `held` and
  // `time` the text moves to the middle instead.
  return component(w, h, {
    as: 'button',
    controllers: { button: ['up', 'down'], state: ['price', 'held', 'time'], charm: ['gain', 'loss'] },
    children: [
      box({ ...ground, w, h, on: { button: { down: { style: { ...ground, fill: 'rgba(0,0,0,.3)' } } } } }),
      loader('icon', { x: w / 2 - 24, y: hasCharm ? 5 : 8, w: 48, h: 48, touchable: false }),
      text('txt_item_name', { ...line, y: hasCharm ? 52 : 56 }),
      text('txt_charm', {
        ...line,
        y: 78,
        color: color.won,
        visible: hasCharm,
        on: { charm: { loss: { color: '#FF9C8A' } } },
      }),
      text('txt_item_price', {
        ...line,
        x: 25,
        y: h - 33,
        w: w - 28,
        hug: 0,
        color: color.second,
        on: onPages({ state: ['held', 'time'] }, { x: w / 2, color: color.text }),
      }),
      picture(currencies.bean, {
        x: 2,
        y: h - 29,
        w: 20,
        h: 20,
        pages: { state: ['price'] },
        ...beside('txt_item_price'),
      }),
    ],
  })
}

/**
 * Each entry holds the text's name, its label, the label's x and the width of the value, which
 * begins 39 pixels after the label. The first value spans 157 to 211, just short of the next label
 * at 216.
 */
const FIGURES = [
  ['txt_charm', '魅力', 118, 54],
  ['txt_score', '积分', 216, 62],
  ['txt_win_rate', '胜率', 324, 80],
  ['txt_win_round', '胜局', 452, 66],
] as const

/**
 * Keeps the badges behind the name as its width changes.
 */
const afterName = { relations: [{ to: 'txt_nick', sides: ['left-right' as const] }], touchable: false }

/**
 * The cell width makes each row fill the grid exactly. With 4 across it is 540 / 4 - 6 = 129, and
 * 4 * 129 + 3 * 6 = 534; with 5 across it is 102.
 */
function card(isOwn: boolean) {
  const h = isOwn ? 270 : 488
  const [across, listHeight] = isOwn ? [4, 112] : [5, 282]
  return component(WIDTH, h, {
    children: [
      plate({ w: WIDTH, h }),
      avatar('head_loader', { x: 26, y: 26, size: 76 }),
      text('txt_nick', { x: 118, y: 26, w: 200, h: 36, hug: 0, size: type.value, bold: true, fit: 'ellipsis' }),
      part('aristocrat_btn', component(44, 44), { x: 328, y: 24, scale: 0.9, ...afterName }),
      part('honorary_comp', component(160, 64), { x: 374, y: 20, scale: 0.75, ...afterName }),
      isOwn && offer('card-score', { name: 'double_socre_img', x: 518, y: 24, size: 42 }),
      FIGURES.map(([name, words, x, w]) => [
        label(words, { x, y: 70, h: 28, size: type.label, color: color.second }),
        text(name, { x: x + 39, y: 70, w, h: 28 }),
      ]),
      box({ ...look.row, x: 26, y: 118, w: INNER, h: 1 }),
      list('list', {
        x: 26,
        y: TOP,
        w: INNER,
        h: listHeight,
        layout: 'wrap',
        gap: GAP,
        select: 'none',
        item: cell((INNER + GAP) / across - GAP, !isOwn),
      }),
      !isOwn && [
        tick('btn_check_10', '连扔10个', { x: 30, y: 428 }),
        tick('btn_silence', '屏蔽发言', { x: 422, y: 428 }),
      ],
    ],
  })
}

/** By view, the place of the window with a player's data, beside his seat. */
const PLACES: { x: number; y: number; keeps: RelationSide }[] = [
  { x: 16, y: 426, keeps: 'bottom-bottom' },
  { x: 578, y: 116, keeps: 'right-right' },
  { x: 389, y: 104, keeps: 'center-center' },
  { x: 200, y: 116, keeps: 'left-left' },
]

/**
 * The index in `PLACES` is both the page of `pos` and the end of the child's name. View 0 gets the
 * player's own card, which ends at 426 + 270 = 696, above his seat at 717.
 */
export const userInfo = {
  MyUserInfoDetailComp: card(true),
  OtherUserInfoDetailComp: card(false),
  UserInfoComp: component(screen.w, screen.h, {
    opaque: true,
    controllers: { pos: PLACES.map((_, view) => String(view)) },
    children: PLACES.map(({ x, y, keeps }, view) =>
      part(`userinfo_comp_${view}`, `ui://gMain/${view === 0 ? 'My' : 'Other'}UserInfoDetailComp`, {
        x,
        y,
        pages: { pos: [String(view)] },
        relations: pinned(keeps),
      }),
    ),
    transitions: { show: { steps: [{ for: 0.1, from: { alpha: 0 }, to: { alpha: 1 } }] } },
  }),
}
