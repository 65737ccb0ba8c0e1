/*
 * Builds the window with a player's own information, the three pages behind its tabs and the
 * dialog for choosing another face. The window itself holds only the tabs and an empty part; the
 * pages are separate components of exactly that part's size. The data page borrows the title badge
 * from the package "honorary" and the VIP button from this package, both by address. The cards in
 * the backpack and in the face dialog come from one function, so they look the same when chosen.
 */
import type { ComponentDef } from '../../../src/platform/ui/package'
import {
  box,
  button,
  type Children,
  cardFace,
  color,
  component,
  currencies,
  dialog,
  doneMark,
  empty,
  flat,
  group,
  heads,
  type IconName,
  icon,
  iconButton,
  label,
  list,
  loader,
  look,
  number,
  offerUrl,
  type PartOptions,
  part,
  picture,
  placed,
  plusButton,
  radius,
  redFoot,
  slider,
  spinner,
  tabbed,
  tabs,
  text,
  type,
  uiPackage,
  wayButton,
} from '../../kit'
import { selfHead } from '../dress-up'
import { badgeUrl, levels } from './aristocrat'

/**
 * The area that the tabbed window leaves free. Every page component takes its width and height, so
 * a page fits the part "page" without scaling.
 */
const { page } = tabbed
const centred = { align: 'center' } as const
/**
 * Colours for words on a card that turns ivory when its "button" controller is on "selected".
 */
const chosen = cardFace({ button: ['selected'] })

/** The background of a card in a list. It has no outer shadow, which the list would cut off. */
const flatGround = {
  ...look.felt,
  radius: radius.button,
  shadow: 'inset 0 0 0 2px rgba(168,212,204,.32)',
  on: { button: { selected: { style: { fill: look.ivory.fill, radius: radius.button } } } },
}

/** A card in a list to choose from. It is green, and ivory when it is chosen. */
const choice = (w: number, h: number, name: string, children: Children) =>
  component(w, h, {
    as: 'button',
    controllers: { button: ['up', 'selected'] },
    button: { mode: 'radio', label: name },
    children: [box({ ...flatGround, w, h }), children],
  })

/**
 * The tab for the bank can be missing. Page "none" of "bank" hides it and shortens the trough
 * behind the tabs to 150, so that no empty space is left for a third tab.
 */
function main(): ComponentDef {
  // The keys name the buttons, and their order has to follow `pages`: the first button opens
  // "userCenter", the last "assetBank".
  const titles = { btn_data: '资料', btn_backpack: '背包', btn_assetbank: '保险箱' }
  // One array serves both the tabs and the window's controller, so their page names can't drift
  // apart.
  const pages = ['userCenter', 'package', 'assetBank']
  // Relies on tabs giving the trough first and then the buttons in the order of `titles`. The "!"
  // further down checks nothing when the code runs: spreading a missing element would give an
  // empty object, not an error.
  const [trough, data, backpack, bank] = flat(tabs(titles, { ...tabbed.tabs, controller: 'tab', pages }))
  return dialog(tabbed.w, tabbed.h, {
    title: '个人信息',
    controllers: { tab: pages, bank: ['shown', 'none'] },
    children: [
      { ...trough!, on: { bank: { none: { h: 150 } } } },
      [data, backpack, { ...bank!, pages: { bank: ['shown'] } }],
      part('page', component(page.w, page.h), { x: page.x, y: page.y }),
    ],
  })
}

// The page with the player's data.

const inkButton = (name: string, sign: IconName, words: string, place: PartOptions) =>
  part(
    name,
    component(44, 44, {
      as: 'button',
      button: { label: words },
      children: icon(sign, { x: 8, y: 8, size: 28, color: color.inkSecond }),
    }),
    place,
  )

/**
 * The amount stops 8 before the button beside it: 74 + 134 = 208 with a plus at 216, and 74 + 86 =
 * 160 for the tickets, whose exchange button starts at 168. `get` can be left out, as it is for
 * txt_wealth.
 */
const balance = (name: string, url: string, x: number, y: number, get?: Children) =>
  placed({ x, y }, [
    box({ ...look.trough, w: 266, h: 76 }),
    picture(url, { x: 12, y: 13, w: 50, h: 50 }),
    text(name, { x: 74, w: name === 'txt_ticket' ? 86 : 134, h: 76, size: type.value, bold: true }),
    get,
  ])

/**
 * Columns start at 320, 505 and 690. The thin line stands at a column's left edge, so the first
 * column has none, and `false` takes its place among the children.
 */
const figure = (name: string, words: string, column: number) =>
  placed({ x: 320 + column * 185, y: 356 }, [
    column > 0 && box({ ...look.row, w: 1, h: 80 }),
    text(name, { ...centred, x: 10, w: 165, h: 46, size: type.title, bold: true }),
    label(words, { ...centred, y: 54, w: 185, h: 30, color: color.second }),
  ])

