import type { ComponentDef, StepDef } from '../../../src/platform/ui/package'
import {
  around,
  beside,
  box,
  button,
  type Children,
  color,
  component,
  currencies,
  dialog,
  icon,
  label,
  look,
  moonPhase,
  number,
  onPages,
  type Place,
  part,
  picture,
  placed,
  plate,
  radius,
  screen,
  stretched,
  text,
  type,
} from '../../kit'
import { slip } from './panels'

// The moon behind the result, with the word for a win or a defeat.

const MOON = 480
const whole = { w: MOON, h: MOON }
const WORD = { x: 121, y: 128, w: 238, h: 109 }

/**
 * The start values set `visible` as well as `alpha`, because targets such as `won`, `dark` and
 * `lost` are hidden at first and a change of alpha alone would leave them hidden. `fadeIn('lost',
 * 0.25, 0.35)` is complete at 0.6 seconds.
 */
const fadeIn = (target: string, at: number, seconds: number): StepDef => ({
  target,
  at,
  for: seconds,
  from: { alpha: 0, visible: true },
  to: { alpha: 1 },
})

/**
 * Disc and word form one component so that the single target `won` can lift both together. The
 * parts of a defeat stay separate in `moon`, because they change at different times.
 */
const winningMoon = component(MOON, MOON, {
  children: [picture('kit/art/moon/full.svg', whole), picture('kit/art/title-win.svg', { ...WORD, color: '#16262A' })],
})

/**
 * Every child is hidden until a transition runs. In `shengli` the disc is opaque after 0.04
 * seconds, while its rise of 200 pixels lasts from 0.1 to 0.6. In `shibai` the full disc, which is
 * drawn over the crescent, hides the crescent while that fades in. Only from 0.1 does the full
 * disc fade, so that the crescent appears in its place, and both the disc and the word are done at
 * 0.6. Changing the order of the children would spoil this.
 */
const moon = component(MOON, MOON, {
  children: [
    part('won', winningMoon, { visible: false }),
    picture('game218/art/crescent-thin.svg', { name: 'dark', ...whole, visible: false }),
    picture('kit/art/moon/full.svg', { name: 'full', ...whole, visible: false }),
    picture('kit/art/title-lose.svg', {
      name: 'lost',
      x: 131,
      y: 134,
      w: 218,
      h: 100,
      color: '#DDE6DC',
      visible: false,
    }),
  ],
  transitions: {
    shengli: {
      steps: [
        fadeIn('won', 0.1, 0.04),
        { target: 'won', at: 0.1, for: 0.5, from: { dy: 200 }, to: { dy: 0 }, ease: 'quartOut' },
      ],
    },
    shibai: {
      steps: [
        fadeIn('dark', 0, 0.1),
        { target: 'full', from: { visible: true } },
        { target: 'full', at: 0.1, for: 0.5, to: { alpha: 0, visible: false } },
        fadeIn('lost', 0.25, 0.35),
      ],
    },
  },
})

const HALO = 860

/**
 * The light sinks to 70% of `brightest`, and the one repeat with `yoyo` brings it back, so it ends
 * at the alpha it began with. `breath(0.2)` goes from 0.2 to 0.14 and back.
 */
const breath = (brightest: number) => ({
  steps: [
    {
      target: 'light',
      for: 2.4,
      from: { alpha: brightest },
      to: { alpha: brightest * 0.7 },
      ease: 'sineInOut',
      repeat: 1,
      yoyo: true,
    },
  ] satisfies StepDef[],
})

/**
 * The cut follows from the layout in `content`. The halo's top lies at -270 - 190 = -460 there, so
 * its full 860 pixels would end at 400, below the panel's edge at 374. Without the lowest 20%, 172
 * pixels, it ends at 228, behind the panel.
 */
