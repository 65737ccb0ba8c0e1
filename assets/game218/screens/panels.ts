import type { ChildDef, ComponentDef, RelationDef } from '../../../src/platform/ui/package'
import {
  type AnyIcon,
  anyIcon,
  around,
  box,
  button,
  type Children,
  cardTable,
  chosenFace,
  color,
  component,
  currencies,
  flat,
  group,
  iconText,
  label,
  loader,
  look,
  number,
  offerUrl,
  part,
  picture,
  placed,
  radius,
  screen,
  stretched,
  text,
  type,
} from '../../kit'
import { eightWilds } from './panels-level'
import { pinned } from './table'

const inCorner = { relations: pinned('right-right', 'bottom-bottom') }

const lacquer = { ...look.panel, radius: radius.button }

// The rail is the dark bar at the lower edge of the table, where the player's tools are.

const RAIL = { y: 715, h: 46 }
const railFace = { fill: 'rgba(255,240,210,.08)', radius: radius.tab, shadow: 'inset 0 0 0 1px rgba(255,232,196,.14)' }
const railPressed = { ...railFace, fill: 'rgba(0,0,0,.3)' }

/** A button of the rail. With both a title and an icon it is a switch, which is ivory while it is on. */
export function railButton(w: number, { title = '', icon, name }: { title?: string; icon?: AnyIcon; name?: string }) {
  const ink = { button: { selected: { color: color.ink }, disabled: { color: color.off } } }
  const titleX = icon ? 40 : 0
  return component(w, RAIL.h, {
    as: 'button',
    controllers: { button: ['up', 'down', 'selected', 'disabled'] },
    button: title && icon ? { mode: 'check' } : name ? { label: name } : {},
    children: [
      box({
        ...railFace,
        w,
        h: RAIL.h,
        on: { button: { down: { style: railPressed }, selected: { style: { ...chosenFace, radius: radius.tab } } } },
      }),
      icon && anyIcon(icon, { x: title ? 13 : 10, y: 10, size: 26, on: ink }),
      title &&
        text('title', { text: title, x: titleX, w: w - titleX - (icon ? 8 : 0), h: RAIL.h, align: 'center', on: ink }),
    ],
  })
}

const SUITS = { cbb_heitao: '黑桃', cbb_hongtao: '红桃', cbb_meihua: '梅花', cbb_fangkuai: '方块' }
const SUIT_ART = ['spades', 'hearts', 'clubs', 'diamonds']

/** Buttons for the four suits, `across` of them in a row. A suit is lit while its button is selected. */
const suits = (across: number, w: number, h: number, size: number): Children =>
  Object.entries(SUITS).map(([name, words], place) =>
    part(
      name,
      component(w, h, {
        as: 'button',
        controllers: { button: ['up', 'down', 'selected', 'disabled'] },
        button: { mode: 'check', label: `${words}同花顺` },
        children: picture(`kit/art/cards/suit-${SUIT_ART[place]}.svg`, {
          x: (w - size) / 2,
          y: (h - size) / 2,
          w: size,
          h: size,
          pivot: [0.5, 0.5],
          color: color.text,
          on: { button: { down: { scale: 0.85 }, disabled: { alpha: 0.24 } } },
        }),
      }),
      { x: (place % across) * w, y: Math.floor(place / across) * h },
    ),
  )

/**
 * The place of the card counter's button. It is to the left of the tools; while the tools are hidden, the button stands
 * in their place.
 */
const COUNTER = { x: 774, w: 120 }

/**
 * The player's tools in the rail. The chat and the microphone share a place, because no room has both. If a room has
 * neither, the other tools move to the right to fill the place.
 */