/**
 * The button label_mask lies around the head with the same middle, (151, 112), and reaches 9
 * further on each side. The copy button follows the right edge of txt_account, which is as wide as
 * its words, and starts 8 after it. The title badge ignores touches, so that a tap on it reaches
 * btn_honorary underneath.
 */
const data = component(page.w, page.h, {
  children: [
    box({ ...look.ivory, w: 302, h: page.h }),
    selfHead('head', 85, 46, 132),
    part('label_mask', component(150, 150, { as: 'button', button: { label: '头像' } }), { x: 76, y: 37 }),
    inkButton('btn_change', 'pen', '更换头像', { x: 246, y: 12 }),
    text('txt_nickname', {
      ...centred,
      x: 16,
      y: 206,
      w: 270,
      h: 42,
      size: type.button,
      bold: true,
      color: color.ink,
      fit: 'ellipsis',
    }),
    text('txt_account', { ...centred, x: 30, y: 255, w: 206, h: 30, hug: 0, color: color.inkSecond }),
    inkButton('btn_copy', 'copy', '复制', {
      x: 244,
      y: 248,
      relations: [{ to: 'txt_account', sides: ['left-right'] }],
    }),
    part('btn_aristocrat', 'ui://userInfo/AristocratWay', { x: 20, y: 348 }),

    balance('txt_hpbean', currencies.bean, 326, 0, plusButton('btn_hpbean', { x: 216, y: 20 })),
    balance('txt_zb', currencies.z, 602, 0, plusButton('btn_zb', { x: 216, y: 20 })),
    balance('txt_wealth', offerUrl('egg'), 326, 88),
    balance('txt_ticket', offerUrl('ticket'), 602, 88, [
      button('btn_ticket', '兑换', { kind: 'second', small: true, x: 168, y: 12, w: 84 }),
    ]),
    wayButton('btn_honorary', '称谓', { x: 326, y: 200, w: 542, h: 96, lacquer: true }),
    part('honorary_title_comp', 'ui://honorary/HonoraryTitleComp', { x: 497, y: 203, scale: 1.25, touchable: false }),
    figure('txt_charm', '魅力值', 0),
    figure('txt_match_num', '局数', 1),
    figure('txt_win_rate', '胜率', 2),
  ],
})

/**
 * The first level is left out of the pages and keeps the defaults, the words that invite the
 * player to join and badge 0. Any other level replaces both: level 3 reads "贵族3" with badgeUrl(3).
 */
const vipWay = component(262, 80, {
  controllers: { level: levels },
  children: [
    wayButton('aristocrat_level', '成为贵族', {
      w: 262,
      h: 80,
      lacquer: true,
      icon: badgeUrl(0),
      on: {
        level: Object.fromEntries(
          levels.slice(1).map((level) => [level, { text: `贵族${level}`, url: badgeUrl(level) }]),
        ),
      },
    }),
  ],
})

// The page with the player's items.

const slot = choice(127, 118, '物品', [
  loader('item_icon', { x: 18, y: 12, w: 91, h: 91, on: { worn: { yes: { y: 6, h: 80 } } } }),
  text('txt_item_number', {
    x: 40,
    y: 90,
    w: 78,
    h: 24,
    size: type.label,
    bold: true,
    align: 'right',
    ...chosen.title,
    pages: { worn: ['no'] },
  }),
  redFoot('img_equiped', '装备中', { x: 0, y: 90, w: 127, pages: { worn: ['yes'] } }),
])

/**
 * A line in the detail panel: 16 + 268 + 16 = 300, the panel's width.
 */
const line = { ...centred, x: 16, w: 268, h: 30 }

/**
 * The slots react to "worn", but `choice` gives them only "button", so the list adds that
 * controller to its item. Four slots of 127 with gaps of 12 fill the width of 544 exactly, and
 * three rows of 118 fill the height of 378. The details form one group, so they can be shown or
 * hidden at once. In it the item's icon and the head share a place, and no controller here chooses
 * between them.
 */
const backpack = component(page.w, page.h, {
  controllers: { page: ['0', '1', '2', '3'] },
  children: [
    tabs(
      { btn_item: '物品', btn_head: '头像框', btn_card: '牌面', btn_scene: '牌桌' },
      { x: 0, y: 0, w: 544, controller: 'page' },
    ),
    list('list_item', {
      y: 78,
      w: 544,
      h: 378,
      layout: 'wrap',
      gap: 12,
      scroll: 'vertical',
      virtual: true,
      select: 'single',
      item: { ...slot, controllers: { ...slot.controllers, worn: ['no', 'yes'] } },
    }),
    empty('这里还是空的', { name: 'img_none', of: 'items', x: 0, y: 78, w: page.w, h: 378 }),
    group('item_detail'),
    placed({ x: 568, group: 'item_detail' }, [
      box({ ...look.trough, radius: radius.window, w: 300, h: page.h }),
      loader('item_icon', { x: 66, y: 24, w: 168, h: 152, touchable: false }),
      selfHead('head', 90, 42, 120),
      text('txt_item_name', { ...line, y: 192, h: 36, size: type.value, bold: true }),
      text('txt_item_detail', { ...line, y: 228, h: 56, color: color.second, wrap: true }),
      text('txt_item_count', { ...line, y: 286 }),
      text('txt_expiration_date', { ...line, y: 317, color: color.won }),
      button('btn_use', '装备', { x: 50, y: 370, w: 200 }),
    ]),
  ],
})

