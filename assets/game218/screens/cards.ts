import { box, component, part, screen } from '../../kit'
import { type Seat, seats, ties } from './play-places'

/** The scale of played cards, which are smaller than those of the hand. */
export const PLAYED_SCALE = 0.75
const PLAY = { w: 600, h: 128 }
const HAND_HIGH = 492

/** A light that runs across the cards of a bomb in the player's hand. Code makes the component as large as the bomb. */
export const bombShine = component(88, 122, {
  clip: true,
  controllers: { cAniType: ['0', '1'] },
  children: [
    box({
      name: 'light',
      x: -90,
      w: 90,
      h: 122,
      fill: 'linear-gradient(90deg,transparent,rgba(255,214,120,.6) 50%,transparent)',
      on: {
        cAniType: {
          1: { style: { fill: 'linear-gradient(90deg,transparent,rgba(255,150,70,.7) 35%,#FFF6DE 55%,transparent)' } },
        },
      },
      relations: [{ sides: ['height'] }],
    }),
  ],
  transitions: {
    shine: { steps: [{ target: 'light', at: 0.15, for: 0.45, from: { x: -90 }, to: { x: 88 }, ease: 'sineInOut' }] },
  },
})

/** The player's hand. `area` catches touches beside the cards, so that a slide can begin there. */
export const handCards = component(screen.w, HAND_HIGH, {
  children: [box({ name: 'area', y: HAND_HIGH - 284, w: screen.w, h: 296, relations: [{ sides: ['width'] }] })],
})

export const outCards = component(PLAY.w, PLAY.h, {
  children: [part('tray', component(PLAY.w, PLAY.h), { pivot: [0.5, 0.5] })],
})

const play = ({ view, x, side, cardsTop }: Seat) =>
  part(`comp_cards_${view}`, 'ui://gCard/OutCardsComp', {
    x,
    // A card's face begins 6 pixels below the top of its node.
    y: cardsTop - 6 * PLAYED_SCALE,
    pivot: [side, 0, true],
    scale: PLAYED_SCALE,
    touchable: false,
    relations: ties[view],
  })

export const cardsMain = component(screen.w, screen.h, {
  children: [
    seats.map(play),
    // A card's face begins 6 pixels to the right of its node's corner and 8 below. With this position the cards are
    // centred and end just above the bar.
    part('comp_hand_cards', 'ui://gCard/HandCardsComp', {
      x: -6,
      y: screen.h - 76 - HAND_HIGH,
      touchable: false,
      relations: [{ sides: ['width', 'bottom-bottom'] }],
    }),
  ],
})