const bottomBar = component(screen.w, screen.h, {
  controllers: {
    cClearReset: ['Clearup', 'Reset'],
    cHasVoice: ['0', '1'],
    cHasChat: ['0', '1'],
    tools: ['shown', 'away'],
    corner: ['taken', 'free'],
  },
  children: [
    group('inner', { on: { corner: { free: { x: 54 } } } }),
    group('tools', { group: 'inner', pages: { tools: ['shown'] } }),
    box({
      name: 'counter_pos',
      x: COUNTER.x,
      w: 0,
      h: 0,
      group: 'inner',
      ...inCorner,
      on: { tools: { away: { x: 1302 - 8 - COUNTER.w } } },
    }),
    placed({ y: RAIL.y, ...inCorner }, [
      part('same_color_sign_comp', 'ui://gMain/SameColorLinkSignComp', { x: 902, group: 'tools', ...inCorner }),
      part('btn_sort', railButton(68, { title: '理牌' }), {
        x: 1110,
        group: 'tools',
        ...inCorner,
        on: { cClearReset: { Reset: { text: '恢复' } } },
      }),
      part('btn_onekey_sort', railButton(108, { title: '一键理牌' }), { x: 1186, group: 'tools', ...inCorner }),
      part('mic_comp', 'ui://gMain/MicComp', {
        x: 1302,
        group: 'tools',
        ...inCorner,
        pages: { cHasVoice: ['0'] },
      }),
      part('btn_chat', railButton(46, { icon: 'chat', name: '聊天' }), { x: 1302, pages: { cHasChat: ['0'] } }),
    ]),
  ],
})

// The card counter shows how many cards of each rank the player hasn't seen yet.

const COLUMN = 25
const columnX = (column: number) => 11 + column * COLUMN
const RANK_NAMES = ['A', 'K', 'Q', 'J', '⑩', '9', '8', '7', '6', '5', '4', '3', '2']

const rankLabel = (rank: string): ComponentDef =>
  component(COLUMN, 34, {
    controllers: { level: ['0', '1'] },
    children: [
      box({ name: 'n0', x: 4, y: 2, w: 17, h: 3, radius: 2, fill: color.won, pages: { level: ['1'] } }),
      number('title', {
        text: rank,
        y: 7,
        w: COLUMN,
        h: 26,
        high: 17,
        align: 'center',
        color: color.second,
        on: { level: { 1: { color: color.won } } },
      }),
    ],
  })

/** The background of a tip: a speech bubble, with the centre of its tail at `tail`. */
export const slip = (w: number, h: number, tail: { x: number; y: number }): Children => [
  box({ ...look.toast, w, h, radius: 18, touchable: true }),
  box({ fill: look.toast.fill, ...tail, w: 18, h: 18, radius: 3, rotation: 45, pivot: [0.5, 0.5, true] }),
]

const counterTip = component(400, 108, {
  children: [
    slip(400, 108, { x: 200, y: 1 }),
    label('数字是你还没见到的牌的张数。\n第一列是百搭，金色的是级牌。\n右边亮着的花色还可能出现同花顺。', {
      x: 24,
      y: 8,
      w: 352,
      h: 92,
      wrap: true,
      color: color.ink,
    }),
  ],
})

const counts = component(484, 64, {
  opaque: true,
  children: [
    box({ ...lacquer, w: 484, h: 64 }),
    box({ x: columnX(0) + 2, y: 7, w: 21, h: 25, radius: 4, fill: 'linear-gradient(180deg,#D8402F,#A3211A)' }),
    picture('kit/art/cards/suit-hearts.svg', { x: columnX(0) + 6, y: 13, w: 13, h: 13, color: '#FFF3D8' }),
    picture('kit/art/cards/joker-red.svg', { x: columnX(1) + 2, y: 9, w: 21, h: 21 }),
    picture('kit/art/cards/joker-black.svg', { x: columnX(2) + 2, y: 9, w: 21, h: 21, color: color.text }),
    RANK_NAMES.map((rank, at) => part(`label_${at}`, rankLabel(rank), { x: columnX(at + 3), touchable: false })),
    Array.from({ length: 16 }, (_, column) =>
      number(`txt_${column}`, { text: '0', x: columnX(column), y: 34, w: COLUMN, h: 26, high: 17, align: 'center' }),
    ),
    box({ ...look.row, x: 418, y: 10, w: 1, h: 44 }),
    part('comp_straightFlushTip', 'ui://gMain/StraightFlushTip', { x: 424, y: 6, touchable: false }),
    part('comp_tip', counterTip, { x: 42, y: 80, visible: false }),
  ],
})

