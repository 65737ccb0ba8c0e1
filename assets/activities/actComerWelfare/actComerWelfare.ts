/*
 * Builds a wide offer with three tabs: signing in on seven days, quests, and gifts for sale. Each
 * tab's content is a component of its own, exported below and referred to by address, and the
 * controller `tab` shows one at a time. A second controller, `active_type`, chooses which of two
 * titles stands in the footer. Inside the pages, repeated cards are either laid out by arithmetic,
 * as for the days, or passed to lists as items.
 */
import {
  around,
  box,
  button,
  type Children,
  cardFace,
  cell,
  color,
  component,
  countdown,
  doneMark,
  iconButton,
  label,
  list,
  loader,
  look,
  part,
  placed,
  ribbon,
  tabFace,
  text,
  type,
  uiPackage,
  wide,
  wideOffer,
} from '../../kit'
import {
  claimCard,
  claimed,
  claimGround,
  claimState,
  dayCard,
  fading,
  fadingPicture,
  questButtons,
  questTitle,
} from '../claims'

const { x, w } = wide.content
/**
 * The height of each tab's content. Pages begin at y 112 and so end at 552.
 */
const h = 440

/** A reward in the middle of a day's card: its picture, `high` pixels high, and the count below it. */
const dayReward = ([icon, count]: [string, string], y: number, high: number, size: number): Children => [
  loader(icon, { x: 14, y, w: 157, h: high, ...fadingPicture }),
  doneMark('loader_check', { x: 76, y: y + high / 2 - 16, pages: claimed }),
  text(count, {
    ...fading(claimCard.won),
    color: color.text,
    x: 14,
    y: y + high,
    w: 157,
    h: size + 12,
    size,
    bold: true,
    align: 'center',
  }),
]

/**
 * Days 1 to 6 form a grid of three columns and two rows, and day 7 fills the full height on the
 * right. The steps are card plus gap: 185 + 12 = 197 across and 214 + 12 = 226 down. So day 5,
 * with `i` = 4, lies at x 197 and y 226. The lower row ends at 226 + 214 = 440, level with day 7,
 * which starts at 3 * 197 = 591.
 */
const signIn = component(w, h, {
  children: [
    [1, 2, 3, 4, 5, 6].map((day, i) =>
      part(
        `signin_item_${day}`,
        dayCard(185, 214, {
          day,
          moon: day,
          claim: 'btn_recive',
          children: dayReward(['loader_reward_icon', 'txt_count'], 46, 66, 22),
        }),
        {
          x: (i % 3) * 197,
          y: i < 3 ? 0 : 226,
        },
      ),
    ),
    part(
      'signin_item_7',
      dayCard(201, h, {
        day: 7,
        moon: 7,
        claim: 'btn_recive',
        children: [
          box({ ...look.fullMoon, x: 28, y: 68, w: 144, h: 144, ...fadingPicture }),
          placed({ x: 8 }, dayReward(['reward_icon_1', 'txt_count_1'], 84, 130, 28)),
          part('extra', cell(173, 78, { names: { icon: 'reward_icon_2', title: 'txt_count_2' } }), {
            x: 14,
            y: 278,
            ...claimCard.turned,
          }),
        ],
      }),
      { x: 591 },
    ),
  ],
})

/**
 * `go` is the title of the button that leads to the quest, the only difference between the two
 * lists of quests. The cell, name and progress take their looks from `claimCard`, so they change
 * with `claimState` like the ground.
 */
const questCard = (go: string) =>
  component(388, 140, {
    controllers: claimState,
    children: [
      claimGround(388, 140),
      part('cell', cell(104, 112, { names: { icon: 'loader_icon', title: 'txt_count' } }), {
        x: 14,
        y: 14,
        ...claimCard.turned,
      }),
      questTitle('txt_name', { ...fading(claimCard.title), x: 136, y: 18, w: 238, h: 36, size: 22 }),
      text('task_progress', { ...fading(claimCard.second), x: 136, y: 74, w: 110, h: 48, size: 22 }),
      questButtons(go, '领取', { x: 254, y: 72, w: 120, h: 50 }),
    ],
  })

const quests = { w: 388, h, gap: 10, scroll: 'vertical', select: 'none' } as const

/**
 * Two columns of quests that scroll separately, 404 - 388 = 16 pixels apart. The rules button lies
 * outside this component, above its top left corner: with the page at y 112 it appears at 33,
 * beside the trough of the tabs. Being a child of this page, it shows only on the tab for quests.
 */
