import type { ComponentDef, PartDef } from '../../src/platform/ui/package'
import {
  type AnyIcon,
  anyIcon,
  box,
  type Children,
  color,
  component,
  dot,
  loader,
  look,
  motion,
  number,
  type PartOptions,
  part,
  picture,
  progress,
  screen,
  text,
} from '../kit'

const sinks = (y: number) => ({ on: { button: { down: { y: y + 3 } } }, glide: motion.press })

/** A button at the hall's right edge that leads to another page. */
export const lacquerEntry = (
  name: string,
  title: string,
  icon: AnyIcon,
  { w = 220, h = 84, ...place }: PartOptions,
): PartDef =>
  part(
    name,
    component(w, h, {
      as: 'button',
      controllers: { button: ['up', 'down'], tags: ['0', '1', '2', '3'] },
      children: [
        box({ ...look.panel, radius: 18, w, h, ...sinks(0) }),
        anyIcon(icon, { x: 18, y: h / 2 - 20, color: color.text, ...sinks(h / 2 - 20) }),
        text('title', { text: title, x: 72, w: w - 80, h, size: 26, bold: true, ...sinks(0) }),
        dot('dot', { x: w - 14, y: -2, pages: { tags: ['3'] } }),
      ],
    }),
    { relations: [{ sides: ['right-right', 'middle-middle'] }], ...place },
  )

interface Card {
  title: string
  w: number
  h: number
  /** The width and height of the card's picture. */
  art: number
  corner?: [rank: string, suit: 'spades' | 'clubs' | 'hearts' | 'diamonds']
}

/** The hall's large button for a game, which looks like a playing card. */
export function gameCard({ title, w, h, art, corner }: Card): ComponentDef {
  // A card that is wider than high has room for the picture only beside the corner.
  const isHalf = h < w
  const y = Math.round((h - art) / 2) - 18
  const foot = h - (isHalf ? 64 : 84)
  const place = { x: (w - art) / 2 + (isHalf ? 28 : 0), y, w: art, h: art, ...sinks(y) }
  const index: Children = corner && [
    number('', {
      text: corner[0],
      x: 14,
      y: 17,
      w: 40,
      h: 50,
      high: 42,
      align: 'center',
      color: ['hearts', 'diamonds'].includes(corner[1]) ? color.red : color.ink,
      ...sinks(17),
    }),
    picture(`kit/art/cards/${corner[1]}.svg`, { x: 18, y: 66, w: 30, h: 30, ...sinks(66) }),
  ]
  return component(w, h, {
    as: 'button',
    controllers: { button: ['up', 'down'] },
    children: [
      box({ ...look.ivory, shadow: 'inset 0 0 0 2px #FFFDF4,0 12px 20px rgba(0,0,0,.45)', w, h, ...sinks(0) }),
      box({ x: 5, y: 5, w: w - 10, h: h - 10, radius: 19, line: '1px solid rgba(185,165,124,.55)', ...sinks(5) }),
      index,
      loader('icon', place),
      { kind: 'skeleton', name: 'loader_spine', ...place },
      text('title', {
        text: title,
        y: foot,
        w,
        h: 60,
        size: isHalf ? 32 : 42,
        bold: true,
        align: 'center',
        letterSpacing: 3,
        color: color.ink,
        ...sinks(foot),
      }),
      progress('progress_update', { x: 28, y: h - 112, w: w - 56, words: '{percent}%', max: 100, visible: false }),
    ],
  })
}

const FOOT = 604
const GAP = 24
/** The x of the middle between the left column and the moon. */
const MIDDLE = 668
const inTheMiddle: PartDef['relations'] = [{ sides: ['center-center', 'middle-middle'] }]

export const SMALL_CARD = { w: 252, h: 430, art: 204 }

const cards = {
  1: gameCard({ title: '经典翻簇', w: 300, h: 488, art: 256, corner: ['A', 'spades'] }),
  2: gameCard({ title: '不洗牌', ...SMALL_CARD, corner: ['K', 'clubs'] }),
  3: gameCard({ title: '八红桃', ...SMALL_CARD, corner: ['8', 'hearts'] }),
  11: gameCard({ title: '', ...SMALL_CARD }),
}

export const sideEntries = (hasOtherGames: boolean): Children => [
  lacquerEntry('btn_game_22', '好友同玩', 'people', { x: 1120, y: hasOtherGames ? 384 : 484 }),
  hasOtherGames && lacquerEntry('btn_game_12', '更多游戏', 'grid', { x: 1120, y: 484 }),
]

type Switches = Record<'hasEightHearts' | 'hasOtherGames' | 'hasContests', boolean>

/**
 * Creates the layouts "EntryList1Comp" to "EntryList14Comp" of the hall's large buttons. In 7 to 13 some buttons are
 * missing. The layout's number minus 6 says which: bit 4 stands for other games, 2 for "eight hearts", 1 for contests.
 */
export const entryLayouts = (layout: (switches: Switches) => ComponentDef): Record<string, ComponentDef> =>
  Object.fromEntries(
    Array.from({ length: 14 }, (_, index) => {
      const switches = index >= 5 && index < 13 ? index - 5 : 0
      const has = { hasContests: !(switches & 1), hasEightHearts: !(switches & 2), hasOtherGames: !(switches & 4) }
      return [`EntryList${index + 1}Comp`, layout(has)]
    }),
  )

/** The hall's large buttons. Another game takes the place of "eight hearts" if only that one may not be shown. */
export function entryLayout({ hasEightHearts, hasOtherGames, hasContests }: Switches) {
  const ids: (keyof typeof cards)[] = hasEightHearts ? [1, 2, 3] : hasOtherGames ? [1, 2, 11] : [1, 2]
  const widths = ids.map((id) => cards[id].w + GAP)
  const before = (count: number) => widths.slice(0, count).reduce((sum, w) => sum + w, 0)
  const left = MIDDLE - (before(ids.length) - GAP) / 2
  return component(screen.w, screen.h, {
    children: [
      ids.map((id, i) =>
        part(`btn_game_${id}`, cards[id], {
          x: left + before(i),
          y: FOOT - cards[id].h,
          relations: inTheMiddle,
        }),
      ),
      sideEntries(hasOtherGames),
      // This button stands above the last game's card, because the right column is full.
      hasOtherGames &&
        lacquerEntry('btn_game_10', '娱乐大厅', 'smile', {
          x: left + before(ids.length) - GAP - 200,
          y: FOOT - cards[1].h - 8,
          w: 200,
          h: 54,
          visible: false,
          relations: inTheMiddle,
        }),
      hasContests &&
        lacquerEntry('btn_game_20', '比赛', 'cup', {
          x: 834,
          y: 678,
          w: 156,
          h: 64,
          relations: [{ sides: ['right-right', 'bottom-bottom'] }],
        }),
    ],
  })
}
