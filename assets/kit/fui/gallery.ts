/*
 * Builds the package "gallery", whose four components of 1364 × 768 pixels show the kit's pieces
 * with fixed sample data. The constants before the export are groups of children with their
 * positions already worked out. "Kit" places most of them directly, while the two rows reach it
 * inside the sample dialog. The card pictures are entries of the same package, and the sample
 * cards find their ranks and suits there by address. Nothing here reacts to input; states such as
 * selected or disabled are set once, through the `start` pages.
 */
import {
  avatar,
  type ButtonKind,
  badge,
  box,
  button,
  type Children,
  cardBack,
  cardPictures,
  cardTable,
  closeButton,
  color,
  component,
  currencyPill,
  dot,
  field,
  floor,
  handCard,
  heading,
  headUrl,
  icon,
  iconButton,
  label,
  landscape,
  look,
  moonClock,
  moonPhase,
  number,
  offer,
  part,
  picture,
  plate,
  playedCard,
  progress,
  row,
  slider,
  tabs,
  text,
  tick,
  toast,
  uiPackage,
  veil,
  vipMark,
  waiting,
} from '..'

/** All pieces of the kit on one page, and its overlays, to compare with the design drawings. */

const caption = (words: string, x: number, y: number) =>
  label(words, { x, y, h: 26, w: 300, size: 18, bold: true, letterSpacing: 1, color: '#BFD9CC' })

/**
 * Each entry is a name and its colour, printed on the swatch as two lines. The order decides the
 * place in the grid, four to a row. The name is also the key that `light` is searched for.
 */
const swatches: [string, string][] = [
  ['夜', color.night],
  ['深毡', color.deepFelt],
  ['毡', color.felt],
  ['雾', color.mist],
  ['漆黑', color.blackLacquer],
  ['漆', color.lightLacquer],
  ['象牙', color.ivory],
  ['米', color.rice],
  ['金亮', color.lightGold],
  ['金', color.gold],
  ['金沿', color.goldLip],
  ['金字', color.goldInk],
  ['墨', color.ink],
  ['朱', color.red],
  ['提醒', color.dot],
  ['次文', color.second],
]
/**
 * The swatches that need dark words. The names must match those in `swatches` exactly: a name that
 * isn't found here gets the light text colour, without any error.
 */
const light = ['象牙', '米', '金亮', '金', '次文']

/**
 * Each swatch gives a nested array with the box first, so that its two labels lie on top of it.
 */
const colors: Children = swatches.map(([name, fill], i) => {
  // Columns are 86 pixels apart, a swatch of 78 and a gap of 8. The last column begins at 24 + 3 *
  // 86 = 282 and ends at 360, short of the next block at 396.
  const x = 24 + (i % 4) * 86
  // A new row begins after every fourth swatch. Swatch 5 is in column 1 and row 1, so at x 110, y
  // 116. A fifth row would begin at 314 and run into the caption at 324.
  const y = 50 + Math.floor(i / 4) * 66
  const ink = light.includes(name) ? color.ink : color.text
  return [
    box({ x, y, w: 78, h: 58, fill, radius: 10, shadow: 'inset 0 0 0 1px rgba(248,238,214,.15)' }),
    label(name, { x: x + 7, y: y + 7, h: 22, w: 70, size: 16, color: ink }),
    label(fill, { x: x + 7, y: y + 29, h: 22, w: 70, size: 16, color: ink }),
  ]
})

/**
 * Words, size, bold, note and the middle line of the sample. The notes repeat the size as plain
 * text, so a changed size must be changed in both places.
 */
const sizes: [string, number, boolean, string, number][] = [
  ['快速开始', 40, true, '40 粗 主操作', 382],
  ['高级场', 32, true, '32 粗 标题', 429],
  ['出牌', 28, true, '28 粗 按钮', 468],
  ['128.5万', 24, false, '24 数值、列表', 505],
  ['重新获取(57s)', 20, false, '20 正文', 535],
  ['福利中心', 17, false, '17 图标下的字', 562],
]

/**
 * The sample's box reaches 30 pixels above and below `y`. The note sits a little under that
 * middle, 8 pixels for sizes above 30 and 3 for the others: with size 40 and y 382, its box begins
 * at 378.
 */
const types: Children = sizes.map(([words, size, bold, note, y]) => [
  label(words, { x: 24, y: y - 30, w: 200, h: 60, size, bold }),
  label(note, { x: 160, y: y - 12 + (size > 30 ? 8 : 3), w: 200, h: 24, size: 17, align: 'right', color: '#BFD9CC' }),
])

