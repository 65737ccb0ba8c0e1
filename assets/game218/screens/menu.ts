import type { ComponentDef } from '../../../src/platform/ui/package'
import {
  box,
  type Children,
  chosenFace,
  color,
  component,
  dialog,
  drawing,
  group,
  type IconName,
  icon,
  iconButton,
  label,
  list,
  loader,
  look,
  part,
  pressed,
  radius,
  screen,
  text,
  tick,
  tile,
  toggle,
  type,
} from '../../kit'
import { pinned } from './table'

const line = (name: IconName) => drawing(`kit/art/icons/${name}.svg`, 24, 24)
const right = pinned('right-right')

/**
 * The place of the open menu. Even with only three entries, as in a private room, it covers the whole seat of the right
 * player, because a half-covered name or balance couldn't be read.
 */
const OPEN = { x: 1240, w: 116, entry: 68 }

/**
 * The thin line is at the top of the entry, so the first entry has one too. The icon is centred in
 * the height: 68 / 2 - 16 = 18. Both icon and title take `pressed`, so that they react together.
 */
const menuEntry = component(OPEN.w, OPEN.entry, {
  as: 'button',
  controllers: { button: ['up', 'down'] },
  children: [
    box({ ...look.row, x: 12, w: OPEN.w - 24, h: 1 }),
    loader('icon', { x: 14, y: OPEN.entry / 2 - 16, w: 32, h: 32, color: color.text, ...pressed }),
    text('title', { x: 58, w: 46, h: OPEN.entry, ...pressed }),
  ],
})

/**
 * `bg` and `listview` share place and width and start hidden with height 0, so opening the menu
 * means giving both a height as well as showing them. `bg` comes first and therefore lies behind
 * the entries. The two empty points only mark positions: one keeps to the right edge, the other to
 * the left side of `safe`.
 */
const MenuComp = component(screen.w, screen.h, {
  children: [
    part('safe', 'ui://gCommon/MenuSafeComp', { x: screen.w, relations: right }),
    part('menu_point_normal', component(0, 0), { x: 1292, relations: right }),
    part('menu_point_withsafe', component(0, 0), { x: 1308, relations: [{ to: 'safe', sides: ['left-left'] }] }),
    group('menu_group', { x: 1292 }),
    box({
      ...look.panel,
      name: 'bg',
      x: OPEN.x,
      y: 78,
      w: OPEN.w,
      h: 0,
      radius: radius.button,
      group: 'menu_group',
      visible: false,
    }),
    list('listview', {
      x: OPEN.x,
      y: 78,
      w: OPEN.w,
      h: 0,
      item: menuEntry,
      select: 'none',
      visible: false,
      group: 'menu_group',
    }),
    iconButton('btn_menu', 'menu', { x: 1292, y: 14, size: 56, button: { label: '菜单' }, group: 'menu_group' }),
  ],
})

/**
 * The outline is 33 by 18 and `bar` is inset by 4 on each side, which makes it 25 by 10 at full
 * size.
 */
const battery = component(37, 18, {
  as: 'progress',
  children: [
    box({ w: 33, h: 18, radius: 5, line: `2px solid ${color.rice}` }),
    box({ x: 34, y: 6, w: 3, h: 6, radius: 1, fill: color.rice }),
    box({ name: 'bar', touchable: false, x: 4, y: 4, w: 25, h: 10, radius: 2, fill: color.rice }),
  ],
})

/**
 * The background ends at 1284, 8 before the menu button at 1292. Nothing here is touchable, so the
 * signs don't take touches meant for what lies below.
 */
const SysInfoComp = component(screen.w, screen.h, {
  children: [
    // A dark background for the signs. In narrow windows the edge of the table lies behind them, which can be light.
    box({ x: 1124, y: 22, w: 160, h: 40, radius: radius.pill, fill: color.night, touchable: false, relations: right }),
    loader('loader_wifi', { x: 1136, y: 27, w: 30, h: 30, color: color.rice, touchable: false, relations: right }),
    part('battery', battery, { x: 1176, y: 34, touchable: false, relations: right }),
    text('text_time', { x: 1222, y: 28, w: 56, h: 28, color: color.unchosen, touchable: false, relations: right }),
  ],
})

/**
 * Tiles of 72 at steps of 84 leave gaps of 12. Row 3 starts at 100 + 3 * 84 = 352 and ends at 424,
 * just above the version text at 434.
 */
const rowAt = (row: number) => 100 + row * 84

const setting = (row: number, icon: IconName, words: string) =>
  tile(words, { x: 40, y: rowAt(row), w: 480, h: 72, icon })

/**
 * The toggle comes after its tile so that it is drawn on top of it. The same words serve as the
 * toggle's label.
 */
const switched = (row: number, icon: IconName, words: string, name: string): Children => [
  setting(row, icon, words),
  toggle(name, { x: 410, y: rowAt(row) + 12, label: words }),
]

const SettingComp = dialog(560, 516, {
  title: '设置',
  children: [
    switched(0, 'music', '音乐', 'check_music'),
    switched(1, 'sound', '音效', 'check_effect'),
    switched(2, 'phone', '震动', 'check_shake'),
    setting(3, 'user', '语音'),
    tick('checkbox_male', '男声', { x: 272, y: rowAt(3) + 19, size: type.value }),
    tick('checkbox_female', '女声', { x: 406, y: rowAt(3) + 19, size: type.value }),
    text('txt_ver', {
      x: 40,
      y: 434,
      w: 480,
      h: 56,
      size: type.label,
      align: 'center',
      wrap: true,
      color: color.second,
    }),
  ],
})

