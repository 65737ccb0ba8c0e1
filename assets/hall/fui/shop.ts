import type { RelationDef } from '../../../src/platform/ui/package'
import {
  box,
  button,
  cardFace,
  color,
  component,
  currencies,
  dialog,
  drawing,
  goodsCard,
  haze,
  icon,
  iconButton,
  iconText,
  label,
  list,
  loader,
  look,
  number,
  offerUrl,
  type Place,
  part,
  placed,
  radius,
  screen,
  screenHead,
  stretched,
  tabList,
  text,
  uiPackage,
  vipMark,
} from '../../kit'
import { shopScenePreview } from '../dress-up'

/**
 * Puts all the sides into one relation: pinned('center-center', 'bottom-bottom') is a single entry
 * with two sides.
 */
const pinned = (...sides: RelationDef['sides']): RelationDef[] => [{ sides }]

/**
 * The page on which a card is ivory. goodsCard and cardFace both get it, so the card and the texts
 * added to it change colour together.
 */
const face = { c_face: ['ivory'] }
/**
 * This card isn't published itself. listItem takes its controllers and children, and replaces the
 * child "note" with two texts of its own.
 */
const card = goodsCard({
  face,
  names: { icon: 'loader_item', title: 'txt_name', ribbon: 'txt_extra' },
  controllers: { c_face: ['felt', 'ivory'], aristocrat_extra: ['0', '1'] },
})
const ink = cardFace(face)
/**
 * Both texts start from this place. On page "0" of aristocrat_extra the VIP text fills it and the
 * limit moves to the upper right, x 132 and y 8. On page "1" the VIP text is gone and the limit
 * takes the place. Without the move the two would overlap.
 */
const note = { x: 12, y: 165, w: 228, h: 26, align: 'center', vars: true } as const

/** A card with the room around it, where its ribbon and its shadow lie. Code makes it as wide as its column. */
const listItem = component(283, 292, {
  controllers: card.controllers,
  children: placed({ x: 8, y: 8 }, [
    card.children
      .filter(({ name }) => name !== 'note')
      // The ribbon is as wide as its words.
      .map((child) => (child.name === 'txt_extra' ? child : placed({ relations: pinned('width') }, child))),
    text('txt_aristocrat_extra', {
      text: 'VIP{level=1}加送{extra=0}%',
      ...note,
      ...ink.note,
      relations: pinned('width'),
      pages: { aristocrat_extra: ['0'] },
    }),
    text('txt_limit', {
      text: '剩余{count=0}/{limit=0}次',
      ...note,
      ...ink.second,
      relations: pinned('width'),
      on: { ...ink.second.on, aristocrat_extra: { 0: { x: 132, y: 8, w: 112 } } },
    }),
  ]),
})

/**
 * Both callers pass a width of 1132, which holds exactly four columns of 283. The height of 584
 * over the table is exactly two rows of 292. `place` is spread last, so it can override the
 * settings above it.
 */
const cards = (place: Place) =>
  list('listview_content', {
    item: 'ui://shop/ShopListItem',
    layout: 'wrap',
    scroll: 'vertical',
    select: 'none',
    ...place,
  })

/**
 * Each call makes a new part, because the screen ties it to a controller page and to the bottom
 * edge while the window just sets it at the top left.
 */
const privileges = (place: Place) =>
  part(
    'aristocrat_tip_comp',
    component(172, 44, {
      as: 'button',
      children: [
        vipMark('mark', 'VIP', { x: 6, y: 9 }),
        text('title', { text: '贵族特权', x: 60, w: 86, h: 44, bold: true }),
        icon('next', { x: 146, y: 12, size: 20 }),
      ],
    }),
    place,
  )

/**
 * The gold disc and its number share the panel's middle: 62 + 32 and 72 + 22 are both 94, half of
 * 188.
 */
const nextLevel = component(188, 206, {
  opaque: true,
  children: [
    box({ ...look.window, radius: radius.button, w: 188, h: 206 }),
    box({
      x: 62,
      y: 28,
      w: 64,
      h: 64,
      radius: radius.pill,
      fill: `linear-gradient(180deg,${color.lightGold},${color.darkGold})`,
      shadow: `inset 0 0 0 5px rgba(255,233,174,.5),inset 0 0 0 7px rgba(133,73,15,.4),0 3px ${color.goldLip}`,
    }),
    number('next_level', { x: 72, y: 28, w: 44, h: 64, high: 28, align: 'center', color: color.goldInk }),
    text('next_money', { x: 12, y: 106, w: 164, h: 32, size: 22, bold: true, align: 'center', color: color.won }),
    text('title', { x: 16, y: 150, w: 130, h: 30, align: 'center' }),
    icon('next', { x: 149, y: 154, size: 22 }),
  ],
})

