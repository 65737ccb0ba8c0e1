/*
 * Builds the bars that frame the hall: the top bar, the left column, the bottom row and a small
 * activity list. They mostly consist of named slots and empty lists, and refer to entries in other
 * packages by address. The hall in turn finds the bars by their names in the exported table, so
 * those names must match its addresses.
 */
import {
  avatar,
  box,
  color,
  component,
  dot,
  group,
  list,
  loader,
  look,
  motion,
  part,
  screen,
  text,
  type,
} from '../../kit'

const LEFT_ENTRY = 'ui://activities/HallLeftEntryComp'

/**
 * The frame is an empty component of the same size, laid over the picture as a slot. It ignores
 * touches, so a press there still reaches the button.
 */
const head = component(70, 70, {
  as: 'button',
  button: { label: '个人信息' },
  children: [avatar('loader_head', {}), part('head_frame', component(70, 70), { touchable: false })],
})

const player = { group: 'player' }
/**
 * Ties a child's left edge to the right edge of the name, so that the badge and the red dot move
 * with it. At the full width the name ends at 110 + 240 = 350, and the badge starts 6 further on.
 * Without "as const" the sides would widen to plain strings.
 */
const behindName = [{ to: 'txt_name', sides: ['left-right' as const] }]

/**
 * The hall's top bar. The component is as large as the screen, because it also holds the marquee, which runs near the
 * lower edge.
 */
export const HallTopComp = component(screen.w, screen.h, {
  controllers: { message: ['0', '1'] },
  children: [
    group('player'),
    part('label_mask_head', head, { x: 25, y: 17, ...player }),
    text('txt_name', {
      text: '玩家',
      x: 110,
      y: 22,
      w: 240,
      h: 32,
      hug: 0,
      size: type.value,
      bold: true,
      fit: 'ellipsis',
      ...player,
    }),
    text('txt_uid', { x: 110, y: 56, w: 240, h: 26, size: 18, color: color.second, ...player }),
    part('loader_vip', 'ui://aristocrat/AristocratBtn', { x: 356, y: 12, relations: behindName, ...player }),
    dot('img_redTips', { x: 390, y: 14, w: 12, h: 12, visible: false, relations: behindName, ...player }),
    part('comp_resource', 'ui://common/HallCurrencyComp', { x: 470, y: 30, relations: [{ sides: ['center-center'] }] }),
    list('list', {
      x: 910,
      y: 8,
      w: 440,
      h: 84,
      layout: 'row',
      align: 'right',
      select: 'none',
      item: LEFT_ENTRY,
      relations: [{ sides: ['right-right'] }],
    }),
    part('trumpet_comp', 'ui://common/TrumpetComp', {
      x: 402,
      y: 626,
      touchable: false,
      pages: { message: ['1'] },
      relations: [{ sides: ['center-center', 'middle-middle'] }],
    }),
  ],
})

/**
 * One size serves the list, its items and both kinds of picture inside them, so a page of the list
 * shows exactly one banner. The banner ends at 10 + 98 = 108, which leaves 10 before the list
 * below.
 */
const BANNER = { w: 176, h: 98 }

/** The hall's left column. Its class sets the height, so that everything in it has room. */
export const HallLeftComp = component(196, 386, {
  children: [
    box({ ...look.panel, w: 196, h: 386, relations: [{ sides: ['height'] }] }),
    list('listBanner', {
      x: 10,
      y: 10,
      ...BANNER,
      layout: 'paged',
      select: 'none',
      item: component(BANNER.w, BANNER.h, {
        as: 'button',
        children: [loader('icon', BANNER), { kind: 'skeleton', name: 'loader_spine', ...BANNER }],
      }),
    }),
    list('list', { x: 10, y: 118, w: 176, h: 260, layout: 'wrap', gap: [0, 4], select: 'none', item: LEFT_ENTRY }),
  ],
})

/**
 * The press shrinks the picture inside, not the button, so the area that takes the touch stays 92
 * by 76. The pivot in the middle keeps the picture centred while it shrinks.
 */
const shop = component(92, 76, {
  as: 'button',
  button: { label: '商店' },
  controllers: { button: ['up', 'down'] },
  children: loader('face', {
    url: 'ui://activities/shop_btn',
    w: 92,
    h: 76,
    pivot: [0.5, 0.5],
    on: { button: { down: { scale: 0.92 } } },
    glide: motion.press,
  }),
})

/**
 * The list starts where the shop button ends, and 92 + 828 fills the width of 920. A change to the
 * shop's width has to be repeated here.
 */
const HallBottomComp = component(920, 76, {
  controllers: { cState: ['0', '1'] },
  children: [
    part('btn_shop', shop),
    list('listview', {
      x: 92,
      w: 828,
      h: 76,
      layout: 'row',
      select: 'none',
      item: 'ui://activities/HallBottomEntryComp',
    }),
  ],
})

const HallActivityListComp = component(88, 84, {
  children: list('listView', { w: 88, h: 84, layout: 'row', gap: 8, select: 'none', item: LEFT_ENTRY }),
})

export const bars = { HallTopComp, HallLeftComp, HallBottomComp, HallActivityListComp }