/**
 * Counts from 1, because the names must match the numbered files: `emoji_1` is drawn from `1.svg`,
 * `emoji_12` from `12.svg`.
 */
const EMOJI = Array.from({ length: 12 }, (_, i) => `emoji_${i + 1}`)

/**
 * Two tabs of 157 stand edge to edge at 1017 and 1174 and leave 5 free at both ends of the trough,
 * which is 324 wide.
 */
const chatTab = (sign: IconName, name: string): ComponentDef =>
  component(157, 44, {
    as: 'button',
    controllers: { button: ['up', 'selected'] },
    button: { mode: 'radio', label: name },
    children: [
      box({ w: 157, h: 44, ...chosenFace, radius: radius.tab, pages: { button: ['selected'] } }),
      icon(sign, { x: 64, y: 8, size: 28, color: color.unchosen, on: { button: { selected: { color: color.ink } } } }),
    ],
  })

const phrase = component(324, 47, {
  as: 'button',
  controllers: { button: ['up', 'down'] },
  children: [
    text('title', { x: 12, w: 300, h: 46, fit: 'shrink', ...pressed }),
    box({ ...look.row, x: 8, y: 46, w: 308, h: 1 }),
  ],
})

/**
 * Four faces of 81 fill the list's width of 324. The twelve emoji thus make three rows, 3 * 77 =
 * 231 high, which fit into 234 without scrolling.
 */
const face = component(81, 77, {
  as: 'button',
  button: { label: '表情' },
  controllers: { button: ['up', 'down'] },
  children: [loader('icon', { x: 8, y: 6, w: 64, h: 64, ...pressed })],
})

/**
 * Of the panel's pieces `bg` alone has relations to the screen's edges; the others name it as
 * their group.
 */
const inPanel = { group: 'bg' }
const choices = { x: 1012, y: 458, w: 324, h: 234, select: 'none', ...inPanel } as const

/**
 * `turns` links each tab to a page of `ctype`, and the two lists, which share one place, are each
 * shown on one of these pages. Choosing a tab therefore swaps the lists.
 */
const ChatComp = component(screen.w, screen.h, {
  opaque: true,
  controllers: { ctype: ['text', 'emoji'] },
  children: [
    box({
      ...look.window,
      name: 'bg',
      x: 1000,
      y: 388,
      w: 348,
      h: 312,
      relations: pinned('right-right', 'bottom-bottom'),
    }),
    box({ ...look.trough, x: 1012, y: 400, w: 324, h: 54, ...inPanel }),
    part('btn_text', chatTab('chat', '常用语'), {
      x: 1017,
      y: 405,
      turns: { controller: 'ctype', page: 'text' },
      ...inPanel,
    }),
    part('btn_emoji', chatTab('smile', '表情'), {
      x: 1174,
      y: 405,
      turns: { controller: 'ctype', page: 'emoji' },
      ...inPanel,
    }),
    list('list_text', { ...choices, item: phrase, scroll: 'vertical', pages: { ctype: ['text'] } }),
    list('list_emoji', {
      ...choices,
      item: face,
      layout: 'wrap',
      items: EMOJI.map((name) => ({ icon: `ui://gMain/${name}` })),
      pages: { ctype: ['emoji'] },
    }),
  ],
  transitions: { show: { steps: [{ from: { dy: 24, alpha: 0 }, to: { dy: 0, alpha: 1 }, for: 0.2 }] } },
})

/**
 * On page `1` the tile gets a coloured line and the words for an equal IP. The style of that page
 * repeats `look.tile`, so that the rest of the look stays as it is.
 */
const address = (who: string) =>
  component(250, 92, {
    controllers: { same: ['0', '1'] },
    children: [
      box({
        ...look.tile,
        w: 250,
        h: 92,
        on: { same: { 1: { style: { ...look.tile, line: `2px solid ${color.dot}` } } } },
      }),
      label(who, { x: 20, y: 12, h: 34, size: type.value, bold: true }),
      label('IP相同', {
        x: 150,
        y: 12,
        w: 80,
        h: 34,
        bold: true,
        align: 'right',
        color: '#FF9A84',
        pages: { same: ['1'] },
      }),
      text('txt_IP', { text: '暂无信息', x: 20, y: 48, w: 210, h: 30, fit: 'shrink', color: color.second }),
    ],
  })

/**
 * The seats lie as the player sees the table: himself below, the next player to the right, his
 * partner opposite and the previous player to the left.
 */
const IPCheckComp = dialog(620, 452, {
  title: 'IP检测',
  children: [
    part('seat0', address('我'), { x: 185, y: 316 }),
    part('seat1', address('下家'), { x: 330, y: 208 }),
    part('seat2', address('对家'), { x: 185, y: 100 }),
    part('seat3', address('上家'), { x: 40, y: 208 }),
  ],
})

/**
 * The key `setting` is the gear drawing and has nothing to do with the function `setting` above,
 * which builds a row of the settings.
 */
export const menu = {
  MenuComp,
  SysInfoComp,
  SettingComp,
  ChatComp,
  IPCheckComp,
  quit: line('exit'),
  rule: line('rule'),
  setting: line('gear'),
  task: line('task'),
  net_wifi: line('wifi'),
  net_mobile: drawing('game218/art/net-mobile.svg', 24, 24),
  net_none: drawing('game218/art/net-none.svg', 24, 24),
  ...Object.fromEntries(EMOJI.map((name, i) => [name, drawing(`game218/art/emoji/${i + 1}.svg`, 64, 64)])),
}
