import type { ComponentDef, RelationDef } from '../../../src/platform/ui/package'
import {
  around,
  avatar,
  box,
  button,
  color,
  component,
  dialog,
  faces,
  icon,
  iconButton,
  label,
  loader,
  look,
  number,
  part,
  picture,
  placed,
  radius,
  screen,
  slider,
  tableTop,
  text,
  type,
} from '../../kit'
import { allCards, replayCards } from './replay-cards'
import { pinned } from './table'
import { cardsLeft } from './table-seats'

const CENTRE = screen.w / 2
/**
 * The height of the bar at the bottom. The bar, the menu and the step counter share it, so they
 * have to change together.
 */
const RAIL = 76
/**
 * Also decides where the card count and the finishing place stand, because both are laid out
 * behind a name of this full width.
 */
const LONGEST_NAME = 158
const atFoot = pinned('width', 'bottom-bottom')

/**
 * A seat in the replay. Beside the player's picture, towards the middle of the table, are his name and the number of
 * his cards, or the place in which he has finished.
 */
function seat({ size, leftwards }: { size: number; leftwards?: boolean }): ComponentDef {
  // The left edge of something `w` wide that lies `distance` pixels from the picture, on either
  // side. With a picture of 56, a name of 158 at distance 14 starts at 70, or at -172 when the
  // seat runs leftwards, so that it ends at -14.
  const from = (distance: number, w: number) => (leftwards ? -distance - w : size + distance)
  // Ties to the edge of the name that is farther from the picture. A short name shrinks, and what
  // stands behind it moves up with that edge instead of leaving a gap.
  const relations: RelationDef[] = [{ to: 'txt_nickname', sides: [leftwards ? 'left-left' : 'left-right'] }]
  // The distance of 184 is the name's own 14 and 158 plus a gap of 12. For a picture of 56 the
  // finishing place therefore starts at 240, or at -278 when leftwards.
  const behindName = (w: number) => from(LONGEST_NAME + 26, w)
  const middle = size / 2
  // Only the picture counts for the size; name, count and finishing place stick out of it, to the
  // left even at negative x. The glow and `loader_rank` start hidden, and the transitions change
  // only their alpha and scale, so they must also be made visible for `blink` and `pop` to be
  // seen.
  return component(size, size, {
    children: [
      box({
        name: 'blink',
        w: size,
        h: size,
        radius: radius.button,
        shadow: `0 0 14px 7px ${color.dot}`,
        visible: false,
      }),
      avatar('loader_head', { size }),
      text('txt_nickname', {
        x: from(14, LONGEST_NAME),
        w: LONGEST_NAME,
        h: size,
        hug: 0,
        bold: true,
        fit: 'ellipsis',
        align: leftwards ? 'right' : 'left',
      }),
      placed({ relations }, cardsLeft({ x: behindName(34) + (leftwards ? 0 : 5), y: middle - 22 })),
      loader('loader_rank', {
        x: behindName(94),
        y: middle - 19,
        w: 94,
        h: 38,
        pivot: [0.5, 0.5],
        visible: false,
        relations,
      }),
      loader('loader_double', { x: leftwards ? -12 : size - 26, y: -3, w: 38, h: 28 }),
    ],
    transitions: {
      blink: {
        steps: [
          { target: 'blink', for: 1.4, from: { alpha: 0 }, to: { alpha: 1 }, ease: 'sineOut', repeat: -1, yoyo: true },
        ],
      },
      pop: { steps: [{ target: 'loader_rank', for: 0.3, from: { scale: 0 }, to: { scale: 1 }, ease: 'backOut' }] },
    },
  })
}

/**
 * `margin` is the space on both sides of the text, which leaves 276 of the 320 pixels for it.
 */
const SCORE = { w: 320, h: 56, margin: 22 }

/**
 * A player's score at the end of the replay. With `align` its left edge, its middle or its right edge stays at the
 * component's origin, however long the score is.
 */
function score(align: 'left' | 'center' | 'right'): ComponentDef {
  const { w, h, margin } = SCORE
  // Serves both as the share of the width that lies left of the origin and as the horizontal
  // pivot. For `right` the badge starts at -320 and ends at 0, and scaling leaves that right edge
  // in place.
  const side = { left: 0, center: 0.5, right: 1 }[align]
  // Both outcomes get the same fill and radius from here and differ only in the colour of the
  // line.
  const ground = (line: string) => ({ fill: 'rgba(8,32,35,.94)', radius: radius.pill, line: `1.5px solid ${line}` })
  const badge = component(w, h, {
    controllers: { type: ['win', 'lose'] },
    children: [
      box({
        w,
        h,
        ...ground('rgba(243,192,92,.6)'),
        ...around('txt_score'),
        on: { type: { lose: { style: ground('rgba(248,238,214,.2)') } } },
      }),
      text('txt_score', {
        x: margin,
        w: w - 2 * margin,
        h,
        hug: 0,
        align,
        size: 32,
        bold: true,
        markup: true,
        color: color.won,
        on: { type: { lose: { color: color.second } } },
      }),
    ],
  })
  // The badge sits in an outer component without size, so `rise` can move it from 30 to 0 while
  // the seat's own position and relations stay untouched. The swelling to 1.2 takes 0.1 seconds
  // and the return 0.25, which ends together with the rise at 0.35. Writing `0 - side * w` gives a
  // plain 0 for `left`, where `-side * w` would give negative zero.
  return component(0, 0, {
    children: [part('badge', badge, { x: 0 - side * w, pivot: [side, 0.5] })],
    transitions: {
      rise: {
        steps: [
          { target: 'badge', for: 0.35, from: { y: 30 }, to: { y: 0 } },
          { target: 'badge', for: 0.1, from: { scale: 1 }, to: { scale: 1.2 } },
          { target: 'badge', at: 0.1, for: 0.25, to: { scale: 1 }, ease: 'sineInOut' },
        ],
      },
    },
  })
}