const tasks = component(w, h, {
  children: [
    iconButton('btn_explain', 'rule', { kind: 'bare', x: -18, y: -79, size: 56 }),
    list('list1', { ...quests, item: questCard('去游戏') }),
    list('list2', { ...quests, x: 404, item: questCard('去充值') }),
  ],
})

const felt = cardFace('felt')
/**
 * Centres texts on the gift's card. The middle is 20 + 115 = 135, the same as that of the ground,
 * 8 + 127.
 */
const line = { x: 20, w: 230, align: 'center' } as const

/** The card of a gift. The component begins 8 pixels left of the card, because the card's ribbon does. */
const giftCard = component(269, 434, {
  controllers: { corner_type: ['0', '1'] },
  children: [
    felt.ground({ x: 8, y: 2, w: 254, h: 430 }),
    loader('loader_big_icon', { x: 40, y: 56, w: 190, h: 130 }),
    text('txt_big_count', { ...felt.won, ...line, y: 184, h: 44, size: 32, bold: true }),
    [1, 2].map((n) =>
      part(`reward_${n}`, cell(106, 96, { names: { icon: `loader_icon_${n}`, title: `txt_count_${n}` } }), {
        x: 116 * n - 92,
        y: 234,
      }),
    ),
    text('txt_price', { ...felt.second, ...line, y: 336, h: 26 }),
    button('btn_buy', '', { kind: 'price', x: 24, y: 366, w: 222, h: 52, size: 26 }),
    ribbon('txt_corner_1', '', { x: 0, y: 18 }),
    box({
      line: `2px solid ${color.gold}`,
      radius: look.ribbon.radius,
      y: 18,
      w: 220,
      h: 34,
      pages: { corner_type: ['1'] },
      ...around('txt_corner_1'),
    }),
  ],
})

/**
 * A page of the list holds three gifts: 3 * 269 = 807. The list starts at -8 to make up for the 8
 * pixels that `giftCard` leaves before its ground, so the first card lines up with the content's
 * edge. Both arrows are centred on the list's height: 193 + 24 = 434 / 2.
 */
const gifts = component(w, h, {
  children: [
    list('list', { x: -8, w: 807, h: 434, item: giftCard, layout: 'paged', select: 'none' }),
    iconButton('btn_left', 'back', { x: -30, y: 193, size: 48, button: { label: '上一页' } }),
    iconButton('btn_right', 'next', { x: w - 13, y: 193, size: 48, button: { label: '下一页' } }),
  ],
})

/**
 * Each string is both a page of `active_type` and the words of the title shown on that page.
 * Changing one therefore also changes the page name that callers must select.
 */
const TYPES = ['新人福利', '回归豪礼']

/**
 * `tab` gives the part its name and is also the controller page that shows it, so it must be one
 * of the pages of `tab` below. `item` must be a key of this package.
 */
const page = (tab: string, item: string) =>
  part(`item_${tab}`, `ui://actComerWelfare/${item}`, { x, y: 112, pages: { tab: [tab] } })

/**
 * The tab list has room for its three faces with their gaps: 3 * 231 + 2 * 4 = 701. The order of
 * the tabs has to follow the controller's pages `signin`, `task`, `gift`.
 */
export default uiPackage('actComerWelfare', {
  ComerWelfareComp: wideOffer({
    hero: 'newcomer-gift',
    controllers: { tab: ['signin', 'task', 'gift'], active_type: TYPES },
    children: [
      TYPES.map((name) =>
        label(name, {
          ...wide.foot,
          y: 426,
          h: 48,
          size: type.title,
          bold: true,
          align: 'center',
          letterSpacing: 3,
          pages: { active_type: [name] },
        }),
      ),
      countdown('txt_left_time', { ...wide.countdown, size: 22 }),
      box({ ...look.trough, x: x + 40, y: 30, w: w - 80, h: 62 }),
      list('list', {
        x: x + 45,
        y: 35,
        w: w - 90,
        h: 52,
        layout: 'row',
        gap: 4,
        scroll: 'none',
        select: 'single',
        item: tabFace('', { w: 231, dot: 'loader_tip' }),
      }),
      ribbon('loader_corner', '超值', { x: 1046, y: 20 }),
      page('signin', 'SignInComp'),
      page('task', 'TaskComp'),
      page('gift', 'GiftListComp'),
    ],
  }),
  SignInComp: signIn,
  TaskComp: tasks,
  GiftListComp: gifts,
})
