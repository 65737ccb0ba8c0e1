import { box, color, component, icon, look, part, radius, screen, stretched, vipMark } from '../../kit'
import { PLAYED_SCALE } from './cards'
import { middleX, pill, type Seat, seats, ties } from './play-places'

const CARD = { w: 100 * PLAYED_SCALE, h: 128 * PLAYED_SCALE }

/**
 * The tips, by `GongPaiTipState`. They don't say to whom a card goes, because that isn't always a rival: if partners
 * came first and last, they exchange cards with each other.
 */
const TIPS = ['选一张最大的牌进贡', '选一张10以内的牌还贡', '等待进贡', '等待还贡']

const tip = component(0, 0, {
  controllers: { cState: TIPS.map((_, page) => String(page)) },
  children: TIPS.map((words, page) =>
    part(`tip_${page}`, pill(words, { h: 46, size: 22, ink: color.text }), {
      pivot: [0.5, 0.5, true],
      pages: { cState: [String(page)] },
    }),
  ),
})

const lit = component(CARD.w, CARD.h, {
  children: [
    box({ ...CARD, radius: 8, shadow: '0 0 0 4px #F0A92F,0 0 14px 4px rgba(255,190,60,.5)' }),
    box({ ...look.bar, x: 23, y: 78, w: 30, h: 30, radius: radius.pill, shadow: '0 0 0 2px #1A110F' }),
    icon('check-bold', { x: 28, y: 83, size: 20, color: color.goldInk }),
  ],
})

const cell = component(CARD.w, CARD.h, {
  opaque: true,
  children: [
    part('compCard', 'ui://gCard/OutCardNodeComp', { y: -6 * PLAYED_SCALE, scale: PLAYED_SCALE }),
    part('img_selected', lit, { visible: false }),
    vipMark('img_cardnum', 'x2', { x: 48, y: -8 }),
  ],
})

/**
 * The cards among which the player chooses his tribute. Code moves the visible cards together and makes the background
 * as wide as they are.
 */
const chooser = component(115, 116, {
  children: [
    box({ ...look.panel, name: 'bg', w: 115, h: 116, relations: stretched }),
    [1, 2, 3, 4, 5].map((suit) => part(`compCard_${suit}`, 'ui://gMain/GongPaiTipCardComp', { x: 20, y: 10 })),
  ],
})

/**
 * By view, where the card of the tribute starts if this player gives it, and where it ends if he gets it: at his
 * picture, or for the player himself (view 0) in his hand.
 */
const HOMES = [
  { x: screen.w / 2, y: 620 },
  { x: screen.w - 64, y: 175 },
  { x: screen.w / 2 - 78, y: 47 },
  { x: 64, y: 175 },
]

/**
 * Where a card of the tribute lies on the table. The partner's card lies beside his name, because the tip is below him.
 */
const placeOf = (seat: Seat) =>
  seat.view === 2 ? { x: screen.w / 2 + 140, y: 62 } : { x: middleX(seat, CARD.w), y: seat.cardsTop + CARD.h / 2 }

const display = component(screen.w, screen.h, {
  children: seats.map((seat) => {
    const relations = ties[seat.view]
    return [
      part(`card_pos_${seat.view}`, component(0, 0), { ...placeOf(seat), relations }),
      part(`card_play_${seat.view}`, component(0, 0), { ...HOMES[seat.view], relations }),
      part(`card_${seat.view}`, 'ui://gCard/OutCardNodeComp', { pivot: [0.5, 0.5, true], visible: false }),
    ]
  }),
})

export const tribute = { GongPaiTipComp: tip, GongPaiTipCardComp: cell, JinGongComp: chooser, GongPaiComp: display }