const halo = component(HALO, HALO, {
  children: box({
    name: 'light',
    w: HALO,
    h: HALO,
    touchable: false,
    fill: 'radial-gradient(closest-side,rgba(255,246,222,.34) 35%,rgba(255,246,222,.1) 65%,transparent)',
    // Cuts off the light that would otherwise be visible below the panel with the scores.
    clip: 'inset(0 0 20% 0)',
  }),
  transitions: { ani_jsquan: breath(1), ani_siquan: breath(0.2) },
})

/**
 * The halo is larger than this component, so its offset is negative: (480 - 860) / 2 = -190 puts
 * both centres on one point. It comes first in order to lie behind the moon. `win` and `lose` fade
 * in the halo only; the moon's motion is in its own transitions.
 */
const background = component(MOON, MOON, {
  children: [
    {
      kind: 'skeleton',
      name: 'spine_Quan',
      url: 'ui://gEnd/halo',
      x: (MOON - HALO) / 2,
      y: (MOON - HALO) / 2,
      w: HALO,
      h: HALO,
    },
    { kind: 'skeleton', name: 'spine_ji', url: 'ui://gEnd/moon', ...whole },
  ],
  transitions: {
    win: { steps: [fadeIn('spine_Quan', 0.3, 0.4)] },
    lose: { steps: [fadeIn('spine_Quan', 0.1, 0.5)] },
  },
})

const ROW = { w: 868, h: 72 }
const own = { identity: ['me'] }
/**
 * Together with `own` this covers each page of `identity` once, so a child limited to one of them
 * never shows along with a child limited to the other.
 */
const others = { identity: ['rival', 'partner'] }
const PLACES = ['1', '2', '3', '4']
/**
 * Runs parallel to `PLACES`: the index of a phase picks its rank, so rank 1 gets phase 4 and rank
 * 4 gets phase 1. Both lists must keep the same length and order.
 */
const PHASES = [4, 3, 2, 1] as const

/**
 * The words beside a player's score, by the number `state`. They say why the score isn't what the multiplier makes it:
 * it is capped, the table played for him, or he is broke.
 */
const STATES = ['', '封顶', '托管', '破产', '托管 破产', '托管 封顶']

/**
 * The index in `STATES` is the page, so state 4 shows '托管 破产'. State 0 has no words and is left
 * out of `pages`. That list is written by hand, so a new entry in `STATES` needs its page added
 * here too. The frame finds its text by the same `name`.
 */
const stateTag = (name: string, place: Place = {}): Children => [
  box({ w: 106, h: 28, radius: 8, line: '1.5px solid rgba(191,207,196,.5)', ...around(name) }),
  text(name, {
    x: 5,
    w: 96,
    h: 28,
    hug: 0,
    size: type.tag,
    color: color.second,
    ...place,
    pages: { state: ['1', '2', '3', '4', '5'] },
    on: { state: Object.fromEntries(STATES.map((words, state) => [state, { text: words }])) },
  }),
]

/**
 * Only the icon is drawn, but the touch area is much wider. In a row it spans 452 to 588 and so
 * takes in the multiplier at 472 to 552 as well as the icon.
 */
const rateButton = component(136, 48, {
  as: 'button',
  button: { label: '倍数明细' },
  children: icon('info', { x: 106, y: 12, size: 24 }),
})

/**
 * The controllers work independently: `identity` sets sizes, colours and which children exist for
 * the player's own row, `rank` fills in the place and its moon, and `result` dims a lost score. A
 * child with pages for two controllers needs both to match, so the coin shows only in the own row
 * when the stake is coins. Two state tags are needed because the own row has its tag under the
 * name and the others beside it. The multiplier details start at 69, near the row's foot, and hang
 * down over what follows.
 */