/** The place of the player's own score. If he still has cards, the score stands beside them, at his seat. */
const ownScore = { x: CENTRE, y: 530, on: { own_hand: { held: { x: 180, y: 626 } } } }

/**
 * The seats, by view. `rabbit` is a picture that marks a player who has no cards left. `headTies` are the relations of
 * the player's own picture, `relations` those of the rabbit and of the score.
 */
const SEATS = [
  {
    player: 'replayOwnPlayerComp',
    head: { x: 16, y: 704 },
    headTies: pinned('bottom-bottom'),
    rabbit: { x: CENTRE - 38, y: 598 },
    badge: 'comp_mid',
    score: ownScore,
    relations: pinned('center-center', 'bottom-bottom'),
  },
  {
    player: 'replayRightPlayerComp',
    head: { x: 1288, y: 94 },
    headTies: pinned('right-right'),
    rabbit: { x: 1250, y: 174 },
    badge: 'comp_right',
    score: { x: screen.w - 20 },
    relations: pinned('right-right'),
  },
  {
    player: 'replayPlayerComp',
    head: { x: 583, y: 6 },
    headTies: pinned('center-center'),
    rabbit: { x: CENTRE - 38, y: 72 },
    badge: 'comp_mid',
    score: { x: CENTRE, y: 174 },
    relations: pinned('center-center'),
  },
  {
    player: 'replayPlayerComp',
    head: { x: 20, y: 94 },
    headTies: [],
    rabbit: { x: 26, y: 174 },
    badge: 'comp_left',
    score: { x: 20 },
    relations: [],
  },
]

/**
 * The index in `SEATS` is the view and becomes the number in the three names. Inside this callback
 * `score` is the place of the badge from `SEATS`, not the function above that builds it.
 */
const seats = SEATS.map(({ player, head, headTies, rabbit, badge, score, relations }, view) => [
  part(`comp_player_${view}`, `ui://gMain/${player}`, {
    ...head,
    touchable: false,
    relations: headTies,
  }),
  picture('kit/art/rabbit-cut.svg', {
    name: `comp_rankPos_${view}`,
    ...rabbit,
    w: 88,
    h: 88,
    color: '#8CC7B8',
    visible: false,
    relations,
  }),
  part(`comp_endScore_${view}`, `ui://gMain/${badge}`, { ...score, visible: false, touchable: false, relations }),
])

/**
 * The position in the list doubles as the page name: `play` shows on page 0 and `pause` on page 1,
 * so the order of the two icons matters.
 */
const playOrPause = component(68, 68, {
  as: 'button',
  button: { mode: 'check', label: '自动播放' },
  controllers: { playing: ['0', '1'] },
  children: [
    box({ ...faces.main.up, w: 68, h: 68, radius: radius.pill }),
    (['play', 'pause'] as const).map((name, page) =>
      icon(name, { x: 14, y: 14, color: color.goldInk, pages: { playing: [String(page)] } }),
    ),
  ],
})

/** The place of the menu, to the right of the player's own seat. */
const MENU = { x: 344, w: screen.w - 344 }

/**
 * When the window gets wider, the slider takes up the extra width, while the step counter and the
 * speed button keep their distance from the right edge. That preserves the 24 pixels between the
 * slider's end at 772 and the counter at 796. The buttons of 52 stand at y 12, which centres them
 * in the bar of 76.
 */
const menu = component(MENU.w, RAIL, {
  opaque: true,
  children: [
    iconButton('btn_reStart', 'restart', { x: 8, y: 12, size: 52, button: { label: '重新播放' } }),
    iconButton('btn_last', 'step-back', { x: 68, y: 12, size: 52, button: { label: '上一步' } }),
    part('btn_playOrPause', playOrPause, { x: 128, y: 0 }),
    iconButton('btn_next', 'step-next', { x: 204, y: 12, size: 52, button: { label: '下一步' } }),
    slider('slider_Progress', { x: 292, y: 6, w: 480, h: 64, relations: pinned('width') }),
    placed({ relations: pinned('right-right') }, [
      text('txt_steps', { x: 796, w: 116, h: RAIL, size: 22, align: 'center' }),
      button('btn_speed', 'x1', { kind: 'lacquer', x: 920, y: 12, w: 84, h: 52, size: type.value }),
    ]),
  ],
})