// The page of the player's bank.

const purse = (name: string, words: string, url: string, x: number) =>
  placed({ x }, [
    box({ ...look.felt, w: 422, h: 140 }),
    picture(url, { x: 28, y: 34, w: 72, h: 72 }),
    label(words, { x: 124, y: 28, h: 30, color: color.second }),
    number(name, { x: 124, y: 62, w: 278, h: 54, high: 35 }),
  ])

/**
 * A line across the whole page. Later keys override it, as the help text does with its height of
 * 60 for two lines.
 */
const wide = { ...centred, w: page.w, h: 32 }
/**
 * Place of the button that confirms. The reset button takes the same row but sets its own x after
 * the spread, so it ends at 202 + 220 = 422, 24 before this one.
 */
const action = { x: 446, y: 384, w: 220 }
/**
 * These are words only. The direction of the slider and the step of 亿, a hundred million, aren't
 * set on the controls in this layout, so a change to either has to be made here too.
 */
const HELP = "向左滑动为存入, 向右滑动为取出\n通过 '+' '-' 以亿作为单位进行调节"

/**
 * "state" shows the spinner, the failure with its retry button, or the bank itself. "action"
 * matters only in the last case: three buttons lie in the same place, and each belongs to one
 * page, so just one of them is visible.
 */
const bank = component(page.w, page.h, {
  controllers: { state: ['loading', 'failed', 'shown'], action: ['none', 'deposit', 'withdraw'] },
  children: [
    part('spinner', spinner, { x: 386, y: 170, scale: 0.6, pages: { state: ['loading'] } }),
    placed({ pages: { state: ['failed'] } }, [
      empty('暂时打不开保险箱', { x: 0, y: 70, w: page.w }),
      button('btn_retry', '重试', { x: 324, y: 300, w: 220 }),
    ]),
    placed({ pages: { state: ['shown'] } }, [
      purse('txt_money_num', '随身金币', currencies.bean, 0),
      purse('txt_deposit_num', '保险箱', offerUrl('chest'), 446),
      label('金币总数', { x: 203, y: 165, w: 200, h: 32, align: 'right', color: color.second }),
      text('txt_total_money_num', { x: 419, y: 165, w: 300, h: 32, size: type.value, bold: true }),
      iconButton('btn_cut', 'minus', { x: 0, y: 218 }),
      slider('slider_money_num', { x: 84, y: 218, w: 700, h: 60 }),
      iconButton('btn_add', 'plus', { x: 808, y: 218 }),
      text('txt_help_info', { ...wide, text: HELP, y: 276, h: 60, wrap: true, color: color.second }),
      text('txt_tips1', { ...wide, y: 342, size: type.value, bold: true, markup: true }),
      button('btn_reset', '重置', { ...action, kind: 'quiet', x: 202 }),
      button('btn_cancel', '确定', { ...action, pages: { action: ['none'] } }),
      button('btn_deposit', '存入', { ...action, pages: { action: ['deposit'] } }),
      button('btn_take_out', '取出', { ...action, pages: { action: ['withdraw'] } }),
    ]),
  ],
})

const faces = dialog(602, 620, {
  title: '更换头像',
  children: [
    list('list', {
      x: 40,
      y: 108,
      w: 530,
      h: 396,
      layout: 'wrap',
      gap: 14,
      scroll: 'none',
      select: 'single',
      item: choice(120, 120, '头像', [
        loader('icon', { x: 10, y: 10, w: 100, h: 100, radius: radius.card, fit: 'cover' }),
        doneMark('done', { x: 87, y: 87, size: 34, pages: { button: ['selected'] } }),
      ]),
      items: heads.map((_, i) => ({ icon: `ui://common/${i + 1}-1` })),
    }),
    button('btn_change', '确定', { x: 181, y: 518, w: 240 }),
  ],
})

/**
 * AristocratWay has to keep its key, because the data page finds it by address.
 */
export default uiPackage('userInfo', {
  Main: main(),
  UserInfoDataCompt: data,
  AristocratWay: vipWay,
  UerInfoBackpackCompt: backpack,
  UserInfoBankCompt: bank,
  UserFaceCompt: faces,
})
