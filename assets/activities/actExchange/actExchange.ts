/*
 * Builds a window for exchanging coins and tickets for prizes. The controller `ctrl_type` switches
 * between the shelf of prizes and the records of past exchanges, both in the area to the right of
 * the tabs. The purses on the left are components of this package, which a list loads by their
 * addresses. Prizes and records are list items, so their layouts are described once.
 */
import {
  box,
  button,
  cardFace,
  color,
  component,
  currencyPill,
  dot,
  empty,
  iconButton,
  label,
  list,
  loader,
  look,
  nightDialog,
  offerUrl,
  part,
  placed,
  row,
  side,
  tabList,
  text,
  type,
  uiPackage,
} from '../../kit'

const { x: left, w: width } = side.content
const felt = cardFace('felt')

/**
 * The icon of the price button is named `loader_price`, so that the ticket shown here can be
 * replaced for each prize. The red dot is hidden until it is switched on.
 */
const prize = component(277, 236, {
  children: [
    felt.ground({ w: 277, h: 236, corner: 16 }),
    loader('loader_icon', { x: 64, y: 16, w: 150, h: 106 }),
    text('title', { x: 12, y: 126, w: 253, h: 34, size: 22, bold: true, align: 'center' }),
    button('btn', '', {
      kind: 'price',
      icon: offerUrl('ticket'),
      names: { icon: 'loader_price' },
      x: 14,
      y: 170,
      w: 249,
      h: 52,
      size: type.value,
    }),
    dot('redtip', { x: 250, y: 9, w: 18, h: 18, visible: false }),
  ],
})

/**
 * The last column is measured from the right edge and ends 8 pixels before it, while the first two
 * have fixed places. A narrower row would make the time run into the result, because the time ends
 * at 552.
 */
const record = row(width, {
  children: [
    text('txt_name', { x: 8, w: 320, h: 72, size: 22, bold: true }),
    text('txt_time', { x: 336, w: 216, h: 72, align: 'center', color: color.second }),
    text('txt_examine', { x: width - 208, w: 200, h: 72, size: 22, bold: true, align: 'right' }),
  ],
})

/**
 * The list is virtual, so its rows are reused while scrolling and must be filled completely each
 * time. The hint is a small balloon beside the help button. Its pointer is a square turned by 45
 * degrees, drawn before the balloon so that only its left corner sticks out. It is centred on the
 * button: 26 + 24 = 50 = 24 + 52 / 2.
 */
const records = component(width, 604, {
  controllers: { tip: ['0', '1'] },
  children: [
    list('record_list', { y: 98, w: width, h: 503, item: record, virtual: true, select: 'none' }),
    empty('', { x: 0, y: 98, w: width, h: 480, visible: false }),
    iconButton('btn_record_help', 'rule', {
      x: -8,
      y: 24,
      size: 52,
      kind: 'bare',
      button: { mode: 'check', label: '说明' },
    }),
    placed({ x: 54, y: 26, pages: { tip: ['1'] } }, [
      box({ fill: look.toast.fill, x: -6, y: 16, w: 16, h: 16, radius: 2, rotation: 45, pivot: [0.5, 0.5] }),
      box({ ...look.toast, radius: 18, w: 224, h: 48 }),
      label('最近50天的兑换记录', { w: 224, h: 48, align: 'center', color: color.ink }),
    ]),
  ],
})

/**
 * The amount is named `title`, so it can be set like the title of a list item. `plus` is the name
 * of the button for getting more, which only `Coins` asks for.
 */
const purse = (currency: Parameters<typeof currencyPill>[0], plus?: string) =>
  component(200, 44, { opaque: true, children: currencyPill(currency, { x: 4, y: 0, value: 'title', plus }) })

/**
 * The list of purses is exactly as high as its two items and the gap: 44 + 8 + 44 = 96. The
 * message for an empty shelf depends on two controllers, so it doesn't appear over the records
 * when `prizes` is `none`.
 */
const Main = nightDialog(640, {
  title: '兑豪礼',
  hills: 320,
  controllers: { ctrl_type: ['0', '1'], prizes: ['some', 'none'] },
  children: [
    tabList('list_switch', { x: 34, y: 34, w: 212, rows: 2, items: [{ title: '兑换' }, { title: '记录' }] }),
    list('wealth_list', {
      x: 38,
      y: 452,
      w: 200,
      h: 96,
      gap: 8,
      select: 'none',
      items: [{ src: 'ui://actExchange/Coins' }, { src: 'ui://actExchange/Tickets' }],
    }),
    button('btn_ticket', '赚奖券', { kind: 'second', small: true, x: 39, y: 556, w: 202 }),
    list('award_list', {
      x: left,
      y: 100,
      w: width,
      h: 508,
      layout: 'wrap',
      gap: 12,
      scroll: 'vertical',
      select: 'none',
      item: prize,
      pages: { ctrl_type: ['0'] },
    }),
    empty('暂无可兑换的奖品', { ...side.content, of: 'items', h: 480, pages: { ctrl_type: ['0'], prizes: ['none'] } }),
    part('record_comp', records, { x: left, pages: { ctrl_type: ['1'] } }),
  ],
})

/**
 * `Coins` and `Tickets` must keep these names, because `wealth_list` in `Main` refers to them by
 * address.
 */
export default uiPackage('actExchange', {
  Main,
  Coins: purse('bean', 'btn'),
  Tickets: purse({ icon: offerUrl('ticket') }),
})