/**
 * A plain list of children, not a component, so its `bombs` pages work only inside a component
 * that has that controller, as `replayMain` does. On page 1 the panel grows from 110 to 206 and
 * ends at 222, which takes in the multiplier that ends at 215.
 */
const levelPlate = [
  box({ ...look.panel, x: 16, y: 14, w: 110, h: 60, radius: radius.button, on: { bombs: { 1: { w: 206 } } } }),
  label('级牌', { x: 30, y: 14, h: 60, size: 18, color: color.second }),
  box({ ...look.paper, x: 74, y: 23, w: 36, h: 42, radius: 6 }),
  box({ x: 74, y: 23, w: 36, h: 4, radius: '6px 6px 0 0', fill: color.darkGold }),
  number('lbl_LevelCard', { x: 76, y: 25, w: 32, h: 40, high: 25, align: 'center', color: color.red }),
  placed({ y: 14, pages: { bombs: ['1'] } }, [
    label('倍数', { x: 128, h: 60, size: 18, color: color.second }),
    number('lbl_bombDoube', { text: '1', x: 171, w: 44, h: 60, high: 27, color: color.won }),
  ]),
]

const MOON = { w: 240, h: 240 }

/**
 * Just one of the two groups shows, according to `type`. The crescent is 336 wide in a component
 * of 240, so it starts at -48 and sticks out by 48 on every side.
 */
const outcome = component(MOON.w, MOON.h, {
  controllers: { type: ['win', 'lose'] },
  children: [
    placed({ pages: { type: ['win'] } }, [
      box({ ...look.fullMoon, ...MOON }),
      picture('kit/art/title-win.svg', { x: 28, y: 70, w: 184, h: 100, color: color.ink }),
    ]),
    placed({ pages: { type: ['lose'] } }, [
      picture('game218/art/crescent-thin.svg', { x: -48, y: -48, w: 336, h: 336 }),
      picture('kit/art/title-lose.svg', { x: 38, y: 78, w: 156, h: 88, color: color.text }),
    ]),
  ],
})

/**
 * Later children lie over earlier ones, so the order in `replayMain` matters: the result comes
 * before the cards, and the seats with their scores come after them. `bombs` and `own_hand` must
 * stay on this component, because the level plate, the result and the own score are its direct
 * children and react to them. The `outcome` transition swells the result to 1.2 and settles it at
 * 1 after 0.4 seconds.
 */
export const replay = {
  replayMain: component(screen.w, screen.h, {
    opaque: true,
    controllers: { bombs: ['0', '1'], own_hand: ['empty', 'held'] },
    children: [
      tableTop(),
      box({ ...look.tableBar, y: screen.h - RAIL, w: screen.w, h: RAIL, relations: atFoot }),
      levelPlate,
      // The picture that says who has won. It lies behind the cards that the losers still have.
      part('comp_gameEnd', outcome, {
        x: CENTRE - 120,
        y: 262,
        pivot: [0.5, 0.5],
        visible: false,
        touchable: false,
        on: { own_hand: { held: { y: 226 } } },
        relations: pinned('center-center', 'middle-middle'),
      }),
      allCards,
      seats,
      part('comp_ReplayMenu', 'ui://gMain/replayMenuComp', { x: MENU.x, y: screen.h - RAIL, relations: atFoot }),
      // The two buttons below keep to the left of "safe", the menu that a mini-game host shows in the corner.
      part('safe', 'ui://gCommon/MenuSafeComp', { x: screen.w, relations: pinned('right-right') }),
      placed({ y: 14, relations: [{ to: 'safe', sides: ['left-left'] }] }, [
        iconButton('btn_replayInfo', 'info', { x: 1224, size: 56, button: { label: '对局信息' } }),
        iconButton('btn_exit', 'exit', { x: 1292, size: 56, button: { label: '退出' } }),
      ]),
    ],
    transitions: {
      outcome: {
        steps: [
          { target: 'comp_gameEnd', for: 0.2, from: { scale: 0 }, to: { scale: 1.2 } },
          { target: 'comp_gameEnd', at: 0.2, for: 0.2, to: { scale: 1 }, ease: 'quadIn' },
        ],
      },
    },
  }),

  replayInfoWin: dialog(660, 336, {
    title: '对局信息',
    children: [
      text('txt_endTime', { x: 40, y: 102, w: 580, h: 38, size: type.value, align: 'center' }),
      box({ ...look.field, x: 40, y: 156, w: 580, h: 60 }),
      text('txt_uuid', { x: 56, y: 156, w: 548, h: 60, size: type.value, align: 'center', color: color.second }),
      button('btn_copy', '复制对局号', { x: 220, y: 238, w: 220 }),
    ],
  }),

  replayMenuComp: menu,
  replayPlayerComp: seat({ size: 56 }),
  replayRightPlayerComp: seat({ size: 56, leftwards: true }),
  replayOwnPlayerComp: seat({ size: 52 }),
  comp_left: score('left'),
  comp_mid: score('center'),
  comp_right: score('right'),
  ...replayCards,
}