/**
 * On the page "privileges" the list shrinks from 660 to 592 high, so it ends at 108 + 592 = 700
 * and leaves the button at 702 uncovered. The heading and the balances belong to no page of
 * cPreview and come after the preview, so they stay on top of it.
 */
const main = component(screen.w, screen.h, {
  opaque: true,
  controllers: { cPreview: ['0', '1'], c_tip: ['none', 'privileges', 'next_level'] },
  children: [
    haze(),
    placed({ pages: { cPreview: ['0'] } }, [
      tabList('listview_category', { x: 20, y: 116, w: 188, rows: 3 }),
      cards({ x: 232, y: 108, w: 1132, h: 660, relations: stretched, on: { c_tip: { privileges: { h: 592 } } } }),
      privileges({
        x: 704,
        y: 702,
        pages: { c_tip: ['privileges'] },
        relations: pinned('center-center', 'bottom-bottom'),
      }),
      part('aristocrat_comp', 'ui://shop/AristocratComp', { x: 20, y: 472, pages: { c_tip: ['next_level'] } }),
    ]),
    part('comp_scenepreview', 'ui://shop/ScenePreviewComp', { pages: { cPreview: ['1'] }, relations: stretched }),
    screenHead('商店'),
    // A dark background for the balances. In the preview of a table scene, the edge of the table runs behind them.
    box({
      x: 908,
      y: 22,
      w: 444,
      h: 60,
      radius: radius.pill,
      fill: color.night,
      pages: { cPreview: ['1'] },
      relations: pinned('right-right'),
    }),
    part('comp_topinfo', 'ui://common/HallCurrencyComp', { x: 918, y: 30, relations: pinned('right-right') }),
  ],
})

/** The shop as a window over the card table. It sells only coins, in two rows of four cards. */
const overTheTable = dialog(1180, 690, {
  title: '商店',
  children: [
    privileges({ x: 40, y: 18 }),
    part('comp_topinfo', 'ui://common/HallCurrencyComp', { x: 706, y: 18 }),
    cards({ x: 28, y: 84, w: 1132, h: 584 }),
  ],
})

/**
 * Page "0" of "batch" shows the row that sets the quantity, and "1" hides it. The row has gaps of
 * 12 and ends at 496 + 64 = 560, level with the buy button's right edge. Page "1" of cPrice
 * colours the price as too dear.
 */
const detail = dialog(600, 452, {
  title: '购买物品',
  controllers: { cPrice: ['0', '1'], batch: ['0', '1'] },
  children: [
    cardFace('ivory').ground({ x: 40, y: 108, w: 188, h: 188, corner: radius.button }),
    loader('loader_item', { x: 64, y: 132, w: 140, h: 140 }),
    text('txt_name', { x: 252, y: 106, w: 308, h: 40, size: 28, bold: true }),
    text('txt_desc', { x: 252, y: 150, w: 308, leading: 4, wrap: true, color: color.second }),
    placed({ y: 232, pages: { batch: ['0'] } }, [
      iconButton('btn_reduce', 'minus', { x: 252, size: 64 }),
      box({ ...look.field, x: 328, w: 156, h: 64 }),
      label('1', { name: 'txt_num', x: 328, w: 156, h: 64, size: 30, bold: true, align: 'center' }),
      iconButton('btn_add', 'plus', { x: 496, size: 64 }),
    ]),
    iconText('txt_price', {
      icon: currencies.z,
      iconName: 'loader_price',
      x: 40,
      y: 343,
      w: 188,
      size: 38,
      on: { cPrice: { 1: { color: color.dear } } },
    }),
    button('btn_buy', '购买', { x: 252, y: 332, w: 308, h: 72, size: 32 }),
  ],
})

/**
 * The keys are the names in the addresses: renaming ShopListItem here, for example, would leave
 * both lists without their item.
 */
export default uiPackage('shop', {
  Main: main,
  ShopWinComp: overTheTable,
  ShopListItem: listItem,
  ShopDetailComp: detail,
  ScenePreviewComp: shopScenePreview,
  AristocratComp: nextLevel,
  img_video: drawing(offerUrl('video'), 64, 64),
})
