/*
 * Builds two windows about wild cards: one lists ways to join a game, the other sells the cards.
 * The rows of the first come from one function, `way`, fed with a description of each row. Its
 * controller `type` decides whether the row for videos is there and moves the others, while
 * `cFinger` places a pointing hand. The second window combines a pack with a field for the
 * quantity.
 */
import {
  type ButtonKind,
  button,
  cardFace,
  color,
  component,
  currencies,
  dialog,
  field,
  heroUrl,
  iconButton,
  label,
  number,
  type OfferName,
  offer,
  part,
  picture,
  pointer,
  radius,
  ribbon,
  row,
  slimOffer,
  text,
  type,
  uiPackage,
} from '../../kit'

interface Way {
  icon: OfferName
  title: string
  /**
   * The name and the words of the small line below the title. The words may hold a placeholder
   * with a default, such as `{num=0}`. The name is empty where nothing has to be filled in.
   */
  note: [name: string, words: string]
  action: [title: string, kind: ButtonKind]
  isLast?: boolean
}

const ROW = { x: 36, w: 528, h: 82 }

/**
 * Turns a description into a row. Every row's button is called `btn_todo`, so it has to be looked
 * up inside its own row, `comp_item_0` to `comp_item_2`.
 */
function way({ icon, title, note: [name, words], action: [action, kind], isLast }: Way) {
  const children = [
    offer(icon, { x: 8, y: 13, size: 56 }),
    label(title, { x: 80, y: 12, w: 230, h: 34, size: type.value, bold: true }),
    text(name, { text: words, vars: true, x: 80, y: 45, w: 230, h: 28, color: color.second }),
    button('btn_todo', action, { kind, x: 400, y: 16, w: 120, h: 52, size: type.value }),
  ]
  // The last row is a plain component of the same size instead of a `row`, so `isLast` must move
  // along if the order of the rows changes.
  return isLast ? component(ROW.w, ROW.h, { children }) : row(ROW.w, { h: ROW.h, children })
}

const video = way({
  icon: 'video',
  title: '看视频领福卡',
  note: ['txt_videoNum', '今日还可领{num=0}次'],
  action: ['观看', 'second'],
})
const buy = way({
  icon: 'card-hearts',
  title: '购买福卡',
  note: ['txt_itemiNum', '拥有{num=0}张'],
  action: ['购买', 'main'],
})
const join = way({
  icon: 'rocket',
  title: '直接加入',
  note: ['', '进入八红桃房间'],
  action: ['加入', 'quiet'],
  isLast: true,
})

/** The y of a row. `place` counts from 0. Without the row for videos, the other two stand at the places 0.5 and 1.5. */
const rowY = (place: number) => 338 + place * ROW.h

const ivory = cardFace('ivory')

/** The whole card is the button. */
const pack = component(460, 128, {
  as: 'button',
  pivot: [0.5, 0.5],
  controllers: { button: ['up', 'down'] },
  children: [
    ivory.ground({ w: 460, h: 128, corner: radius.button }),
    picture(heroUrl('eight-wilds'), { x: 16, y: 6, w: 116, h: 116 }),
    number('txt_item_num', { ...ivory.won, x: 142, y: 36, w: 124, h: 56, high: 34 }),
    button('price', '', {
      x: 280,
      y: 36,
      w: 160,
      h: 58,
      size: type.value,
      touchable: false,
      names: { title: 'tet_buygroup' },
      on: { button: { down: { y: 40 } } },
    }),
    ribbon('txt_discount', '', { x: -8, y: -10 }),
  ],
})

/**
 * On page 1 of `type` the row for videos is hidden and the others move to y 379 and 461, which
 * keeps the group centred on 461. The hand doesn't follow `type` by itself: page 1 of `cFinger`
 * points at videos, 2 at buying with three rows, and 3 at buying with two, at y 379 + 4. So page 3
 * belongs with page 1 of `type`. In the purchase window, the controls for the quantity stand 12
 * pixels apart and fill the width from 40 to 500.
 */
export default uiPackage('actEightWilds', {
  Main: slimOffer({
    title: '红桃福卡',
    hero: 'eight-wilds',
    w: 600,
    h: 610,
    controllers: { type: ['0', '1'], cFinger: ['0', '1', '2', '3'] },
    children: [
      part('comp_item_0', video, { x: ROW.x, y: rowY(0), pages: { type: ['0'] } }),
      part('comp_item_1', buy, { x: ROW.x, y: rowY(1), on: { type: { 1: { y: rowY(0.5) } } } }),
      part('comp_item_2', join, { x: ROW.x, y: rowY(2), on: { type: { 1: { y: rowY(1.5) } } } }),
      pointer('comp_finger', {
        x: 346,
        y: rowY(1) + 4,
        pages: { cFinger: ['1', '2', '3'] },
        on: { cFinger: { 1: { y: rowY(0) + 4 }, 3: { y: rowY(0.5) + 4 } } },
      }),
    ],
  }),
  buyWildsComp: dialog(540, 520, {
    title: '购买福卡',
    children: [
      part('btn_buyPkg', pack, { x: 40, y: 108 }),
      iconButton('btn_cut', 'minus', { x: 40, y: 276, size: 64 }),
      field('input_txt', { x: 116, y: 276, w: 196, size: 32, restrict: '0-9', keyboard: 'number', align: 'center' }),
      iconButton('btn_add', 'plus', { x: 324, y: 276, size: 64 }),
      button('btn_max', '最大', { kind: 'lacquer', x: 400, y: 276, w: 100, size: type.value }),
      button('btn_buy', '', {
        kind: 'second',
        icon: currencies.bean,
        x: 110,
        y: 388,
        w: 320,
        h: 72,
        names: { title: 'txt_price' },
      }),
    ],
  }),
})
