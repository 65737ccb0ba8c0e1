import type { ComponentDef, Pivot, RelationDef } from '../../../src/platform/ui/package'
import {
  around,
  box,
  button,
  color,
  component,
  loader,
  look,
  number,
  part,
  radius,
  screen,
  stretched,
  type,
} from '../../kit'
import takeOver from '../spine/jiefeng'
import { middleX, pill, type Seat, seats, ties } from './play-places'

const CENTRE = screen.w / 2
const MIDDLE: Pivot = [0.5, 0.5, true]
const atFoot: RelationDef[] = [{ sides: ['width', 'bottom-bottom'] }]
const footCentre: RelationDef[] = [{ sides: ['center-center', 'bottom-bottom'] }]
const centred: RelationDef[] = [{ sides: ['center-center'] }]

const word = (words: string, ink: string = color.text) => pill(words, { h: 52, size: type.button, ink })

// The buttons for the player's turn. Each page of "btn_state" shows some of them, with the clock to their left.

const PANEL = { w: 600, h: 64 }
const BUTTON = 148
const [LEAD, FOLLOW, CANNOT, NONE, TRIBUTE, RETURN] = ['0', '1', '2', '3', '4', '5'] as const
const ALONE = (PANEL.w - BUTTON) / 2
const on = (...pages: string[]) => ({ w: BUTTON, pages: { btn_state: pages } })
const whenLeading = (x: number) => ({ btn_state: { [LEAD]: { x } } })

const buttons = component(PANEL.w, PANEL.h, {
  controllers: { btn_state: [LEAD, FOLLOW, CANNOT, NONE, TRIBUTE, RETURN] },
  children: [
    part('clock_pos', component(0, 0), {
      x: ALONE - 42,
      y: PANEL.h / 2,
      on: { btn_state: { [LEAD]: { x: 140 }, [FOLLOW]: { x: 60 } } },
    }),
    part('tip_pos', component(0, 0), { x: ALONE - 205, y: PANEL.h / 2 }),
    button('btn_no_out', '不出', { kind: 'quiet', x: 102, ...on(FOLLOW) }),
    button('btn_tip_card', '提示', { kind: 'second', x: 262, ...on(LEAD, FOLLOW), on: whenLeading(182) }),
    button('btn_out_card', '出牌', { x: 422, ...on(LEAD, FOLLOW), on: whenLeading(342) }),
    button('btn_can_not_out', '要不起', { kind: 'second', x: ALONE, ...on(CANNOT) }),
    button('btn_jingong', '进贡', { x: ALONE, ...on(TRIBUTE) }),
    button('btn_huangong', '还贡', { x: ALONE, ...on(RETURN) }),
  ],
})

// A dark cover over the player's hand, while the table plays for him or when he has no cards that beat the last play.

const COVER = { y: 420, h: 288 }

const cover = (dark: number, child: ComponentDef['children'][number]) =>
  component(screen.w, COVER.h, {
    opaque: true,
    children: [
      box({
        w: screen.w,
        h: COVER.h,
        fill: `linear-gradient(180deg,rgba(4,15,17,0),rgba(4,15,17,${dark}) 36%)`,
        relations: stretched,
      }),
      child,
    ],
  })

const notice = (words: string) => pill(words, { h: 46, size: 22, ink: color.text, ground: 'rgba(4,15,17,.86)' })

const autoPlay = cover(0.72, button('btn_cancel', '取消托管', { x: CENTRE - 100, y: 164, w: 200, relations: centred }))
const nothingBeats = cover(
  0.5,
  part('tip', notice('没有牌能大过上家'), { x: CENTRE, y: 238, pivot: MIDDLE, relations: centred }),
)

/**
 * A player's score, which floats up at the end of a hand. Its dark background keeps it readable over cards and effects.
 */
const score = (name: string, ink: string) =>
  part(
    name,
    component(280, 64, {
      children: [
        box({ w: 280, h: 64, radius: radius.pill, fill: 'rgba(4,15,17,.88)', ...around('txt') }),
        number('txt', { x: 24, w: 232, h: 64, hug: 40, high: 34, align: 'center', color: ink }),
      ],
    }),
    { pivot: MIDDLE },
  )

const floatingScore = component(0, 0, {
  children: [score('win', color.won), score('lose', '#DCE8E2')],
  transitions: {
    float: {
      steps: ['win', 'lose'].flatMap((target) => [
        { target, for: 0.33, from: { alpha: 0 }, to: { alpha: 1 } },
        { target, for: 0.33, from: { y: 80 }, to: { y: 0 }, ease: 'quartOut' as const },
        { target, at: 1.53, for: 0.15, to: { alpha: 0 } },
      ]),
    },
  },
})

const spot = (seat: Seat, x: number, y: number) => ({
  x,
  y,
  visible: false,
  touchable: false,
  relations: ties[seat.view],
})

/** The width of five played cards, in pixels. */
const PLAY_WIDE = 204

/**
 * The point at which code shows the effect of a play. The badge with the multiplier hangs below this point, by 50
 * pixels for the player himself and by 20 for the others. For everybody this is 12 pixels below the cards.
 */