const atCounter: RelationDef[] = [{ to: 'btn_use', sides: ['left-left', 'top-top'] }]

/**
 * The card counter and its button. If the player has none, the offer to buy one opens beside the button and not above
 * it, where his cards would cover the offer.
 */
const counter = component(screen.w, screen.h, {
  controllers: { state: ['onlyBtn', 'buy', 'showInfo'] },
  children: [
    part('card_detail_comp', 'ui://gMain/CardsHelpOrdinaryComp', {
      x: 800,
      y: 64,
      relations: pinned('right-right'),
      pages: { state: ['showInfo'] },
    }),
    placed({ x: 428, y: RAIL.y, pages: { state: ['buy'] }, relations: atCounter }, [
      box({ fill: look.toast.fill, x: 330, y: 23, w: 14, h: 14, rotation: 45, pivot: [0.5, 0.5, true] }),
      box({ ...look.toast, y: -3, w: 330, h: 52, radius: 16, touchable: true }),
      picture(currencies.bean, { x: 12, y: 9, w: 28, h: 28 }),
      text('txt_buy_info', {
        text: '{price=0} 记牌一局',
        vars: true,
        x: 46,
        w: 180,
        h: 46,
        bold: true,
        color: color.ink,
      }),
      button('btn_buy', '购买', { small: true, x: 236, y: 1, w: 86, h: 40 }),
    ]),
    group('group_red_tips'),
    part('btn_use', railButton(COUNTER.w, { title: '记牌器', icon: 'count' }), {
      x: COUNTER.x,
      y: RAIL.y,
      relations: pinned('bottom-bottom'),
    }),
    // The red badge tells how many card counters the player has left. It stands at the button's right end, where it
    // covers neither the button's words nor the player's cards.
    box({ ...look.dot, x: 878, y: RAIL.y - 4, w: 46, h: 24, ...around('txt_item_count') }),
    text('txt_item_count', {
      text: '0',
      x: 883,
      y: RAIL.y - 4,
      w: 36,
      h: 24,
      hug: 14,
      size: type.label,
      bold: true,
      align: 'center',
      color: '#FFFFFF',
      group: 'group_red_tips',
      touchable: false,
      relations: [{ to: 'btn_use', sides: ['center-center', 'top-top'] }],
    }),
  ],
})

// Before a hand, each player chooses whether he doubles his stake.

const aboveHand = { relations: pinned('center-center', 'bottom-bottom') }

const doubling = component(screen.w, screen.h, {
  controllers: { state: ['0', '1'] },
  children: placed({ y: 296, ...aboveHand }, [
    box({ name: 'clock_pos', x: 412, y: 32, w: 0, h: 0, touchable: false }),
    button('btn_no_double', '不加倍', { kind: 'quiet', x: 454, w: 160 }),
    button('btn_double', '加倍', { kind: 'second', x: 626, w: 160 }),
    button('btn_super_double', '超级加倍', { x: 798, w: 184 }),
    [
      { name: 'txt_price', icon: currencies.bean, page: '0' },
      { name: 'txt_count', icon: offerUrl('card-double'), page: '1' },
    ].map(({ name, icon, page }) =>
      iconText(name, { icon, x: 798, y: 76, w: 184, align: 'center', color: color.won, pages: { state: [page] } }),
    ),
  ]),
  transitions: { show: { steps: [{ for: 0.1, from: { alpha: 0 }, to: { alpha: 1 } }] } },
})