/**
 * The title does more than label the button: it becomes part of its name, and two of the titles
 * choose the page on which the button starts, disabled or pressed. Translating those titles here
 * alone would show both buttons in their normal state.
 */
const buttons: Children = (
  [
    ['主要', 'main', 396, 52],
    ['次要', 'second', 540, 52],
    ['安静', 'quiet', 684, 52],
    ['危险', 'danger', 396, 132],
    ['停用', 'second', 540, 132],
    ['按下', 'main', 684, 132],
  ] as [string, ButtonKind, number, number][]
).map(([title, kind, x, y]) =>
  button(`btn_${title}`, title, {
    x,
    y,
    kind,
    start: title === '停用' ? { button: 'disabled' } : title === '按下' ? { button: 'down' } : undefined,
  }),
)

/**
 * The values are keys of `cardPictures`. A joker in the hand needs the name written across,
 * "r15_01", because `handCard` gives it a place of 62 × 29 pixels on the page cJoker "1";
 * `playedCard` has an upright place instead. Faces are 88 wide and begin at x 6, so a step of 98
 * leaves 10 pixels between them, and the first face begins at 848, in line with its caption.
 */
const hand: Children = (
  [
    ['普通', 'b9', '64', {}],
    ['选中', 'r9', '16', { cSelected: '1' }],
    ['级牌', 'b8', '32', { cMain: '1' }],
    ['百搭', 'r8', '48', { cWild: '1' }],
    ['大王', 'r15_01', '95', { cJoker: '1' }],
  ] as const
).map(([name, value, suit, start], i) => [
  part(`card_${i}`, handCard({ value: `ui://gallery/${value}`, suit: `ui://gallery/${suit}` }), {
    x: 842 + i * 98,
    y: 370,
    start,
  }),
  label(name, { x: 842 + i * 98, y: 506, w: 100, h: 24, size: 16, align: 'center', color: '#BFD9CC' }),
])

/**
 * The step of 30 is the 40 visible pixels of a covered card at scale 0.75. Later cards must lie
 * over earlier ones, so the order matters. A face begins 6 pixels down, which is 4.5 when scaled,
 * and so the single card back in "Kit" stands at 592.5 to line up with these at 588.
 */
const played: Children = (
  [
    ['r10', '48', {}],
    ['b11', '32', {}],
    ['r12', '16', {}],
    ['r8', '48', { cWild: '1', cMain: '1' }],
    ['b1', '64', {}],
  ] as const
).map(([value, suit, start], i) =>
  part(`played_${i}`, playedCard({ value: `ui://gallery/${value}`, suit: `ui://gallery/${suit}` }), {
    x: 848 + i * 30,
    y: 588,
    scale: 0.75,
    start,
  }),
)

/**
 * Positions are relative to the dialog. The second row begins 72 pixels, one row's height, below
 * the first, and both buttons stand at x 343 to form a column.
 */
const rows: Children = [
  part(
    'row_login',
    row(440, {
      children: [
        offer('calendar', { x: 12, y: 12 }),
        label('每日登录', { x: 70, y: 0, h: 72, size: 22, bold: true }),
        button('btn_take', '领取', { x: 343, y: 11, small: true }),
      ],
    }),
    { x: 26, y: 101 },
  ),
  part(
    'row_friend',
    component(440, 72, {
      children: [
        avatar('loader_head', { x: 9, y: 10, size: 50, url: headUrl('tiger') }),
        label('江上清风', { x: 70, y: 0, h: 72, size: 22, bold: true }),
        label('86.2万', { x: 230, y: 0, w: 98, h: 72, size: 22, align: 'right', color: color.second }),
        button('btn_invite', '邀请', { x: 343, y: 11, small: true, kind: 'second' }),
      ],
    }),
    { x: 26, y: 173 },
  ),
]

/**
 * The plate comes first, under everything else. The close button begins 14 pixels above it, so the
 * dialog needs free room at the top wherever it is placed; at y 26 in "Kit" the button begins at
 * 12.
 */
const dialogDemo = component(492, 290, {
  children: [
    plate({ w: 492, h: 290 }),
    heading('窗口标题', { w: 492 }),
    rows,
    closeButton('btn_close', { x: 454, y: -14 }),
  ],
})