const row = component(ROW.w, ROW.h, {
  opaque: true,
  controllers: {
    identity: ['rival', 'me', 'partner'],
    rank: PLACES,
    state: STATES.map((_, state) => String(state)),
    result: ['win', 'lose'],
    rateTip: ['hidden', 'shown'],
    stake: ['coins', 'points'],
  },
  children: [
    box({ ...look.rowLit, y: -13, w: ROW.w, h: 98, pages: own }),
    box({ ...look.row, w: ROW.w, h: 1, pages: others }),
    number('txt_Rank', {
      x: 16,
      w: 44,
      h: ROW.h,
      high: 30,
      align: 'center',
      color: color.rice,
      on: {
        identity: { me: { size: 50 } },
        rank: Object.fromEntries(
          PLACES.map((place) => [place, { text: place, ...(place === '1' && { color: color.won }) }]),
        ),
      },
    }),
    PHASES.map((phase, place) =>
      moonPhase(phase, {
        x: 65,
        y: 17,
        w: 38,
        pages: { rank: [PLACES[place]!] },
        ...(place === 0 && { color: color.won }),
        on: { identity: { me: { x: 64, y: 12, w: 48, h: 48 } } },
      }),
    ),
    label('对手', {
      x: 134,
      w: 60,
      h: ROW.h,
      align: 'center',
      color: color.second,
      on: { identity: { me: { text: '我', color: color.text, size: 22 }, partner: { text: '队友' } } },
    }),
    text('txt_Name', {
      x: 212,
      w: 168,
      h: ROW.h,
      hug: 0,
      size: type.value,
      fit: 'ellipsis',
      on: { identity: { me: { size: 26 } } },
    }),
    placed(
      { x: 390, y: 22, pages: others },
      stateTag('txt_State', { relations: [{ to: 'txt_Name', sides: ['left-right'] }] }),
    ),
    placed({ x: 212, y: 52, pages: own }, stateTag('txt_OwnState')),
    label('倍数', { x: 426, w: 44, h: ROW.h, color: color.second, ...beside('txt_Rate'), pages: own }),
    text('txt_Rate', {
      x: 472,
      w: 80,
      h: ROW.h,
      hug: 0,
      size: 22,
      align: 'right',
      color: color.second,
      on: { identity: { me: { size: 26, color: color.text } } },
    }),
    part('btn_TipTimes', rateButton, { x: 452, y: 12, pages: own }),
    picture(currencies.bean, {
      x: 604,
      y: 17,
      w: 38,
      h: 38,
      ...beside('txt_Score'),
      pages: { ...own, stake: ['coins'] },
    }),
    number('txt_Score', {
      x: 656,
      w: 186,
      h: ROW.h,
      hug: 0,
      high: 35,
      align: 'right',
      color: color.won,
      on: { ...onPages(own, { size: 60 }), result: { lose: { color: color.second } } },
    }),
    part('comp_TipRate', 'ui://gEnd/TipRateComp', { x: 422, y: 69, pages: { rateTip: ['shown'] } }),
  ],
})

/**
 * Each key names the text that receives the value, and the order of the entries is the order of
 * the lines. They start at 12, 52, 92 and 132, so the last ends at 172, just above the rule at
 * 174. A fifth entry would run into the total.
 */
const FACTORS = { txt_Bombs: '炸弹', txt_KouType: '名次', txt_RateSelf: '我的加倍', txt_RateRival: '对手加倍' }

/**
 * In the own row this ends at 39 + 69 + 234 = 342, still inside the panel's 374. The 148 given to
 * `slip` lies at 422 + 148 = 570 in the row, the middle of the info icon.
 */
const rates = component(236, 234, {
  controllers: { result: ['0', '1', '2', '3'] },
  children: [
    slip(236, 234, { x: 148, y: 1 }),
    Object.entries(FACTORS).map(([name, words], line) =>
      placed({ y: 12 + line * 40 }, [
        label(words, { x: 20, h: 40, color: color.inkSecond }),
        text(name, { x: 110, w: 106, h: 40, align: 'right', color: color.ink }),
      ]),
    ),
    box({ x: 20, y: 174, w: 196, h: 1, fill: 'rgba(27,34,38,.25)' }),
    label('总倍数', { x: 20, y: 180, h: 44, bold: true, color: color.ink }),
    text('txt_RateTotal', { x: 96, y: 180, w: 120, h: 44, size: 26, bold: true, align: 'right', color: color.red }),
  ],
})