const effectAnchor = (seat: Seat) =>
  loader(
    `card_typ_anmi_pos_${seat.view}`,
    spot(seat, middleX(seat, PLAY_WIDE), seat.cardsTop + (seat.view === 0 ? 58 : 88)),
  )

function marks(seat: Seat) {
  const { view, x, side, wordY } = seat
  const words = { ...spot(seat, x, wordY + 26), pivot: [side, 1, true] satisfies Pivot }
  return [
    part(`img_pass_${view}`, word('不出'), words),
    // The player's own "ready" stands lower than his other words, because before a hand the picture of a rabbit is in
    // their place. Like the rabbit, it keeps its distance from the top of the window.
    part(`img_ready_${view}`, word('已准备', color.won), view === 0 ? { ...words, y: 456, relations: ties[2] } : words),
    loader(`loader_double_${view}`, words),
    loader(`loader_xipai_${view}`, { ...words, y: wordY + 86, url: 'ui://gMain/xipai' }),
    part(`clock_pos${view}`, component(0, 0), spot(seat, middleX(seat, 60), wordY)),
    part(
      `reception_pos${view}`,
      component(0, 0, { children: [{ kind: 'skeleton', name: 'jiefeng', url: 'ui://gMain/jiefeng' }] }),
      spot(seat, middleX(seat, 220), wordY),
    ),
  ]
}

/**
 * A player's floating score. The scores of the others appear below the cards that they have left: lower for the rivals,
 * whose cards may take two lines, and higher for the partner (view 2), who has less room below his cards.
 */
const floating = (seat: Seat) =>
  part(
    `floating_score_${seat.view}`,
    floatingScore,
    seat.view === 0
      ? { ...spot(seat, 260, 640), relations: [{ sides: ['bottom-bottom'] }] }
      : spot(seat, middleX(seat, 240), seat.cardsTop + (seat.view === 2 ? 134 : 178)),
  )

const panel = component(screen.w, screen.h, {
  controllers: { tuoguan: ['0', '1'], teammate: ['me', 'mate'], nobig: ['0', '1'] },
  children: [
    seats.map(marks),
    // Effects lie behind all cards, but over the words.
    loader('max_bomb_pos', spot(seats[0]!, CENTRE, 320)),
    seats.map(effectAnchor),
    part('comp_cards', 'ui://gCard/CardsMainComp', { relations: stretched }),
    part('teammate_tip', notice('队友的手牌'), {
      x: CENTRE,
      // At the lower edge of the table. The tools there are hidden by then, and higher up the tip would cover cards.
      y: 738,
      pivot: MIDDLE,
      pages: { teammate: ['mate'] },
      relations: footCentre,
    }),
    part('comp_nobig', nothingBeats, { y: COVER.y, pages: { nobig: ['1'], tuoguan: ['0'] }, relations: atFoot }),
    part('comp_tuoguan', autoPlay, { y: COVER.y, pages: { tuoguan: ['1'] }, relations: atFoot }),
    part('comp_gongpai_tip', 'ui://gMain/GongPaiTipComp', { x: CENTRE, y: 160, visible: false, relations: centred }),
    part('cards_op_sub_comp', buttons, {
      x: CENTRE - PANEL.w / 2,
      y: 387,
      start: { btn_state: NONE },
      pages: { tuoguan: ['0'] },
    }),
    part('comp_jingong', 'ui://gMain/JinGongComp', { visible: false }),
    part('comp_gongpai', 'ui://gMain/GongPaiComp', { touchable: false, relations: stretched }),
    seats.map(floating),
  ],
})

/** The width of the clock, in pixels. Code usually shows it at a scale of 0.8. */

const CLOCK = 75

const clockFace = component(CLOCK, CLOCK, {
  controllers: { cShake: ['0', '1'] },
  children: [
    box({
      w: CLOCK,
      h: CLOCK,
      ...look.moon,
      on: {
        cShake: {
          1: {
            style: {
              ...look.moon,
              radius: radius.pill,
              shadow: `0 0 0 4px ${color.dot},0 0 16px 4px rgba(229,67,47,.6)`,
            },
          },
        },
      },
    }),
    number('txt', {
      w: CLOCK,
      h: CLOCK,
      high: 35,
      align: 'center',
      color: color.ink,
      on: { cShake: { 1: { color: color.red } } },
    }),
  ],
  transitions: {
    shake: {
      steps: [
        { for: 0.04, from: { rotation: 0 }, to: { rotation: -10 } },
        { at: 0.04, for: 0.07, from: { rotation: -10 }, to: { rotation: 10 }, repeat: 3, yoyo: true },
        { at: 0.32, for: 0.06, to: { rotation: 0 } },
      ],
    },
  },
})

export const play = {
  HandCardsOpComp: panel,
  ClockComp: component(screen.w, screen.h, {
    children: [part('comp_clock_node', clockFace, { pivot: MIDDLE, visible: false, touchable: false })],
  }),
  double_type_0: word('不加倍', color.second),
  double_type_1: word('加倍', color.won),
  double_type_2: word('超级加倍', color.won),
  xipai: word('洗牌', color.won),
  jiefeng: takeOver,
}