export default uiPackage('gallery', {
  ...cardPictures,

  Kit: component(1364, 768, {
    controllers: { c_tab: ['0', '1', '2'] },
    children: [
      box({ fill: '#0B282C', w: 1364, h: 768 }),
      caption('颜色', 24, 18),
      colors,
      caption('字号', 24, 324),
      types,
      caption('自绘数字', 24, 591),
      number('txt_numerals', { text: '1234567890', x: 23, y: 618, w: 320, h: 50, high: 41, color: color.won }),
      picture('kit/art/wordmark-light.svg', { x: 24, y: 675, w: 114, h: 52 }),

      caption('按钮', 396, 18),
      buttons,
      caption('页签', 396, 218),
      tabs({ btn_bean: '金币', btn_z: 'Z币', btn_items: '物品' }, { x: 396, y: 252, w: 420, controller: 'c_tab' }),
      dot('img_red', { x: 781, y: 265 }),
      caption('货币、角标', 396, 330),
      currencyPill('bean', { x: 399, y: 366, value: 'txt_bean', text: '128.5万', plus: 'btn_add' }),
      icon('mail', { x: 620, y: 364, size: 44 }),
      badge('badge', '2', { x: 650, y: 358 }),
      icon('task', { x: 690, y: 364, size: 44 }),
      dot('img_red_task', { x: 719, y: 362 }),
      vipMark('vip', 'VIP 3', { x: 759, y: 375 }),
      caption('进度、滑块、勾选', 396, 428),
      progress('progress', { x: 396, y: 462, w: 420, value: 31, max: 50 }),
      slider('slider', { x: 408, y: 502, w: 176, value: 46 }),
      tick('tick_music', '音乐', { x: 614, y: 503, selected: true }),
      tick('tick_shake', '震动', { x: 730, y: 503 }),
      caption('输入框、提示条', 396, 554),
      field('input', { x: 396, y: 588, w: 420, text: '138 0000 1234' }),
      part('toast', toast(), { x: 98, y: 670, title: '已达购买上限' }),

      part('window', dialogDemo, { x: 848, y: 26 }),
      caption('手牌 100 × 140', 848, 344),
      hand,
      caption('出牌 0.75 倍、牌背、月相', 848, 556),
      played,
      part('back', cardBack(), { x: 1064, y: 592.5, scale: 0.75 }),
      ([1, 2, 3, 4] as const).map((phase, i) => moonPhase(phase, { x: 1166 + i * 46, y: 598, w: 36 })),
      moonClock('clock', { x: 1166, y: 649, size: 48, title: '18' }),
      iconButton('btn_menu', 'menu', { x: 1226, y: 650, size: 48 }),
      picture('kit/art/rabbit-cut.svg', { x: 1290, y: 648, w: 48, h: 48, color: '#F6E7C2' }),
    ],
  }),

  Overlays: component(1364, 768, {
    children: [
      landscape('hall'),
      floor(),
      veil(),
      part('toast', toast(), { x: 282, y: 98, title: '没有找到合适的房间，请稍后再试！' }),
      part(
        'alert',
        component(620, 372, {
          children: [
            plate({ w: 620, h: 372 }),
            heading('提示', { w: 620 }),
            text('txt_content', {
              text: '是否使用 [color=#FFD476][b]60Z币[/b][/color] 购买 [color=#FFD476][b]120万金币[/b][/color]？',
              markup: true,
              x: 40,
              y: 110,
              w: 540,
              h: 60,
              size: 26,
              align: 'center',
            }),
            tick('check_today', '今日不再提示', { x: 227, y: 184 }),
            button('btn_cancel', '取消', { x: 76, y: 260, w: 220, h: 68, kind: 'quiet' }),
            button('btn_ok', '确定', { x: 324, y: 260, w: 220, h: 68 }),
            closeButton('btn_close', { x: 582, y: -14 }),
          ],
        }),
        { x: 110, y: 214 },
      ),
      part(
        'waiting',
        waiting(
          '正在进入房间…',
          button('btn_cancel', '取消', { x: 75, y: 281, w: 180, h: 60, kind: 'quiet', size: 24 }),
        ),
        {
          x: 880,
          y: 214,
        },
      ),
    ],
  }),

  Table: component(1364, 768, { children: [cardTable()] }),

  Looks: component(1364, 768, {
    children: [
      landscape('plain'),
      floor(),
      (['panel', 'felt', 'ivory', 'recommended', 'banner'] as const).map((name, i) => [
        box({ ...look[name], x: 40 + i * 262, y: 60, w: 232, h: 384 }),
        label(name, {
          x: 40 + i * 262,
          y: 200,
          w: 232,
          align: 'center',
          color: i === 2 || i === 3 ? color.ink : color.text,
        }),
      ]),
    ],
  }),
})