const PLATE = { w: 920, h: 374 }
/**
 * The first row has 85 pixels and the others 72, because the lit ground of the player's own row
 * reaches from 26 to 124, exactly where the next row begins. The own row therefore has to be
 * `player0`.
 */
const ROW_TOPS = [39, 124, 196, 268]

/**
 * Reversing happens after the names are given, so `player0` stays the top row and only the drawing
 * order changes. In `show` the rows follow each other by 0.06 seconds: the first starts at 0.08
 * and the last at 0.26, ending at 0.46.
 */
const content: ComponentDef = component(PLATE.w, PLATE.h, {
  controllers: { result: ['win', 'lose'] },
  children: [
    part('comp_Bg', 'ui://gEnd/BgComp', { x: (PLATE.w - MOON) / 2, y: -30 - MOON / 2, touchable: false }),
    plate(PLATE),
    // The player's own row is drawn last, because the details of his multiplier hang over the other rows.
    ROW_TOPS.map((y, place) => part(`player${place}`, 'ui://gEnd/PlayerInfoItemComp', { x: 26, y })).toReversed(),
  ],
  transitions: {
    show: {
      steps: ROW_TOPS.map((_, place) => ({
        target: `player${place}`,
        at: 0.08 + 0.06 * place,
        for: 0.2,
        from: { dy: 18, alpha: 0 },
        to: { dy: 0, alpha: 1 },
      })),
    },
  },
})

/**
 * Shared by the button and the dark box behind it, so that they move together. On the pages `box`
 * and `team` there is no `btn_Change`, and the exit moves from 562 to 732 to fill its place.
 */
const exit = { x: 562, y: 618, w: 150, h: 72, on: onPages({ type: ['box', 'team'] }, { x: 732 }) }

const window = component(screen.w, screen.h, {
  controllers: { type: ['normal', 'box', 'team'] },
  children: [
    box({ name: 'graph_Di', w: screen.w, h: screen.h, fill: 'rgba(4,26,29,.45)', relations: stretched }),
    placed({ relations: [{ sides: ['center-center', 'middle-middle'] }] }, [
      part('comp_Content', 'ui://gEnd/ContentComp', { x: 222, y: 206 }),
      part('activity_list', component(330, 90), { x: 222, y: 614 }),
      // A dark background for the button, because cards may lie behind it.
      box({ ...exit, radius: radius.button, fill: color.night }),
      button('btn_Exit', '返回', { kind: 'quiet', ...exit }),
      button('btn_Change', '换桌', { kind: 'second', x: 732, y: 618, w: 150, h: 72, pages: { type: ['normal'] } }),
      button('btn_Again', '继续', { x: 902, y: 614, w: 240, h: 80, size: 34 }),
    ]),
  ],
  transitions: { show: { steps: [{ for: 0.1, from: { alpha: 0 }, to: { alpha: 1 } }] } },
})

const teamInvite = dialog(620, 340, {
  title: '组队邀请',
  children: [
    label('队友邀请你继续游戏', { x: 40, y: 96, w: 540, h: 120, size: 26, align: 'center' }),
    button('btn_refuse', '拒绝', { x: 90, y: 236, w: 208, kind: 'quiet' }),
    button('btn_continue', '继续', { x: 322, y: 236, w: 208 }),
  ],
})

export const result = {
  TeamInviteComp: teamInvite,
  GameEndResultComp: window,
  ContentComp: content,
  BgComp: background,
  PlayerInfoItemComp: row,
  TipRateComp: rates,
  moon,
  halo,
}
