import type { ItemDef, PictureDef } from '../../../src/platform/ui/package'
import {
  box,
  button,
  type Children,
  closeButton,
  color,
  component,
  currencies,
  currencyPill,
  drawing,
  flat,
  heading,
  heads,
  headUrl,
  icon,
  list,
  look,
  markedUp,
  offer,
  offerUrl,
  part,
  picture,
  plate,
  screen,
  soundItems,
  spinner,
  stretched,
  text,
  tick,
  type,
  uiPackage,
  veil,
} from '../../kit'
import { headPieces } from '../dress-up'
import sounds from '../sounds.json'
import { itemPictures } from './items'

// Pictures by the names that the shops, the rewards and the players' profiles give them.

const coins = (name: 'coins-1' | 'coins-2' | 'coins-3' | 'coins-4' | 'coins-5') => drawing(offerUrl(name), 150, 110)
/**
 * One drawing serves several names here. These four must stay plain drawings, not components,
 * because `pill` reads their `src`.
 */
const bean = drawing(currencies.bean, 64, 64)
const z = drawing(currencies.z, 64, 64)
const egg = drawing(offerUrl('egg'), 64, 64)
const ticket = drawing(offerUrl('ticket'), 64, 64)

/** A heap of premium coins. The numbers say how many coins each row has, from the lowest row up. */
const heap = (...rows: number[]) =>
  component(150, 110, {
    children: rows
      .flatMap((count, row) =>
        Array.from({ length: count }, (_, i) =>
          picture(currencies.z, { x: 49 + (i - (count - 1) / 2) * 33, y: 56 - row * 27, w: 52, h: 52 }),
        ),
      )
      .reverse(),
  })
/**
 * Place in this list gives the name: the first is `zb_01`, the last `zb_08`. `heap` has room for
 * four coins in a row and three rows: a fifth coin would start at x = -17 and a fourth row at y =
 * -25. It reverses the coins so that lower rows are drawn over higher ones.
 */
const heaps = [[1], [2], [2, 1], [3, 1], [3, 2], [3, 2, 1], [4, 2, 1], [4, 3, 2]]

/**
 * The pictures of items are looked up by ids of at least three digits, but named by the plain id:
 * `item_34` takes its picture from `034`. An id that `itemPictures` lacks would pass the type
 * check and leave an undefined entry.
 */
const pictures: Record<string, ItemDef> = {
  ...Object.fromEntries(heaps.map((rows, i) => [`zb_0${i + 1}`, heap(...rows)])),
  img_hpbean: bean,
  img_zb: z,
  img_wealth: egg,
  img_ticket: ticket,
  reward_hb: coins('coins-3'),
  reward_zb: z,
  reward_wealth: egg,
  reward_ticket: ticket,
  happybeans_01: coins('coins-1'),
  happybeans_02: coins('coins-2'),
  happybeans_03: coins('coins-3'),
  happybeans_04: coins('coins-4'),
  happybeans_05: coins('coins-5'),
  happybeans_06: component(150, 110, {
    children: [
      picture(offerUrl('chest'), { x: 18, y: -7, w: 114, h: 114 }),
      picture(offerUrl('coins-1'), { x: -38, y: 10, w: 136, h: 100 }),
      picture(offerUrl('coins-1'), { x: 52, y: 10, w: 136, h: 100 }),
    ],
  }),
  ...Object.fromEntries(
    ['34', '2003', '2230', '21804091'].map((id): [string, PictureDef] => [
      `item_${id}`,
      itemPictures[id.padStart(3, '0')]!,
    ]),
  ),
}

/**
 * The number in a name is the head's place in `heads`, so a new order there would give players
 * other faces.
 */
const faces = Object.fromEntries(heads.map((head, i) => [`${i + 1}-1`, drawing(headUrl(head), 96, 96)]))

// Alert, waiting window and marquee.

const following = (children: Children, ...sides: ('width' | 'height')[]) =>
  flat(children).map((child) => ({ ...child, relations: [{ sides }] }))

/**
 * `c_state` chooses the buttons: none on 0, only the agreeing one on 1, both on 2. Alone, that
 * button moves to x = 200, where its middle is 200 + 110 = 310, half of the width. The message
 * shrinks to make room: with buttons it ends at 96 + 152 = 248, above their 260, and with the tick
 * box at 96 + 84 = 180, above its 186.
 */
const alert = component(620, 372, {
  controllers: { c_state: ['0', '1', '2'], c_disturb: ['0', '1'] },
  children: [
    part(
      'bg',
      component(620, 372, {
        opaque: true,
        children: [
          following(plate({ w: 620, h: 372 }), 'width', 'height'),
          following(heading('提示', { w: 620 }), 'width'),
          { ...closeButton('btn_close', { x: 582, y: -14 }), relations: [{ sides: ['right-right'] }] },
        ],
      }),
      { relations: stretched },
    ),
    part(
      'comp_title',
      component(540, 244, {
        controllers: { cCenter: ['0', '1'] },
        children: [
          list('list_title', {
            w: 540,
            h: 244,
            relations: stretched,
            pages: { cCenter: ['0'] },
            scroll: 'vertical',
            valign: 'middle',
            select: 'none',
            item: component(540, 34, {
              children: text('title', {
                ...markedUp,
                w: 540,
                size: type.value,
                leading: 6,
                wrap: true,
                relations: [{ sides: ['width'] }],
              }),
            }),
            items: [{ name: 'page' }],
          }),
          text('title_center', {
            ...markedUp,
            w: 540,
            h: 244,
            size: 26,
            leading: 6,
            align: 'center',
            wrap: true,
            byClause: true,
            relations: stretched,
            pages: { cCenter: ['1'] },
          }),
          icon('down', {
            name: 'img_more',
            x: 256,
            y: 224,
            size: 28,
            color: color.second,
            relations: [{ sides: ['center-center', 'bottom-bottom'] }],
          }),
        ],
      }),
      {
        x: 40,
        y: 96,
        relations: stretched,
        on: { c_state: { 1: { h: 152 }, 2: { h: 152 } }, c_disturb: { 1: { h: 84 } } },
      },
    ),
    part('comp_remember', component(126, 34, { children: tick('btn_remember', '不再提示') }), {
      x: 247,
      y: 186,
      relations: [{ sides: ['center-center', 'bottom-bottom'] }],
      pages: { c_disturb: ['1'] },
    }),
    button('btn_refuse', '取消', {
      kind: 'quiet',
      x: 76,
      y: 260,
      w: 220,
      h: 68,
      relations: [{ sides: ['center-center', 'bottom-bottom'] }],
      pages: { c_state: ['2'] },
    }),
    button('btn_agree', '确定', {
      x: 324,
      y: 260,
      w: 220,
      h: 68,
      relations: [{ sides: ['center-center', 'bottom-bottom'] }],
      pages: { c_state: ['1', '2'] },
      on: { c_state: { 1: { x: 200 } } },
    }),
  ],
})