const bombTimes = component(108, 46, {
  pivot: [0.5, 0.5],
  children: [
    box({ ...look.panel, w: 108, h: 46, radius: radius.pill, line: `2px solid ${color.gold}` }),
    text('text_bombtimes', { x: 10, w: 88, h: 46, size: 28, bold: true, align: 'center', color: color.won }),
  ],
  transitions: {
    show: {
      steps: [
        { for: 0.12, from: { alpha: 0, scale: 1.8 }, to: { alpha: 1, scale: 1 }, ease: 'quadIn' },
        { at: 1.36, for: 0.14, to: { alpha: 0 } },
      ],
    },
  },
})

/** A mark below a team's level: how often the team has been through all levels. */
const passMark = component(34, 20, {
  children: [
    box({ ...look.vip, w: 34, h: 20 }),
    number('title', { x: 2, w: 30, h: 20, high: 12, align: 'center', color: color.won }),
  ],
})

/** The level of a team. The level at which the current hand is played has a golden corner. */
const teamLevel = (side: string, words: string, x: number, ink: string): Children => [
  label(words, { x, y: 24, h: 44, size: 18, color: side === 'red' ? color.text : color.second }),
  box({ ...look.trough, x: x + 44, y: 24, w: 38, h: 44, radius: 6 }),
  placed({ x: x + 44, y: 24, group: 'random_group' }, [
    box({ ...chosenFace, w: 38, h: 44, radius: 6 }),
    box({
      x: 26,
      w: 12,
      h: 12,
      fill: color.darkGold,
      radius: '0 6px 0 0',
      clip: 'polygon(0 0,100% 0,100% 100%)',
      pages: { [side]: ['played'] },
    }),
    number(`txt_${side}_main_card_value`, { x: 2, w: 34, h: 44, high: 26, align: 'center', color: ink }),
    part(`comp_${side}_card`, passMark, { x: 2, y: 39 }),
  ]),
]

const scoreInfo = component(screen.w, screen.h, {
  controllers: { red: ['waiting', 'played'], blue: ['waiting', 'played'] },
  children: [
    group('random_group'),
    box({ ...lacquer, x: 16, y: 14, w: 370, h: 63, relations: [{ to: 'txt_bomb_times', sides: ['width'] }] }),
    teamLevel('red', '我方', 32, color.red),
    teamLevel('blue', '对方', 132, color.ink),
    label('倍数', { x: 232, y: 24, h: 44, size: 18, color: color.second }),
    number('txt_bomb_times', { text: '1', x: 276, y: 24, w: 94, h: 44, hug: 20, high: 30, color: color.won }),
  ],
  transitions: {
    raise: { steps: [{ target: 'txt_bomb_times', for: 0.12, from: { scale: 1.6 }, to: { scale: 1 }, ease: 'quadIn' }] },
  },
})

/**
 * The background of the table. The table scene that the player wears is shown in `bg`. It covers everything except the
 * bar at the lower edge.
 */
function tableInfo(): ComponentDef {
  const table: ChildDef[] = flat(cardTable())
  return component(screen.w, screen.h, {
    opaque: true,
    children: [
      table.slice(0, -1),
      loader('bg', { w: screen.w, h: screen.h, touchable: false, relations: stretched }),
      table.slice(-1),
      text('txt_mode', {
        x: 387,
        y: 212,
        w: 600,
        h: 30,
        align: 'center',
        color: color.unchosen,
        touchable: false,
        relations: pinned('center-center'),
      }),
    ],
  })
}

export const panels = {
  TableInfoComp: tableInfo(),
  ScoreInfoComp: scoreInfo,
  BottomBtnComp: bottomBar,
  SameColorLinkSignComp: component(200, RAIL.h, {
    children: [box({ ...railFace, w: 200, h: RAIL.h }), placed({ x: 4 }, suits(4, 48, RAIL.h, 26))],
  }),
  CardsHelp: counter,
  CardsHelpOrdinaryComp: counts,
  StraightFlushTip: component(52, 52, { children: suits(2, 26, 26, 20) }),
  DoubleComp: doubling,
  BombTimesComp: bombTimes,
  ...eightWilds,
}
