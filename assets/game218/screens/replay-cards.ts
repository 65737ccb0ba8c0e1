import { box, color, component, loader, part, screen, stretched, type } from '../../kit'
import { PLAYED_SCALE } from './cards'
import { pill } from './play-places'
import { pinned } from './table'

// The open hands and the plays in the replay of a hand.

const SMALL = { w: 64, h: 48, radius: 6 }
const LINE = '0 0 0 1px #B9A57C,-1px -1px 3px rgba(0,0,0,.25)'
const onOff = ['0', '1']
const onWild = { 1: { color: '#FFF3D8' } }

/**
 * A card of the open hands. Rank and suit are in its left 24 pixels, which stay visible under the next card of a row.
 */
export const smallCard = component(SMALL.w, SMALL.h, {
  controllers: { cJoker: onOff, cWild: onOff, cMain: onOff },
  children: [
    box({
      ...SMALL,
      fill: 'linear-gradient(180deg,#FFFDF4,#FCF6E6 32%,#F1E4C6)',
      shadow: LINE,
      on: { cWild: { 1: { style: { fill: 'linear-gradient(180deg,#D8402F,#A3211A)', radius: 6, shadow: LINE } } } },
    }),
    box({ w: SMALL.w, h: 3.5, radius: '6px 6px 0 0', fill: color.darkGold, pages: { cMain: ['1'] } }),
    loader('loader_value', {
      x: 4,
      y: 3.5,
      w: 19,
      h: 15,
      fit: 'fill',
      on: { cWild: onWild, cJoker: { 1: { x: 24, y: 8, w: 29, h: 14 } } },
    }),
    loader('loader_flower_small', { x: 4, y: 19, w: 10, h: 10, pages: { cJoker: ['0'] }, on: { cWild: onWild } }),
    loader('loader_flower_big', { x: 29, y: 7, w: 20, h: 20, on: { cWild: onWild, cJoker: { 1: { x: 3, y: 5 } } } }),
    // Code needs these two children. They stay hidden, because small cards show neither the player's card frame nor the
    // name of a combination.
    loader('graph_frame', { visible: false }),
    part('label_cardtag', component(0, 0), { visible: false }),
  ],
})

const PLAY = { w: 720, h: 128 }
const WIDE = PLAY.w * PLAYED_SCALE
const FROM_EDGE = 232

/**
 * By view, where a play lies. `side` says which part of the play is at `x`: its left edge (0), its middle (0.5) or its
 * right edge (1). `y` is the top of the cards.
 */
const PLAYS = [
  { side: 0.5, x: screen.w / 2, y: 330, relations: pinned('center-center', 'middle-middle') },
  { side: 1, x: screen.w - FROM_EDGE, y: 322, relations: pinned('right-right') },
  { side: 0.5, x: screen.w / 2, y: 216, relations: pinned('center-center') },
  { side: 0, x: FROM_EDGE, y: 322, relations: [] },
]

const pass = pill('不出', { h: 52, size: type.button, ink: color.text })

const layerOutCards = component(screen.w, screen.h, {
  children: [
    PLAYS.map(({ side, x, y, relations }, view) =>
      part(`img_pass_${view}`, pass, { x, y: y + 22, pivot: [side, 0, true], visible: false, relations }),
    ),
    // The effect of a bomb rises behind the bomb's cards, but over the words.
    part('ani_pos', component(0, 0)),
    PLAYS.map(({ side, x, y, relations }, view) => [
      part(`comp_outCard_${view}`, 'ui://gMain/replayOutCards', {
        // A card's face begins 6 pixels below the top of its node.
        x: x - side * WIDE,
        y: y - 6 * PLAYED_SCALE,
        scale: PLAYED_SCALE,
        relations,
      }),
      {
        kind: 'skeleton',
        name: `sp_jiefeng_${view}`,
        url: 'ui://gMain/jiefeng',
        x: x + (0.5 - side) * 220,
        y: y + 48,
        visible: false,
        relations,
      },
    ]),
    part('comp_maxBombPos', component(0, 0), {
      x: screen.w / 2,
      y: 340,
      relations: pinned('center-center', 'middle-middle'),
    }),
  ],
})

const OWN = { w: 1500, h: 140, scale: 0.75 }
const OTHER = { w: 840, h: 48 }
const SIDE_SCALE = 1.15

const other = (view: number, place: Parameters<typeof part>[2]) =>
  part(`comp_handCards_${view}`, 'ui://gMain/compOtherCards', { touchable: false, ...place })

export const allCards = [
  other(1, { x: screen.w - 20 - OTHER.w * SIDE_SCALE, y: 164, scale: SIDE_SCALE, relations: pinned('right-right') }),
  other(2, { x: (screen.w - OTHER.w) / 2, y: 66, relations: pinned('center-center') }),
  other(3, { x: 20, y: 164, scale: SIDE_SCALE }),
  part('comp_handCards_0', 'ui://gMain/compMainViewCards', {
    x: (screen.w - OWN.w * OWN.scale) / 2,
    y: 585,
    scale: OWN.scale,
    touchable: false,
    relations: pinned('center-center', 'bottom-bottom'),
  }),
  part('comp_allOutCards', 'ui://gMain/layerOutCards', { touchable: false, relations: stretched }),
]

export const replayCards = {
  compMainViewCards: component(OWN.w, OWN.h),
  compOtherCards: component(OTHER.w, OTHER.h),
  replayOutCards: component(PLAY.w, PLAY.h),
  layerOutCards,
}