/**
 * The upper left corner of the waiting window. The pieces inside count from it. The wordless box
 * starts 50 further right, which leaves the spinner 35 from both its left and its top edge.
 */
const panel = { x: (screen.w - 330) / 2, y: 214 }
const inTheMiddle = [{ sides: ['center-center' as const, 'middle-middle' as const] }]

/**
 * Page 1 of `c_cancel` adds the cancel button, which ends 341 below the window's top, so the
 * window grows from 290 to 372. Its relation ties the top edge, not the middle, to the middle of
 * the screen, so that it grows downwards only and the spinner keeps its place in it.
 */
const waiting = component(screen.w, screen.h, {
  opaque: true,
  controllers: { c_cancel: ['0', '1', 'wordless'] },
  children: [
    veil(),
    box({
      ...look.window,
      ...panel,
      w: 330,
      h: 290,
      relations: [{ sides: ['center-center', 'top-middle'] }],
      pages: { c_cancel: ['0', '1'] },
      on: { c_cancel: { 1: { h: 372 } } },
    }),
    box({
      ...look.window,
      x: panel.x + 50,
      y: panel.y,
      w: 230,
      h: 230,
      relations: inTheMiddle,
      pages: { c_cancel: ['wordless'] },
    }),
    part('spinner', spinner, { x: panel.x + 85, y: panel.y + 35, relations: inTheMiddle }),
    text('txt_tip', {
      x: panel.x + 16,
      y: panel.y + 216,
      w: 298,
      h: 46,
      size: 26,
      bold: true,
      align: 'center',
      fit: 'shrink',
      relations: inTheMiddle,
    }),
    button('btn_cancle', '取消', {
      kind: 'quiet',
      x: panel.x + 75,
      y: panel.y + 281,
      w: 180,
      h: 60,
      size: 24,
      relations: inTheMiddle,
      pages: { c_cancel: ['1'] },
    }),
  ],
})

const trumpet = component(560, 44, {
  children: [
    box({ ...look.pill, w: 560, h: 44, relations: [{ sides: ['width'] }] }),
    offer('megaphone', { x: 12, y: 6, size: 32 }),
    // The texts move through the list by themselves. The list cuts off what is beyond its edges.
    list('content_list', {
      x: 54,
      w: 484,
      h: 44,
      touchable: false,
      scroll: 'horizontal',
      item: 'ui://common/TrumpetContentComp',
      relations: [{ sides: ['width'] }],
    }),
  ],
})

// The bar with the player's balances.

const pills = { happybean: bean, zb: z, wealth: egg, ticket }

/**
 * Takes only the address of the picture from the drawing. The balance is the text named `title`,
 * which shows 0 until it is set.
 */
const pill = ({ src }: PictureDef) =>
  component(196, 44, {
    as: 'button',
    children: currencyPill({ icon: src }, { x: 0, y: 0, value: 'title', text: '0', plus: 'add_btn' }),
  })

/**
 * The keys of `pills` give the order of the balances and the address of each one. At this width
 * two fit: 2 * 196 + 30 = 422. The list stretches with the bar, so a wider bar has room for more.
 */
const currencyBar = component(424, 44, {
  children: list('resources_list', {
    w: 424,
    h: 44,
    layout: 'row',
    gap: 30,
    align: 'center',
    select: 'none',
    relations: stretched,
    items: Object.keys(pills).map((name) => ({ name, src: `ui://common/pill_${name}` })),
  }),
})

/**
 * The prefix `pill_` must match the one in `currencyBar`, or its list finds no items.
 */
export default uiPackage(
  'common',
  {
    ...pictures,
    ...faces,
    ...headPieces,
    ...soundItems(sounds),
    AlertComp: alert,
    WaitingComp: waiting,
    WaitingSubComp: component(96, 96, { children: part('spinner', spinner, { scale: 0.6 }) }),
    ...Object.fromEntries(Object.entries(pills).map(([name, icon]) => [`pill_${name}`, pill(icon)])),
    HallCurrencyComp: currencyBar,
    TrumpetComp: trumpet,
    TrumpetContentComp: component(200, 44, {
      children: text('content', { y: 8, size: type.body, color: color.text, markup: true }),
    }),
  },
  // The first head can also be addressed as "ui://qso7veuk/ea235y", the package's and the picture's short ids.
  { id: 'qso7veuk', ids: { ea235y: '1-1' } },
)
